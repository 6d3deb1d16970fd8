/*
 * Builds the handlers that take a result to an export or a worksheet. Each works on the visible
 * columns, and the export and openShown take the rows as they are filtered and sorted in the grid.
 * A way that isn't open is undefined rather than a function that does nothing, so the caller can
 * leave out its control.
 */
import { filterForRow } from '@/frontend/grids/filterForRow'
import { useCapabilities } from '@/frontend/roles/roleStore'
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultsGridProps, ResultsGridState } from './useResultsGrid'
import { findPullSource, handlePull10kSqlInWorksheet, openRowsInWorksheet } from './worksheetHandOff'

/** The ways from a result to other views, with the visible columns. Without rows there is nothing to take along. */
export const useHandOffs = (
  { resultSet, onExport }: ResultsGridProps,
  { places, visibleColumns, isFiltered, searched }: ResultsGridState,
) => {
  const { showWorksheets } = useCapabilities()
  // Without an estimate, the loaded rows count as the total.
  const { rows, totalRowCountEstimate = rows.length, truncated = false } = resultSet
  const visible = new Set(visibleColumns.map(({ name }) => name))
  const taken = {
    columns: resultSet.columns.filter(({ name }) => visible.has(name)),
    totalAvailableRows: totalRowCountEstimate,
    hiddenColumns: resultSet.columns.flatMap(({ name }) => (visible.has(name) ? [] : name)),
  }
  const hasRows = rows.length > 0
  // Filtered rows are marked as truncated even if the result was complete. The filter and sort go
  // along only when there are some.
  const openShown = () =>
    openRowsInWorksheet({
      ...taken,
      rows: places.pick(rows),
      truncated: isFiltered || truncated,
      ...((isFiltered || searched.sorting.length > 0) && { shown: searched }),
    })
  // For the export, rows are uncounted when the result was cut and came without an estimate, as
  // the total is then just the number loaded.
  return {
    handleExportClick:
      onExport && hasRows
        ? () =>
            onExport({
              columns: taken.columns,
              rows: places.pick(rows),
              totalRowCount: totalRowCountEstimate,
              hasUncountedRows: truncated && resultSet.totalRowCountEstimate === undefined,
            })
        : undefined,
    worksheets:
      showWorksheets && hasRows
        ? {
            openShown,
            // Without a source to pull from, the shown rows are opened instead.
            pull: async () => {
              const source = findPullSource()
              return source ? handlePull10kSqlInWorksheet(source) : openShown()
            },
            // One row is a part of the result, so it is marked as truncated and comes with a
            // filter made for it.
            openRow: (row: RowValues) =>
              openRowsInWorksheet(
                { ...taken, rows: [row], truncated: true, shown: filterForRow(row, rows, resultSet.columns) },
                'Selected',
              ),
          }
        : undefined,
  }
}
