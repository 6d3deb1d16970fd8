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
