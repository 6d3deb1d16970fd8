import type { SortDirection, TableSortSpec } from '@/shared/data/tableSort'
import { sameName } from '@/shared/sql/sameName'

export const areTableSortsEqual = (a: TableSortSpec[] = [], b: TableSortSpec[] = []): boolean =>
  a.length === b.length &&
  a.every(({ column, direction }, index) => {
    const other = b[index]
    return other !== undefined && sameName(column, other.column) && direction === other.direction
  })

/**
 * What a click on a column's header makes of the sort: the column in its first direction, then in the other, then
 * without it. With `multi`, the other keys stay.
 */
export const toggleTableSortSpec = (
  current: TableSortSpec[],
  column: string,
  { preferDescFirst = false, multi = false } = {},
): TableSortSpec[] => {
  const first: SortDirection = preferDescFirst ? 'DESC' : 'ASC'
  const second: SortDirection = preferDescFirst ? 'ASC' : 'DESC'
  const key = current.find((spec) => sameName(spec.column, column))
  if (!key || (!multi && current.length > 1)) return [...(multi ? current : []), { column, direction: first }]
  return key.direction === first
    ? current.map((spec) => (spec === key ? { ...spec, direction: second } : spec))
    : current.filter((spec) => spec !== key)
}

const isTimeName = (name: string) => /date|time|created|updated|modified/i.test(name)

/** For keys and times, people want to see the newest first. */
export const prefersDescending = (columnName: string, dataType: string, isKey: boolean): boolean =>
  isKey || isTimeName(columnName) || /date|time/i.test(dataType)
