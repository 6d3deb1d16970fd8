import { groupBy } from '@/shared/groupBy'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, eachCell } from '@/shared/worksheets/cellRows'
import { parseFormula } from '@/shared/worksheets/formula/parse'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { cornersOf, type ReferenceNode, referencesIn } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { formulaCell, isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** A column of formulas that goes on with the rows of the source, and the lowest of them. */
export interface ModeledColumnTemplate {
  col: number
  templateRow: number
  templateFormula: string
  templateFormat?: CellFormat
  /** It goes on from row to row, like a running total, and so stays in place when the rows move. */
  keepsOrder: boolean
}

const MODELED_SHARE = 0.8

type FilledFormula = Omit<ModeledColumnTemplate, 'keepsOrder'>

const modelTextAt = ({ templateFormula, templateRow }: FilledFormula, row: number): string =>
  shiftFormulaRefs(templateFormula, row - templateRow, 0)

export const referencesOf = (raw: string): ReferenceNode[] => {
  const { ast } = parseFormula(raw)
  return ast ? referencesIn(ast) : []
}

/** Whether the cell's formula is that of the cell above it, filled down. */
export const repeatsAbove = (cells: CellRows, row: number, col: number): boolean => {
  const [above, own] = [row - 1, row].map((at) => cellAt(cells, at, col)?.formula?.raw)
  return above !== undefined && own !== undefined && shiftFormulaRefs(above, 1, 0) === own
}

/** Whether the formula reads its own row in these columns, and not a whole column. */
export const readsOwnRow = (raw: string, row: number, { startCol, endCol }: CellRange): boolean =>
  referencesOf(raw).some((node) => {
    const [start, end] = cornersOf(node)
    const isDownwards = node.kind === 'rangeRef' && start.col === end.col && !start.absRow
    return (
      end.row === row &&
      !end.absRow &&
      !isDownwards &&
      !node.sheetName &&
      start.col <= endCol &&
      end.col >= startCol
    )
  })

/** Whether a copy of the formula in another row would read other rows than its own. */
export const readsOtherRows = (raw: string, ownRow: number): boolean =>
  referencesOf(raw)
    .flatMap(cornersOf)
    .some(({ row, absRow }) => !absRow && row !== ownRow)

/** Of one column: the lowest formula that continues another, because single rows may have formulas of their own. */
const pickTemplate = (formulas: readonly FilledFormula[], data: CellRange): ModeledColumnTemplate[] => {
  const repeated = formulas.findLast((lower, at) => {
    const upper = formulas[at - 1]
    return upper && modelTextAt(upper, lower.templateRow) === lower.templateFormula
  })
  const template = repeated ?? formulas.at(-1)
  if (!template) return []
  const { col, templateFormula: raw, templateRow: row } = template
  const isTouching = col >= data.startCol && col <= data.endCol
  if (!(repeated && isTouching) && !readsOwnRow(raw, row, data)) return []
  const isSame = (other: FilledFormula) => modelTextAt(template, other.templateRow) === other.templateFormula
  const goesOn = () =>
    repeated
      ? formulas.filter(isSame).length > formulas.length / 2
      : referencesOf(raw).some((node) => cornersOf(node)[0].col === col)
  return [{ ...template, keepsOrder: readsOtherRows(raw, row) && goesOn() }]
}

/**
 * The columns, none of the source's own, that hold a formula in most of its data rows, from the left. Beyond a blank
 * column, it has to read the row beside it.
 */
export const detectAdjacentModeledColumns = (
  { cells }: Pick<OpenSheet, 'cells'>,
  isSourceColumn: (col: number) => boolean,
  data: CellRange,
): ModeledColumnTemplate[] => {
  const { startRow, endRow } = data
  const formulas: FilledFormula[] = []
  eachCell(
    cells,
    ({ formula, format }, row, col) => {
      if (!formula || isSourceColumn(col)) return
      formulas.push({ col, templateRow: row, templateFormula: formula.raw, templateFormat: format })
    },
    { startRow, endRow, startCol: 0, endCol: Infinity },
  )
  const height = endRow - startRow + 1
  // Blank rows that were put in between don't count.
  const filledRows = cells
    .slice(startRow, endRow + 1)
    .filter((row) => row.some((cell, col) => isSourceColumn(col) && isPopulated(cell)))
  const rowCount = filledRows.length || height
  return [...groupBy(formulas, ({ col }) => col).values()]
    .filter(({ length }) => length / rowCount >= MODELED_SHARE)
    .flatMap((column) => pickTemplate(column, data))
    .sort((a, b) => a.col - b.col)
}

export const modelFormulaAt = (model: ModeledColumnTemplate, row: number): WorksheetCell =>
  formulaCell(modelTextAt(model, row), model.templateFormat)

/** Whether the cell has its column's formula, and none of its own. */
export const hasModelFormula = (
  model: ModeledColumnTemplate,
  cell: WorksheetCell | undefined,
  row: number,
): boolean => cell?.formula?.raw === modelTextAt(model, row)
