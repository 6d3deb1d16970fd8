import type { RowValues } from '@/shared/data/cellValue'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { cellReader } from './cellText'
import { smartColumnFilterFn, smartGlobalFilterFn } from './smartFilters'
import { sortRowIndexes } from './sortRowIndexes'

/**
 * The places of the rows that a grid shows, in their order. A column's filter holds also while the
 * column is hidden; the search looks at the visible columns alone.
 */
export const shownRowIndexes = (
  rows: RowValues[],
  { sorting, columnFilters, globalFilter, visibleColumnNames }: GridQueryTransform,
): number[] => {
  const filters = columnFilters.flatMap(({ id, value }) => {
    const test = smartColumnFilterFn(value)
    const read = cellReader(id)
    return test ? [(row: RowValues) => test(read(row))] : []
  })
  const found = smartGlobalFilterFn(globalFilter)
  const visible = visibleColumnNames.map(cellReader)
  if (found) filters.push((row) => visible.some((read) => found(read(row))))

  const indexes: number[] = []
  rows.forEach((row, index) => {
    if (filters.every((passes) => passes(row))) indexes.push(index)
  })
  return sortRowIndexes(rows, indexes, sorting)
}
