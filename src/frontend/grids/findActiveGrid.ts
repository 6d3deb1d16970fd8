/*
 * Finds the result set of the view in front and describes it for actions outside the grid: its
 * kind, name, row count and a way into a worksheet. Nothing comes back without rows. A table's
 * rows leave with their table and sort, other rows with a snapshot alone.
 */
import { shownResultSet, shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { ResultSet } from '@/shared/data/queryResult'
import { getBackingQueryContext, openRowsInWorksheet } from './results/worksheetHandOff'
import { openTableRowsInWorksheet } from './table/openTableRowsInWorksheet'

interface ActiveGrid {
  kind: 'table' | 'sql' | 'brackwell'
  sourceName: string
  rowCount: number
  /** All rows that the grid holds, bound to where they came from. */
  openInWorksheet: () => void
}

const resultSetInFront = (state: WorkbenchState): ResultSet | undefined => {
  if (state.activeView === 'grid') return state.gridResult?.resultSets[0]
  if (state.activeView === 'wizard') return state.wizardInlineResult?.resultSets[0]
  return state.activeView === 'sql' ? shownResultSet(shownSqlTab(state)) : undefined
}

/** The grid of the view in front, if it has rows. */
export const findActiveGrid = (state: WorkbenchState): ActiveGrid | undefined => {
  const resultSet = resultSetInFront(state)
  if (!resultSet?.rows.length) return
  const { columns, rows, truncated = false, totalRowCountEstimate } = resultSet
  // Only the grid view reads the table from the state, so rows of the SQL or wizard view are not
  // taken for a table's.
  const table = state.activeView === 'grid' ? state.gridTable : null
  const totalAvailableRows = totalRowCountEstimate ?? table?.rowCountEstimate ?? rows.length
  const snapshot = { columns, rows, truncated, totalAvailableRows }
  const rowCount = rows.length
  if (table) {
    // Loaded rows short of the estimate count as truncated too: 500 rows of an estimated 12,000
    // do, even without the result's own flag.
    const openInWorksheet = () =>
      openTableRowsInWorksheet(table, {
        ...snapshot,
        sortBy: state.gridSort,
        truncated: truncated || rowCount < totalAvailableRows,
      })
    return { kind: 'table', sourceName: table.name, rowCount, openInWorksheet }
  }
  const { sourceKind, title } = getBackingQueryContext()
  return {
    kind: sourceKind,
    sourceName: title,
    rowCount,
    openInWorksheet: () => openRowsInWorksheet(snapshot),
  }
}
