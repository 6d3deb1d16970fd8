import { type CellRange, makeCellKey, parseCellKey } from './cellRange'
import { isPopulated, type WorksheetCell } from './worksheetCell'

/** Ends at or after its last cell. */
export type CellRow = readonly (WorksheetCell | undefined)[]

/**
 * The cells of an open sheet, row by row. A change copies only the rows that it touches: undo keeps old
 * states for next to nothing, and whoever compares two states skips the rows that are the same object.
 */
export type CellRows = readonly CellRow[]

export const NO_CELLS: CellRows = []
export const EMPTY_ROW: CellRow = []

export const cellAt = (cells: CellRows, row: number, col: number): WorksheetCell | undefined =>
  cells[row]?.[col]

/** Visits the stored cells in reading order; with a range, only those inside it. */
export const eachCell = (
  cells: CellRows,
  visit: (cell: WorksheetCell, row: number, col: number) => void,
  range?: CellRange,
): void => {
  const lastRow = Math.min(cells.length - 1, range?.endRow ?? Infinity)
  for (let row = range?.startRow ?? 0; row <= lastRow; row++) {
    const cellsOfRow = cells[row] ?? EMPTY_ROW
    const lastCol = Math.min(cellsOfRow.length - 1, range?.endCol ?? Infinity)
    for (let col = range?.startCol ?? 0; col <= lastCol; col++) {
      const cell = cellsOfRow[col]
      if (cell) visit(cell, row, col)
    }
  }
}

/** Collects changes to cells and leaves the rows that it was given as they are. */
export class CellsDraft {
  private copy: CellRow[] | undefined
  private readonly ownRows = new Map<number, (WorksheetCell | undefined)[]>()

  constructor(private readonly base: CellRows) {}

  /** The very rows that the draft was given, as long as nothing has changed. */
  get rows(): CellRows {
    return this.copy ?? this.base
  }

  at(row: number, col: number): WorksheetCell | undefined {
    return cellAt(this.rows, row, col)
  }

  /** Without a cell, the place is emptied. */
  set(row: number, col: number, cell: WorksheetCell | undefined): void {
    if (this.at(row, col) === cell) return
    const cellsOfRow = this.ownRows.get(row) ?? this.copyRow(row)
    // Arrays with holes are slow.
    while (cellsOfRow.length < col) cellsOfRow.push(undefined)
    cellsOfRow[col] = cell
  }

  private copyRow(row: number): (WorksheetCell | undefined)[] {
    this.copy ??= this.base.slice()
    while (this.copy.length < row) this.copy.push(EMPTY_ROW)
    const cellsOfRow = (this.copy[row] ?? EMPTY_ROW).slice()
    this.copy[row] = cellsOfRow
    this.ownRows.set(row, cellsOfRow)
    return cellsOfRow
  }
}

/** The cells after `change`; the same object when it changed nothing. */
export const withCells = (cells: CellRows, change: (draft: CellsDraft) => void): CellRows => {
  const draft = new CellsDraft(cells)
  change(draft)
  return draft.rows
}

/** The least rectangle around the cells of the range that hold a value or a formula. */
export const populatedBoundsWithin = (cells: CellRows, range: CellRange): CellRange | undefined => {
  let bounds: CellRange | undefined
  const isFilled = (cell: WorksheetCell | undefined, col: number) =>
    col >= range.startCol && col <= range.endCol && isPopulated(cell)
  cells.forEach((cellsOfRow, row) => {
    const first = row >= range.startRow && row <= range.endRow ? cellsOfRow.findIndex(isFilled) : -1
    if (first < 0) return
    bounds ??= { startRow: row, startCol: first, endRow: row, endCol: first }
    bounds.endRow = row
    bounds.startCol = Math.min(bounds.startCol, first)
    bounds.endCol = Math.max(bounds.endCol, cellsOfRow.findLastIndex(isFilled))
  })
  return bounds
}

const EVERYWHERE: CellRange = { startRow: 0, startCol: 0, endRow: Infinity, endCol: Infinity }

const knownBounds = new WeakMap<CellRows, Readonly<CellRange> | undefined>()

/** The same for all cells, measured once. */
export const populatedBounds = (cells: CellRows): Readonly<CellRange> | undefined => {
  if (!knownBounds.has(cells)) knownBounds.set(cells, populatedBoundsWithin(cells, EVERYWHERE))
  return knownBounds.get(cells)
}

export const cellsFromKeyed = (keyed: Record<string, WorksheetCell>): CellRows =>
  withCells(NO_CELLS, (draft) => {
    for (const key in keyed) {
      const place = parseCellKey(key)
      if (place) draft.set(place.row, place.col, keyed[key])
    }
  })

export const cellsToKeyed = (cells: CellRows): Record<string, WorksheetCell> => {
  const keyed: Record<string, WorksheetCell> = {}
  eachCell(cells, (cell, row, col) => {
    keyed[makeCellKey(row, col)] = cell
  })
  return keyed
}
