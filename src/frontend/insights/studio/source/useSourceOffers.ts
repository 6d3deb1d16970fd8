/*
 * Builds the lists of what can be charted, from the SQL tabs of the workbench and from the saved
 * queries and tables of the insight scope. Each entry pairs what a list shows with the
 * StudioSource that openSource takes. One memo holds the three lists, so they are rebuilt together
 * when the tabs, the queries or the tables change.
 */
import { Bookmark, CodeXml, Eye, Table2 } from 'lucide-react'
import { useMemo } from 'react'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { shownResultSet } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import { plural } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { StudioSource } from './studioSource'

export interface SourceOffer {
  /**
   * A tab's id, a query's id or a table's full name. Nothing here keeps it distinct across the
   * three lists.
   */
  key: string
  icon: Icon
  title: string
  /** A table's name without the schema, unless another schema has a table of that name. */
  shortTitle?: string
  detail?: string
  source: StudioSource
}

const countRows = (count: number): string => `${count.toLocaleString()} ${plural(count, 'row')}`

/** The table names that occur in several schemas. */
const findSharedNames = (tables: CatalogTable[]): Set<string> => {
  const seen = new Set<string>()
  const shared = new Set<string>()
  // The first sighting of a name goes to seen, a later one to shared. From users, orders, users
  // the result is just users.
  for (const { name } of tables) (seen.has(name) ? shared : seen).add(name)
  return shared
}

/** All that can be charted: what SQL tabs show, saved queries, then tables and views. */
export const useSourceOffers = (): Record<'results' | 'queries' | 'tables', SourceOffer[]> => {
  const sqlTabs = useWorkbenchStore((state) => state.sqlTabs)
  const { savedQueries, tables } = useInsightScope()
  return useMemo(() => {
    const sharedNames = findSharedNames(tables)
    return {
      results: sqlTabs.flatMap((tab): SourceOffer[] => {
        const resultSet = shownResultSet(tab)
        // An empty array drops the tab from the list. That happens without a result set or without
        // columns; a set with columns but no rows is still offered.
        if (!resultSet?.columns.length) return []
        const { id: key, title } = tab
        // Counts the rows that the set holds, not its rowCount field.
        const detail = countRows(resultSet.rows.length)
        return [{ key, title, detail, icon: CodeXml, source: { kind: 'result', tab, resultSet } }]
      }),
      queries: savedQueries.map((query) => ({
        key: query.id,
        icon: Bookmark,
        title: query.name,
        detail: query.kind === 'wizard' ? 'Wizard' : 'SQL',
        source: { kind: 'savedQuery', query },
      })),
      tables: tables.map((table) => ({
        key: table.fullName,
        icon: table.kind === 'view' ? Eye : Table2,
        title: table.fullName,
        shortTitle: sharedNames.has(table.name) ? table.fullName : table.name,
        detail: table.rowCountEstimate === undefined ? undefined : countRows(table.rowCountEstimate),
        source: { kind: 'table', table },
      })),
    }
  }, [sqlTabs, savedQueries, tables])
}
