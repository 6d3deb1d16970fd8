import { type CellCoord, type CellRange, doRangesOverlap, isSameRange } from '@/shared/worksheets/cellRange'
import { cellAt, EMPTY_ROW, eachCell, populatedBounds } from '@/shared/worksheets/cellRows'
import { numericValueOf } from '@/shared/worksheets/cellScalar'
import { cornersOf } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { getCellDisplayScalar, isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'
import {
  detectAdjacentModeledColumns,
  type ModeledColumnTemplate,
  referencesOf,
  repeatsAbove,
} from './modeledColumns'

/*
 * Which cells belong to the rows of a list, and move with them when it is sorted or refreshed: those that touch it.
 * Beyond a blank column or a blank row, everything stays.
 */

const isInUse = ({ cells }: OpenSheet, { startRow, startCol, endRow, endCol }: CellRange): boolean =>
  cells.slice(startRow, endRow + 1).some((row) => row.slice(startCol, endCol + 1).some(isPopulated))

const ROWS = ['startRow', 'endRow'] as const
const COLUMNS = ['startCol', 'endCol'] as const

/** The range with the rows, or the columns, that touch it. */
const withTouching = (
  [start, end]: typeof ROWS | typeof COLUMNS,
  sheet: OpenSheet,
  range: CellRange,
): CellRange => {
  const grown = { ...range }
  const isLineInUse = (at: number) => isInUse(sheet, { ...range, [start]: at, [end]: at })
  while (grown[start] > 0 && isLineInUse(grown[start] - 1)) grown[start]--
  while (isLineInUse(grown[end] + 1)) grown[end]++
  return grown
}

/** The source's rows under their header, with the columns that touch them. */
const findSourceRows = (sheet: OpenSheet, binding: SourceRangeBinding): CellRange => ({
  ...withTouching(COLUMNS, sheet, binding),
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

/** Up to the next rows and columns that are blank within these cells: a blank cell beside this one parts nothing. */
const findListAround = (sheet: OpenSheet, { row, col }: CellCoord, within: CellRange): CellRange => {
  const rows = withTouching(ROWS, sheet, { ...within, startRow: row, endRow: row })
  const list = withTouching(COLUMNS, sheet, { ...rows, startCol: col, endCol: col })
  return isSameRange(list, within) ? list : findListAround(sheet, { row, col }, list)
}

/**
 * Where a sum of the list, above or below its own column, begins and ends. One that is filled down and reads on to its own
 * row numbers the rows.
 */
const findSummed = ({ name, cells }: OpenSheet, list: CellRange, row: number, col: number): number[] => {
  const summed = referencesOf(cellAt(cells, row, col)?.formula?.raw ?? '').filter((node) => {
    const [start, end] = cornersOf(node)
    const isInColumn = start.col === col && end.col === col && isSameSheetName(node.sheetName || name, name)
    const isInList = start.row <= list.endRow && end.row >= list.startRow
    return isInColumn && isInList && (end.row < row || start.row > row)
  })
  if (summed.length < 2 && summed[0]?.kind !== 'rangeRef') return []
  const isFixed = summed.every((node) => cornersOf(node).every(({ absRow }) => absRow))
  const isTotal = isFixed || !(repeatsAbove(cells, row, col) || repeatsAbove(cells, row + 1, col))
  return isTotal ? summed.flatMap(cornersOf).map((corner) => corner.row) : []
}

const columnsOf = ({ startCol, endCol }: CellRange): number[] =>
  Array.from({ length: endCol - startCol + 1 }, (_, at) => startCol + at)

export const isTotalsRow = (sheet: OpenSheet, row: number, list: CellRange): boolean =>
  row === sheet.totalsRowIndex || columnsOf(list).some((col) => findSummed(sheet, list, row, col).length > 0)

/** Texts above numbers or days. Among them may stand a lone formula, or an opening balance above those that go on from it. */
const hasHeading = ({ cells }: OpenSheet, list: CellRange): boolean => {
  const [top = EMPTY_ROW, ...others] = cells.slice(list.startRow, list.endRow + 1)
  const isText = (cell: WorksheetCell | undefined) => getCellDisplayScalar(cell).kind === 'string'
  const below = (col: number) => others.find((row) => isPopulated(row[col]))?.[col]
  const isNoRecord = (col: number) =>
    top[col]?.formula ? !repeatsAbove(cells, list.startRow + 1, col) : below(col)?.formula
  const headed = columnsOf(list).filter((col) => isPopulated(top[col]))
  return (
    headed.every((col) => isText(top[col]) || isNoRecord(col)) &&
    headed.some((col) => isText(top[col]) && numericValueOf(getCellDisplayScalar(below(col))) !== undefined)
  )
}

/** How many rows the totals below leave out at the top of the list. A sum of the last few rows tells nothing. */
const countNotSummed = (sheet: OpenSheet, list: CellRange): number => {
  const counts = columnsOf(list).flatMap((col) => {
    const below = sheet.cells.findIndex((row, at) => at > list.endRow && isPopulated(row[col]))
    const summed = findSummed(sheet, list, below, col)
    const count = Math.min(...summed) - list.startRow
    return Math.max(...summed) >= list.endRow && 2 * count <= list.endRow - list.startRow + 1 ? count : []
  })
  return counts.length > 0 ? Math.max(0, Math.min(...counts)) : 0
}

/** A title may stand right above the headings. Those that are years or months are known by the totals. */
const countHeadings = (sheet: OpenSheet, list: CellRange): number => {
  if (hasHeading(sheet, list)) return 1
  const titles = sheet.cells[list.startRow]?.slice(list.startCol, list.endCol + 1).filter(isPopulated)
  return titles?.length === 1 && hasHeading(sheet, { ...list, startRow: list.startRow + 1 })
    ? 2
    : countNotSummed(sheet, list)
}

/** The rows around this one that no total parts from it. Totals that are filled down are a list of their own. */
const findPart = (sheet: OpenSheet, list: CellRange, row: number): CellRange => {
  const isTotals = isTotalsRow(sheet, row, list)
  const isRepeated = (at: number) => columnsOf(list).some((col) => repeatsAbove(sheet.cells, at, col))
  const goesOn = (at: number, lower: number) =>
    isTotalsRow(sheet, at, list) === isTotals && (!isTotals || isRepeated(lower))
  let [startRow, endRow] = [row, row]
  while (startRow > list.startRow && goesOn(startRow - 1, startRow)) startRow--
  while (endRow < list.endRow && goesOn(endRow + 1, endRow + 1)) endRow++
  return { ...list, startRow, endRow }
}

/** The last row of the list around this cell, above its totals. */
export const findLastRow = (sheet: OpenSheet, cell: CellCoord, within: CellRange): number => {
  const list = findListAround(sheet, cell, within)
  let { row } = cell
  while (row < Math.min(list.endRow, within.endRow) && !isTotalsRow(sheet, row + 1, list)) row++
  return row
}

/**
 * The rows that a sort moves, without headings and frozen rows: those around the cell, else the next or the first of
 * its column.
 */
export const findList = (sheet: OpenSheet, { row, col }: CellCoord): CellRange | undefined => {
  const { cells, sourceBinding } = sheet
  const source = sourceBinding && findSourceRows(sheet, sourceBinding)
  const rows = [...cells.keys()]
  const bounds = populatedBounds(cells)
  for (const at of [...rows.slice(row), ...rows]) {
    if (!bounds || !isPopulated(cellAt(cells, at, col))) continue
    const around = findListAround(sheet, { row: at, col }, bounds)
    if (source && doRangesOverlap(source, around)) return source
    const part = findPart(sheet, around, at)
    if (part.endRow > part.startRow && part.endRow >= sheet.frozenRows)
      return { ...part, startRow: Math.max(part.startRow + countHeadings(sheet, part), sheet.frozenRows) }
  }
  return undefined
}
