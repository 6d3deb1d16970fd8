import { groupBy } from '@/shared/groupBy'
import type { CellFormat } from '@/shared/worksheets/cellFormat'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt, eachCell } from '@/shared/worksheets/cellRows'
import { parseFormula } from '@/shared/worksheets/formula/parse'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { cornersOf, type ReferenceNode, referencesIn } from '@/shared/worksheets/formula/syntaxTree'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { isSameSheetName } from '@/shared/worksheets/sheetNames'
import { formulaCell, isPopulated, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** A column of formulas that goes on with the rows of the source, and the lowest of them. */
export interface ModeledColumnTemplate {
  col: number
  templateRow: number
  templateFormula: string
  templateFormat?: CellFormat
  /** Which of its references, counted from the left, are the same cells in any row, though they have no "$". */
  shared?: ReadonlySet<number>
}

const MODELED_SHARE = 0.8

/** Two relative rows are those of a whole table, without the "$" that they should have. */
export const isTable = (node: ReferenceNode): boolean => {
  const [start, end] = cornersOf(node)
  return start.row !== end.row && !start.absRow && !end.absRow
}

const modelTextAt = ({ templateFormula, templateRow, shared }: ModeledColumnTemplate, row: number): string =>
  shiftFormulaRefs(templateFormula, row - templateRow, 0, (_, at) => shared?.has(at) === true)

export const referencesOf = (raw: string): ReferenceNode[] => {
  const { ast } = parseFormula(raw)
  return ast ? referencesIn(ast) : []
}

/** What the formula reads for its own row, or by "$". */
export const ownReferencesOf = ({ templateFormula, shared }: ModeledColumnTemplate): ReferenceNode[] =>
  referencesOf(templateFormula).filter((_, at) => !shared?.has(at))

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

/** What stands on other sheets stays when rows move. On its own, a formula goes on reading what stands beside it. */
export const isElsewhere = ({ sheetName }: ReferenceNode, ownSheet: string): boolean =>
  !isSameSheetName(sheetName || ownSheet, ownSheet)

/** True for a running total, which adds to the row above. Such formulas stay in place when rows move. */
export const readsOtherRows = (
  references: readonly ReferenceNode[],
  ownRow: number,
  ownSheet: string,
): boolean =>
  references
    .filter((node) => !isElsewhere(node, ownSheet))
    .flatMap(cornersOf)
    .some(({ row, absRow }) => !absRow && row !== ownRow)

/** The rows on other sheets that belong to the formula's own, such as its budget there. */
export const findRowsReadElsewhere = (references: readonly ReferenceNode[], ownSheet: string): number[] =>
  references.flatMap((node) => {
    const [start, end] = cornersOf(node)
    const isFixed = start.absRow && end.absRow
    return isElsewhere(node, ownSheet) && !isFixed && !isTable(node) ? end.row : []
  })

/**
 * Formulas that were typed row by row, and not filled down, lack the "$" before what all of them read, such as a rate, and
 * before tables on other sheets. Tells which references of the last one these are.
 */
const findShared = (column: readonly ModeledColumnTemplate[]): ReadonlySet<number> => {
  const [last = [], ...others] = column
    .map(({ templateFormula: raw }) =>
      referencesOf(raw).map((node) => ({ node, text: raw.slice(node.start, node.end) })),
    )
    .reverse()
  const isShared = ({ node, text }: (typeof last)[number], at: number) => {
    const texts = others.flatMap(({ [at]: other }) => other?.text ?? [])
    const isInAll = texts.length > 0 && texts.every((other) => other === text)
    return isInAll || (node.sheetName && isTable(node))
  }
  return new Set(last.flatMap((reference, at) => (isShared(reference, at) ? at : [])))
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
  const formulas: ModeledColumnTemplate[] = []
  eachCell(
    cells,
    ({ formula, format }, row, col) => {
      if (!formula || isSourceColumn(col)) return
      formulas.push({ col, templateRow: row, templateFormula: formula.raw, templateFormat: format })
    },
    { startRow, endRow, startCol: 0, endCol: Infinity },
  )
  /** Single rows may have formulas of their own. */
  const isFilledDown = ({ templateRow, col }: ModeledColumnTemplate) => repeatsAbove(cells, templateRow, col)
  const height = endRow - startRow + 1
  // Blank rows that were put in between don't count.
  const filledRows = cells
    .slice(startRow, endRow + 1)
    .filter((row) => row.some((cell, col) => isSourceColumn(col) && isPopulated(cell)))
  const rowCount = filledRows.length || height
  return [...groupBy(formulas, ({ col }) => col).values()]
    .filter(({ length }) => length / rowCount >= MODELED_SHARE)
    .flatMap(
      (column) =>
        column.findLast(isFilledDown) ??
        column.slice(-1).map((last) => ({ ...last, shared: findShared(column) })),
    )
    .filter(
      ({ col, templateFormula, templateRow }) =>
        (height > 1 && col >= data.startCol && col <= data.endCol) ||
        readsOwnRow(templateFormula, templateRow, data),
    )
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
