/**
 * Gives each column its left edge by adding up the widths before it: 100, 50 and 80 start at 0,
 * 100 and 150.
 */
export interface PlacedColumn<Column> {
  column: Column
  /** Among the visible columns. */
  index: number
  left: number
  width: number
}

/** Columns side by side. */
export const placeColumns = <Column>(
  columns: readonly Column[],
  widthOf: (column: Column) => number,
): PlacedColumn<Column>[] => {
  let left = 0
  return columns.map((column, index) => {
    const placed = { column, index, left, width: widthOf(column) }
    left += placed.width
    return placed
  })
}

export const widthOfColumns = (columns: readonly PlacedColumn<unknown>[]): number => {
  // The last column's right edge is the total, 230 in that example; no columns give 0.
  const last = columns.at(-1)
  return last ? last.left + last.width : 0
}
