/*
 * Builds a view of the grid that narrows it to one row by column filters, with no sorting, global
 * filter or column choice. The filters cover the given key, else the columns found to tell the
 * loaded rows apart, else all columns.
 */
import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { cellReader } from '@/shared/grid/rows/cellText'
import { filterTextForCell } from '@/shared/grid/rows/filterTextForCell'
import { findNamingColumns } from '@/shared/worksheets/movingRows/findRowsAgain'
import { hydrateDbValueToScalar } from '@/shared/worksheets/sourceValues'

/** The filter that shows this row alone, by the columns that tell the rows apart. */
export const filterForRow = (
  row: RowValues,
  rows: readonly RowValues[],
  columns: readonly Pick<ResultColumn, 'name' | 'dataType'>[],
  key: readonly string[] = [],
): GridQueryTransform => {
  const compared = columns.map(({ name, dataType }) => {
    const read = cellReader(name)
    // The same reader serves as before and after, so the loaded rows are compared with themselves.
    // A row index out of range reads as an empty row.
    const scalarAt = (at: number) => hydrateDbValueToScalar(read(rows[at] ?? {}), dataType)
    return { name, before: scalarAt, after: scalarAt }
  })
  const counts = { before: rows.length, after: rows.length }
  const naming =
    key.length > 0
      ? key
      : (findNamingColumns({ columns: compared, ...counts }) ?? columns).map(({ name }) => name)
  return {
    sorting: [],
    columnFilters: naming.flatMap((id) => {
      // A cell without filter text adds no filter.
      const value = filterTextForCell(cellReader(id)(row))
      return value ? { id, value } : []
    }),
    globalFilter: '',
    visibleColumnNames: [],
  }
}
