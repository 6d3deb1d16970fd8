import { type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { eachCell } from '@/shared/worksheets/cellRows'
import { cornersOf, type ReferenceNode } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { isPopulated } from '@/shared/worksheets/worksheetCell'
import {
  type DataRows,
  type ModeledColumnTemplate,
  readsOtherRows,
  readsOwnRow,
  referencesOf,
} from './modeledColumns'

const WHOLE_SHEET: CellRange = { startRow: 0, startCol: 0, endRow: Infinity, endCol: Infinity }

const hasFormula = (
  { cells }: OpenSheet,
  area: CellRange,
  fits: (raw: string, row: number, col: number) => boolean,
): boolean => {
  let isFound = false
  eachCell(
    cells,
    ({ formula }, row, col) => (isFound ||= formula ? fits(formula.raw, row, col) : false),
    area,
  )
  return isFound
}

/** Columns of one sheet in use side by side. */
type Table = readonly number[]

const findTables = (
  { cells }: OpenSheet,
  { startRow, startCol, endCol }: SourceRangeBinding,
  { endRow }: DataRows,
): Table[] => {
  const used = new Set<number>()
  for (let col = startCol; col <= endCol; col++) used.add(col)
  eachCell(cells, (cell, _, col) => isPopulated(cell) && used.add(col), {
    startRow,
    endRow,
    startCol: 0,
    endCol: Infinity,
  })
  const tables: number[][] = []
  for (const col of [...used].sort((a, b) => a - b)) {
    const table = tables.at(-1)
    if (table?.at(-1) === col - 1) table.push(col)
    else tables.push([col])
  }
  return tables
}

/** Formulas read assumptions as fixed cells or short lists, but notes row by row or as a whole column. */
const holdsAssumptions = (
  table: Table,
  { name }: OpenSheet,
  rows: DataRows,
  sheets: readonly OpenSheet[],
) => {
  const isAssumption = (node: ReferenceNode) => {
    const [start, end] = cornersOf(node)
    const read = normalizeRange(start, end)
    const isInTable =
      read.startRow <= rows.endRow &&
      read.endRow >= rows.startRow &&
      table.some((col) => col >= read.startCol && col <= read.endCol)
    const isWhole = read.startRow <= rows.startRow && read.endRow >= rows.endRow
    return isInTable && (node.kind === 'cellRef' ? start.absRow : start.absRow === end.absRow && !isWhole)
  }
  return sheets.some((sheet) =>
    hasFormula(sheet, WHOLE_SHEET, (raw) =>
      referencesOf(raw).some(
        (node) => isSameSheetName(node.sheetName || sheet.name, name) && isAssumption(node),
      ),
    ),
  )
}

/**
 * The columns whose cells move with the source's rows: its own, those that touch it, and notes further off.
 * Beyond a blank column, other calculations and their assumptions stay in place.
 */
export const findRowColumns = (
  sheets: readonly OpenSheet[],
  sheet: OpenSheet,
  binding: SourceRangeBinding,
  rows: DataRows,
  models: readonly ModeledColumnTemplate[],
): ReadonlySet<number> => {
  const isModeled = (col: number) => models.some((model) => model.col === col)
  const calculatesElse = (table: Table) =>
    hasFormula(
      sheet,
      { ...rows, startCol: table[0] ?? 0, endCol: table.at(-1) ?? 0 },
      (raw, row, col) => !isModeled(col) && !readsOwnRow(raw, row),
    )
  const belongsToRows = (table: Table) =>
    table.includes(binding.startCol) ||
    !(calculatesElse(table) || holdsAssumptions(table, sheet, rows, sheets))
  const isInPlace = (col: number) => models.some((model) => model.col === col && readsOtherRows(model))
  return new Set(
    findTables(sheet, binding, rows)
      .filter(belongsToRows)
      .flat()
      .filter((col) => !isInPlace(col)),
  )
}
