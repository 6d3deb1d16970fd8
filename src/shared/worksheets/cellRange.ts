/** A cell's place on its sheet. Rows and columns count from 0. */
export interface CellCoord {
  row: number
  col: number
}

/** A rectangle of cells, all four bounds included. */
export interface CellRange {
  startRow: number
  startCol: number
  endRow: number
  endCol: number
}

export const normalizeRange = (a: CellCoord, b: CellCoord): CellRange => ({
  startRow: Math.min(a.row, b.row),
  startCol: Math.min(a.col, b.col),
  endRow: Math.max(a.row, b.row),
  endCol: Math.max(a.col, b.col),
})

/** The same rectangle with its top left corner first. */
export const orderedRange = (range: CellRange): CellRange =>
  normalizeRange({ row: range.startRow, col: range.startCol }, { row: range.endRow, col: range.endCol })

export const isCoordInRange = ({ row, col }: CellCoord, range: CellRange): boolean =>
  row >= range.startRow && row <= range.endRow && col >= range.startCol && col <= range.endCol

export const isSameRange = (a: CellRange, b: CellRange): boolean =>
  a.startRow === b.startRow && a.startCol === b.startCol && a.endRow === b.endRow && a.endCol === b.endCol

export const doRangesOverlap = (a: CellRange, b: CellRange): boolean =>
  a.startRow <= b.endRow && a.endRow >= b.startRow && a.startCol <= b.endCol && a.endCol >= b.startCol

/** How a stored sheet names a cell: "4:2" is C5. */
export const makeCellKey = (row: number, col: number): string => `${row}:${col}`

export const parseCellKey = (key: string): CellCoord | undefined => {
  if (!/^(0|[1-9]\d*):(0|[1-9]\d*)$/.test(key)) return undefined
  const colon = key.indexOf(':')
  return { row: Number(key.slice(0, colon)), col: Number(key.slice(colon + 1)) }
}
