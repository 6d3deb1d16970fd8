import { type CellCoord, makeCellKey } from './cellRange'
import { findSourceCells } from './movingRows/cellsOfRows'
import { findNamingColumns, identityBy } from './movingRows/findRowsAgain'
import { openSheet } from './openWorkbook'
import type { WorksheetSheet } from './workbookDocument'
import { getCellDisplayScalar } from './worksheetCell'

/**
 * Where a cell lay when something outside the workbook, such as a scorecard, began to refer to it. It finds
 * the cell again after a refresh has changed the source's rows and columns.
 */
export interface CellAnchor {
  /** The sheet's totals row, from 0. */
  totalsRow?: number
  /** The last cell of the source's rows: what lay below or right of it still does. What stands beside them stays there. */
  sourceEnd?: CellCoord
  /** The source row that the cell belongs to, with the columns and the text that identify the row. */
  sourceRow?: { row: number; columns: string[]; name: string }
}

/** The rows of the source on a sheet, from the first one below the header. */
const readSource = ({ sourceBinding, cells }: WorksheetSheet) => {
  if (!sourceBinding) return undefined
  const { startRow, startCol, hasHeaderRow, rowCount, columns } = sourceBinding
  const firstRow = startRow + Number(hasHeaderRow)
  return {
    firstRow,
    rowCount,
    columns: columns
      .filter(({ isMissing }) => !isMissing)
      .map(({ name, colOffset }) => {
        const read = (at: number) =>
          getCellDisplayScalar(cells[makeCellKey(firstRow + at, startCol + colOffset)])
        return { name, before: read, after: read }
      }),
  }
}

export const findAnchor = (sheet: WorksheetSheet, { row, col }: CellCoord): CellAnchor => {
  const { sourceBinding: block, totalsRowIndex: totalsRow } = sheet
  const source = readSource(sheet)
  if (!block || !source) return { totalsRow }
  // Beyond a blank column, nothing moves down with the rows.
  if (findSourceCells(openSheet(sheet), block).staying.has(col))
    return { sourceEnd: { row: Math.max(row, block.endRow), col: block.endCol } }
  const anchor = { totalsRow, sourceEnd: { row: block.endRow, col: block.endCol } }
  const { firstRow, rowCount, columns } = source
  const names =
    row >= firstRow && row < firstRow + rowCount
      ? findNamingColumns({ columns, before: rowCount, after: 0 })
      : undefined
  if (!names) return anchor
  const name = identityBy(names, 'before', row - firstRow)
  return { ...anchor, sourceRow: { row, columns: names.map((column) => column.name), name } }
}

/** Where the cell lies now; nothing when its row is gone. */
export const followAnchor = (
  sheet: WorksheetSheet,
  { row, col }: CellCoord,
  { totalsRow, sourceEnd, sourceRow }: CellAnchor,
): CellCoord | undefined => {
  const { sourceBinding: block, totalsRowIndex } = sheet
  const isRight = sourceEnd !== undefined && col > sourceEnd.col
  const newCol = isRight && block ? col + block.endCol - sourceEnd.col : col
  if (row === totalsRow && totalsRowIndex !== undefined) return { row: totalsRowIndex, col: newCol }
  const source = readSource(sheet)
  if (source && row === sourceRow?.row) {
    const names = source.columns.filter(({ name }) => sourceRow.columns.includes(name))
    for (let at = 0; at < source.rowCount; at++)
      if (identityBy(names, 'before', at) === sourceRow.name)
        return { row: source.firstRow + at, col: newCol }
    return undefined
  }
  const isBelow = sourceEnd !== undefined && row > sourceEnd.row
  return { row: isBelow && block ? row + block.endRow - sourceEnd.row : row, col: newCol }
}
