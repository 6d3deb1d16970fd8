import type { SqlTab } from './sqlTab'

/** A text that a result grid has written its sort and filters into. */
export interface GridSql {
  /** The text without the grid's sort and filters: what is left when all are cleared. */
  base: string
  written: string
  /** The text whose rows are on screen. */
  ran: string
}

/** The grid's sort and filters count as part of the text until something else changes the text. */
export const gridSqlOf = ({ sql, gridSql }: Pick<SqlTab, 'sql' | 'gridSql'>): GridSql =>
  gridSql?.written === sql ? gridSql : { base: sql, written: sql, ran: sql }

/** Changes the text with and without the grid's sort and filters. The rows are expected to follow. */
export const changeGridSql = (
  tab: Pick<SqlTab, 'sql' | 'gridSql'>,
  change: (sql: string) => string,
): GridSql => {
  const written = change(tab.sql)
  return { base: change(gridSqlOf(tab).base), written, ran: written }
}

/** The grid's view for a run's rows. Its sort is dropped when another text runs: that has its own order. */
export const gridStateForRun = (
  tab: SqlTab,
  { sql, isSelection }: { sql: string; isSelection: boolean },
): SqlTab['resultsGridState'] => {
  const isSameText = isSelection ? tab.lastExecutedSql === sql : tab.gridSql?.written === tab.sql
  const isItsOwn = isSameText && tab.lastExecutedWasSelection === isSelection
  return isItsOwn ? tab.resultsGridState : tab.resultsGridState && { ...tab.resultsGridState, sorting: [] }
}

/** The sort and filters on screen are in the text, but not yet in the rows. */
export const isAheadOfRows = (tab: SqlTab): boolean => {
  const { written, ran } = gridSqlOf(tab)
  return !tab.lastExecutedWasSelection && written !== ran
}
