/*
 * Turns the sort and filters of the grid into SQL in the tab's text. They are applied to the base
 * text, not to the present one, so a new filter replaces the last instead of piling up on it.
 */
import { gridSqlOf } from '@/frontend/state/workbench/sql/gridSql'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { findSqlTab, shownResultSet } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { applyGridSortAndFilterToSql } from '@/shared/sql/gridSql/applyGridSortAndFilterToSql'

/** Writes the grid's sort and filters into the tab's text, unless only a selection of the text ran. */
export const writeGridToSql = (tabId: string, transform: GridQueryTransform): void => {
  const state = useWorkbenchStore.getState()
  const tab = findSqlTab(state, tabId)
  if (!tab || tab.lastExecutedWasSelection) return
  const gridSql = gridSqlOf(tab)
  const { sql } = applyGridSortAndFilterToSql(gridSql.base, {
    ...transform,
    dialect: findSqlScope(tab, state).dialect,
    columns: shownResultSet(tab)?.columns ?? [],
  })
  // The base goes along with what was written, so that the next change can start from it again.
  // Equal text is not written.
  if (sql !== tab.sql) state.updateSqlTabContent(tabId, sql, { ...gridSql, written: sql })
}
