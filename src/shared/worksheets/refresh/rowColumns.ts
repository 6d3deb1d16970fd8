import { type CellRange, normalizeRange } from '@/shared/worksheets/cellRange'
import { eachCell } from '@/shared/worksheets/cellRows'
import { cornersOf, type ReferenceNode } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import type { SourceRangeBinding } from '@/shared/worksheets/sourceRangeBinding'
import { isPopulated } from '@/shared/worksheets/worksheetCell'
import {
  type DataRows,
  isInOwnRow,
  type ModeledColumnTemplate,
  readsOtherRows,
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
  { startRow, endRow }: DataRows,
  binding: SourceRangeBinding | undefined,
): Table[] => {
  const used = new Set<number>()
  if (binding) for (let col = binding.startCol; col <= binding.endCol; col++) used.add(col)
  eachCell(cells, (cell, _, col) => isPopulated(cell) && used.add(col), {
    startRow: binding?.startRow ?? startRow,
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

/** Whether the range takes in all the rows, so that their order doesn't matter to it. */
export const coversRows = (range: CellRange, { startRow, endRow }: DataRows): boolean =>
  range.startRow <= startRow && range.endRow >= endRow

/** Such as a sum by region: beside its own label, it reads nothing of its row. */
const sumsUp = (references: readonly ReferenceNode[], row: number, table: Table, rows: DataRows): boolean => {
  const elsewhere = references.filter((node) => !table.includes(cornersOf(node)[0].col))
  return (
    elsewhere.some((node) => coversRows(normalizeRange(...cornersOf(node)), rows)) &&
    !elsewhere.some((node) => isInOwnRow(node, row))
  )
}

/** It calculates from all the rows, or from none. */
const isOwnCalculation = (raw: string, row: number, table: Table, rows: DataRows): boolean => {
  const references = referencesOf(raw)
  return !references.some((node) => isInOwnRow(node, row)) || sumsUp(references, row, table, rows)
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
    return (
      isInTable &&
      (node.kind === 'cellRef' ? start.absRow : start.absRow === end.absRow && !coversRows(read, rows))
    )
  }
  return sheets.some((sheet) =>
    hasFormula(sheet, WHOLE_SHEET, (raw) =>
      referencesOf(raw).some(
        (node) => isSameSheetName(node.sheetName || sheet.name, name) && isAssumption(node),
      ),
    ),
  )
}

/** Whether the table has calculations or assumptions of its own, which stay in place when the rows move. */
const standsAlone = (
  table: Table,
  sheet: OpenSheet,
  rows: DataRows,
  sheets: readonly OpenSheet[],
  isModeled: (col: number) => boolean,
): boolean =>
  hasFormula(
    sheet,
    { ...rows, startCol: table[0] ?? 0, endCol: table.at(-1) ?? 0 },
    (raw, row, col) => !isModeled(col) && isOwnCalculation(raw, row, table, rows),
  ) || holdsAssumptions(table, sheet, rows, sheets)

/** Returns a test for the formulas that sum up the source's rows beyond a blank column, and so belong to no row. */
export const createSumTest = (sheet: OpenSheet, binding: SourceRangeBinding, rows: DataRows) => {
  const tables = findTables(sheet, rows, binding).filter((table) => !table.includes(binding.startCol))
  return (raw: string, row: number, col: number): boolean => {
    const table = tables.find((columns) => columns.includes(col))
    return table !== undefined && sumsUp(referencesOf(raw), row, table, rows)
  }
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
  const isInPlace = (col: number) => models.some((model) => model.col === col && readsOtherRows(model))
  return new Set(
    findTables(sheet, rows, binding)
      .filter(
        (table) => table.includes(binding.startCol) || !standsAlone(table, sheet, rows, sheets, isModeled),
      )
      .flat()
      .filter((col) => !isInPlace(col)),
  )
}

const lastRowOf = ({ cells }: OpenSheet, columns: readonly number[], { endRow }: DataRows): number =>
  Math.min(
    endRow,
    cells.findLastIndex((row) => columns.some((col) => isPopulated(row[col]))),
  )

/** Whether numbers or dates were entered there. A table of sums has none, however long it is. */
const holdsFigures = ({ cells }: OpenSheet, table: Table): boolean =>
  cells.some((row) =>
    table.some((col) => {
      const kind = row[col]?.formula ? undefined : row[col]?.value?.kind
      return kind === 'number' || kind === 'date'
    }),
  )

/**
 * What a sort by one of the columns moves: the source's rows, or else those of the longest table, with the
 * notes beside them. A table that stands alone is sorted alone.
 */
export const findSortedCells = (
  sheets: readonly OpenSheet[],
  sheet: OpenSheet,
  rows: DataRows,
  sortCol: number,
): { columns: readonly number[]; rows: DataRows } | undefined => {
  const { sourceBinding } = sheet
  const tables = findTables(sheet, rows, sourceBinding)
  const sorted = tables.find((table) => table.includes(sortCol))
  if (!sorted) return
  const rowsOf = (columns: readonly number[]) => ({ ...rows, endRow: lastRowOf(sheet, columns, rows) })
  const mayBeMain = tables.filter((table) =>
    sourceBinding ? table.includes(sourceBinding.startCol) : holdsFigures(sheet, table),
  )
  const main = mayBeMain.reduce(
    (longest, table) => (rowsOf(table).endRow > rowsOf(longest).endRow ? table : longest),
    mayBeMain[0] ?? sorted,
  )
  const isAlone = (table: Table) =>
    table !== main && standsAlone(table, sheet, rowsOf(main), sheets, () => false)
  const columns = isAlone(sorted) ? sorted : tables.filter((table) => !isAlone(table)).flat()
  return { columns, rows: rowsOf(columns) }
}
