import { type PlacedColumn, placeColumns } from '@/frontend/common/grid/placedColumns'
import { type CellCoord, type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'

export const WS_ROW_HEIGHT = 25
export const WS_COL_HEADER_HEIGHT = 24
export const WS_ROW_GUTTER_WIDTH = 44
export const WS_DEFAULT_COL_WIDTH = 114

export type GridColumn = PlacedColumn<unknown>

/** Where the cells of a sheet lie, and which of them are seen. */
export interface GridLayout {
  columns: readonly GridColumn[]
  rowCount: number
  frozenRows: number
  /** How far the cells are scrolled. */
  top: number
  left: number
  /** Of the whole grid, with the row numbers. */
  width: number
  /** The room below the letters and the frozen rows. */
  height: number
}

export interface Box {
  left: number
  top: number
  width: number
  height: number
}

export const placeSheetColumns = (colCount: number, colWidths: Record<number, number>): GridColumn[] =>
  placeColumns(
    Array.from({ length: colCount }, (_, col) => colWidths[col] ?? WS_DEFAULT_COL_WIDTH),
    (width) => width,
  )

/** The height of what never scrolls away. */
export const headHeight = (frozenRows: number): number => WS_COL_HEADER_HEIGHT + frozenRows * WS_ROW_HEIGHT

/** Measured from the corner of A1. */
export const boxOfRange = (columns: readonly GridColumn[], range: CellRange): Box => {
  const left = columns[range.startCol]?.left ?? 0
  const last = columns[range.endCol]
  return {
    left,
    top: range.startRow * WS_ROW_HEIGHT,
    width: last ? last.left + last.width - left : 0,
    height: (range.endRow - range.startRow + 1) * WS_ROW_HEIGHT,
  }
}

/** Measured from the corner of the grid, as it is scrolled now. */
export const boxOnScreen = (layout: GridLayout, cell: CellCoord): Box => {
  const box = boxOfRange(layout.columns, normalizeRange(cell, cell))
  return {
    ...box,
    left: WS_ROW_GUTTER_WIDTH + box.left - layout.left,
    top: WS_COL_HEADER_HEIGHT + box.top - (cell.row < layout.frozenRows ? 0 : layout.top),
  }
}

export type GridSpot =
  | { kind: 'corner' }
  | { kind: 'column'; col: number }
  | { kind: 'row'; row: number }
  | ({ kind: 'cell' } & CellCoord)

/** What lies at a point measured from the corner of the grid. Nothing lies outside it, or beyond the last cell. */
export const spotAt = (layout: GridLayout, x: number, y: number): GridSpot | undefined => {
  const head = headHeight(layout.frozenRows)
  if (x < 0 || y < 0 || x >= layout.width || y >= head + layout.height) return
  const isOnNumbers = x < WS_ROW_GUTTER_WIDTH
  const isOnLetters = y < WS_COL_HEADER_HEIGHT
  if (isOnNumbers && isOnLetters) return { kind: 'corner' }
  const offset = x - WS_ROW_GUTTER_WIDTH + layout.left
  const col = layout.columns.findIndex(({ left, width }) => offset < left + width)
  const row = Math.floor((y - WS_COL_HEADER_HEIGHT + (y < head ? 0 : layout.top)) / WS_ROW_HEIGHT)
  if (isOnLetters) return col < 0 ? undefined : { kind: 'column', col }
  if (row >= layout.rowCount) return
  if (isOnNumbers) return { kind: 'row', row }
  return col < 0 ? undefined : { kind: 'cell', row, col }
}

/** The scrolling rows and the columns of which anything is seen. */
export const rangeInSight = ({
  columns,
  rowCount,
  frozenRows,
  top,
  left,
  width,
  height,
}: GridLayout): CellRange => ({
  startRow: frozenRows + Math.floor(top / WS_ROW_HEIGHT),
  endRow: Math.min(rowCount, frozenRows + Math.ceil((top + height) / WS_ROW_HEIGHT)) - 1,
  startCol: Math.max(
    0,
    columns.findLastIndex((column) => column.left <= left),
  ),
  endCol: columns.findLastIndex((column) => column.left < left + width - WS_ROW_GUTTER_WIDTH),
})

/** The nearest scroll position that shows the whole cell. For a frozen cell, the top of the sheet. */
export const scrollCoordIntoView = (layout: GridLayout, cell: CellCoord): { top: number; left: number } => {
  const box = boxOfRange(layout.columns, normalizeRange(cell, cell))
  const top = box.top - layout.frozenRows * WS_ROW_HEIGHT
  const room = layout.width - WS_ROW_GUTTER_WIDTH
  return {
    top: Math.max(0, Math.min(top, Math.max(layout.top, top + box.height - layout.height))),
    left: Math.min(box.left, Math.max(layout.left, box.left + box.width - room)),
  }
}
