import { gridSqlOf } from '@/frontend/state/workbench/sql/gridSql'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { applyGridSortAndFilterToSql } from '@/shared/sql/gridSql/applyGridSortAndFilterToSql'
import { shownResultSet } from './shownResultSet'
import { findSqlTabSource } from './shownSqlTab'

/** The text asks the database for what the grid shows. Of a selection that ran, the text knows nothing. */
export const writeGridToSql = (tabId: string, transform: GridQueryTransform): void => {
  const { sqlTabs, updateSqlTabContent } = useWorkbenchStore.getState()
  const tab = sqlTabs.find(({ id }) => id === tabId)
  if (!tab || tab.lastExecutedWasSelection) return
  const gridSql = gridSqlOf(tab)
  const { sql } = applyGridSortAndFilterToSql(gridSql.base, {
    ...transform,
    dialect: findSqlTabSource(tab).dialect,
    columns: shownResultSet(tab)?.columns ?? [],
  })
  if (sql !== tab.sql) updateSqlTabContent(tabId, sql, { ...gridSql, written: sql })
}
