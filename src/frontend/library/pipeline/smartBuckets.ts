/*
 * Bridges library items and the shared grouping functions, which work on plain records. The
 * records are taken out of the items, grouped by the chosen strategy, and exchanged for their
 * items again. This relies on the grouping functions handing back the same record objects they
 * were given.
 */
import { getItemRecord } from '@/frontend/state/items/explorerItem'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import { groupFunctions } from '@/shared/library/smart/groupFunctions'
import { groupProcedures } from '@/shared/library/smart/groupProcedures'
import { groupInsights, groupSavedQueries, groupWorksheets } from '@/shared/library/smart/groupSavedItems'
import { groupTables } from '@/shared/library/smart/groupTables'
import { groupTriggers } from '@/shared/library/smart/groupTriggers'
import { groupViews } from '@/shared/library/smart/groupViews'
import type { SmartBucket } from '@/shared/library/smart/smartBucket'
import type { LibraryItem } from './libraryItem'

/** Records find their items by identity: two routines may have one name. */
export const computeSmartBuckets = (
  category: LibraryCategory,
  items: readonly LibraryItem[],
  strategy: string,
  dialect: SqlDialect,
): SmartBucket<LibraryItem>[] => {
  const insights = () => items.flatMap((item) => ('insight' in item ? item.insight : []))
  const worksheets = () => items.flatMap((item) => ('worksheet' in item ? item.worksheet : []))
  const queries = () => items.flatMap((item) => ('query' in item ? item.query : []))
  const tables = () => items.flatMap((item) => ('table' in item ? item.table : []))
  const views = () => items.flatMap((item) => ('view' in item ? item.view : []))
  // Takes procedures, functions and triggers alike, so the items passed in must already belong to
  // the one category.
  const routines = () => items.flatMap((item) => ('routine' in item ? item.routine : []))
  // Each entry is a function, so only the grouping of the requested category runs.
  const groupings: Record<LibraryCategory, () => SmartBucket<object>[]> = {
    insights: () => groupInsights(insights(), strategy),
    worksheets: () => groupWorksheets(worksheets(), strategy),
    savedQueries: () => groupSavedQueries(queries(), dialect, strategy),
    tables: () => groupTables(tables(), strategy),
    views: () => groupViews(views(), strategy),
    procedures: () => groupProcedures(routines(), strategy),
    functions: () => groupFunctions(routines(), strategy),
    triggers: () => groupTriggers(routines(), dialect, strategy),
  }
  // With a name as key, two overloads of one function would collapse into the later item and both
  // rows would show the same body. As objects they stay apart.
  const itemOf = new Map<object, LibraryItem>(items.map((item) => [getItemRecord(item), item]))
  // The bucket's label and look are kept while its records are replaced. A record that is not
  // found, such as a copy, drops out of the bucket without an error.
  return groupings[category]().map((bucket) => ({
    ...bucket,
    items: bucket.items.flatMap((record) => itemOf.get(record) ?? []),
  }))
}
