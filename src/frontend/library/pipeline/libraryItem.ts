/*
 * Turns explorer records into the items that searching, sorting and grouping work on. Each item
 * keeps its record and gains the facts of its kind, so later steps read them instead of parsing
 * SQL again. Every build makes new item objects around the same records, and later steps rely on
 * both: caches and sets hold items by identity, smart buckets find them by record.
 */
import { type ExplorerItem, getItemId } from '@/frontend/state/items/explorerItem'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractFunctionReturnKind } from '@/shared/library/smart/groupFunctions'
import { classifyProcedureIntent } from '@/shared/library/smart/groupProcedures'
import { getInsightSourceLabel } from '@/shared/library/smart/groupSavedItems'
import { extractTriggerMeta } from '@/shared/library/smart/groupTriggers'
import { extractSqlTableChips } from '@/shared/library/smart/queryTables'
import { classifySavedQuerySafety } from '@/shared/library/smart/savedQuerySafety'

/**
 * Views, worksheets and local files reach the default and gain nothing here.
 */
const addFacts = (item: ExplorerItem, dialect: SqlDialect, maxRowCount: number) => {
  switch (item.kind) {
    case 'insight':
      return { ...item, sourceLabel: getInsightSourceLabel(item.insight) }
    case 'savedQuery':
      return {
        ...item,
        safety: classifySavedQuerySafety(item.query.sql, dialect),
        referencedTables: extractSqlTableChips(item.query, dialect),
      }
    case 'table':
      return { ...item, maxRowCount }
    case 'procedure':
      return { ...item, intentLabel: classifyProcedureIntent(item.routine) }
    case 'function':
      return { ...item, returnKind: extractFunctionReturnKind(item.routine) }
    case 'trigger':
      return { ...item, ...extractTriggerMeta(item.routine, dialect) }
    default:
      return item
  }
}

/** An item with what its card shows beyond its record, worked out once. */
export type LibraryItem = ReturnType<typeof addFacts> & {
  /** What groups, favourites, recency and the selection know it by. */
  itemKey: string
  /** Unique also among the favourites, where a table and a function may share their name. */
  rowKey: string
}

export type ItemOf<Kind extends LibraryItem['kind']> = Extract<LibraryItem, { kind: Kind }>

export const buildLibraryItems = (
  items: readonly ExplorerItem[],
  catalog: SchemaCatalog | null,
): LibraryItem[] => {
  // Taken over the whole catalog, not over the items, so a table in a short favourites list is
  // still measured against the largest table of all. A missing estimate counts as 0: estimates of
  // 9, none and 0 give 9, and no catalog gives 0.
  const maxRowCount = (catalog?.tables ?? []).reduce(
    (most, table) => Math.max(most, table.rowCountEstimate ?? 0),
    0,
  )
  return items.map((item) => {
    const itemKey = getItemId(item)
    return {
      ...addFacts(item, catalog?.dialect ?? 'sqlite', maxRowCount),
      itemKey,
      rowKey: `${item.kind}:${itemKey}`,
    }
  })
}
