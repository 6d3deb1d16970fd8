import { type CellCoord, type CellRange, doRangesOverlap, isSameRange } from '@/shared/worksheets/cellRange'
import { cellAt, EMPTY_ROW, eachCell } from '@/shared/worksheets/cellRows'
import { cornersOf } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { detectAdjacentModeledColumns, type ModeledColumnTemplate, referencesOf } from './modeledColumns'

/*
 * Which cells belong to the rows of a list, and move with them when it is sorted or refreshed: those that touch it.
 * Beyond a blank column or a blank row, everything stays.
 */

const isInUse = ({ cells }: OpenSheet, { startRow, startCol, endRow, endCol }: CellRange): boolean => {
  for (let row = startRow; row <= endRow; row++)
    for (let col = startCol; col <= endCol; col++) if (isPopulated(cellAt(cells, row, col))) return true
  return false
}

const withTouchingColumns = (sheet: OpenSheet, range: CellRange): CellRange => {
  let { startCol, endCol } = range
  const isColumnInUse = (col: number) => isInUse(sheet, { ...range, startCol: col, endCol: col })
  while (startCol > 0 && isColumnInUse(startCol - 1)) startCol--
  while (isColumnInUse(endCol + 1)) endCol++
  return { ...range, startCol, endCol }
}

const withTouchingRows = (sheet: OpenSheet, range: CellRange): CellRange => {
  let { startRow, endRow } = range
  const isRowInUse = (row: number) => isInUse(sheet, { ...range, startRow: row, endRow: row })
  while (startRow > 0 && isRowInUse(startRow - 1)) startRow--
  while (isRowInUse(endRow + 1)) endRow++
  return { ...range, startRow, endRow }
}

/** The source's rows under their header, with the columns that touch them. */
const findSourceRows = (sheet: OpenSheet, binding: SourceRangeBinding): CellRange => ({
  ...withTouchingColumns(sheet, binding),
  startRow: binding.startRow + Number(binding.hasHeaderRow),
})

interface SourceCells {
  /** Under the header, with the columns that touch them. */
  rows: CellRange
  /** The columns whose cells belong to the rows. */
  columns: ReadonlySet<number>
  /** Those filled with formulas. They go on with the rows also beyond a blank column. */
  models: readonly ModeledColumnTemplate[]
  /** The columns with something else beside the rows. */
  staying: ReadonlySet<number>
}

export const findSourceCells = (sheet: OpenSheet, binding: SourceRangeBinding): SourceCells => {
  const rows = findSourceRows(sheet, binding)
  const sourceCols = new Set(
    binding.columns.flatMap(({ isMissing, colOffset }) => (isMissing ? [] : binding.startCol + colOffset)),
  )
  const models = detectAdjacentModeledColumns(sheet, (col) => sourceCols.has(col), rows)
  const columns = new Set(models.map(({ col }) => col))
  for (let col = rows.startCol; col <= rows.endCol; col++) columns.add(col)
  const staying = new Set<number>()
  const besides = { ...rows, startCol: 0, endCol: Infinity }
  eachCell(sheet.cells, (cell, _, col) => isPopulated(cell) && !columns.has(col) && staying.add(col), besides)
  return { rows, columns, models, staying }
}

const findListAround = (sheet: OpenSheet, range: CellRange): CellRange => {
  const wider = withTouchingRows(sheet, withTouchingColumns(sheet, range))
  return isSameRange(wider, range) ? range : findListAround(sheet, wider)
}

/** A sum under its own column. */
const isTotal = (cell: WorksheetCell | undefined, row: number, col: number): boolean =>
  cell?.formula !== undefined &&
  referencesOf(cell.formula.raw).some((node) => {
    const [start, end] = cornersOf(node)
    return node.kind === 'rangeRef' && start.col === col && end.col === col && end.row < row
  })

/** Whether the list ends above this row. */
export const isTotalsRow = ({ cells, totalsRowIndex }: OpenSheet, row: number, cols?: CellRange): boolean =>
  row === totalsRowIndex ||
  (cells[row] ?? EMPTY_ROW).some(
    (cell, col) => (!cols || (col >= cols.startCol && col <= cols.endCol)) && isTotal(cell, row, col),
  )

/** The list without frozen rows, and without its totals and what stands below them. */
const withoutTotals = (sheet: OpenSheet, list: CellRange): CellRange => {
  const startRow = Math.max(list.startRow, sheet.frozenRows)
  let endRow = startRow
  while (endRow < list.endRow && !isTotalsRow(sheet, endRow + 1, list)) endRow++
  return { ...list, startRow, endRow }
}

/** The list around the cell, else the next or the first of its column: the rows that a sort moves. */
export const findList = (sheet: OpenSheet, { row, col }: CellCoord): CellRange | undefined => {
  const { cells, sourceBinding } = sheet
  const source = sourceBinding && findSourceRows(sheet, sourceBinding)
  const rows = [...cells.keys()]
  for (const startRow of [...rows.slice(row), ...rows]) {
    if (!isPopulated(cellAt(cells, startRow, col))) continue
    const around = findListAround(sheet, { startRow, endRow: startRow, startCol: col, endCol: col })
    const list = source && doRangesOverlap(source, around) ? source : withoutTotals(sheet, around)
    if (list.endRow > list.startRow) return list
  }
  return undefined
}
