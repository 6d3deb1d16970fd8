import type { CellFormat, NumberFormat } from '@/shared/worksheets/cellFormat'
import { isFormulaText, parseRawInputToScalar } from '@/shared/worksheets/cellInput'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { autoCloseFormulaParens } from '@/shared/worksheets/formula/parse'
import { shiftFormulaRefs } from '@/shared/worksheets/formula/rewrite'
import { formulaCell, type WorksheetCell } from '@/shared/worksheets/worksheetCell'

/** Keeps only the cell's format. Undefined if it has none. */
export const clearedCell = (cell: WorksheetCell | undefined): WorksheetCell | undefined =>
  cell?.format && { format: cell.format, isSourceCell: false }

export const valueCell = (value: CellScalar | undefined, format: CellFormat | undefined): WorksheetCell => ({
  ...(value && { value }),
  ...(format && { format }),
  isSourceCell: false,
})

/** The same cell so many rows and columns away. */
export const copiedCell = (
  cell: WorksheetCell | undefined,
  dRow: number,
  dCol: number,
): WorksheetCell | undefined => {
  if (!cell?.formula) return cell && valueCell(cell.value, cell.format)
  return formulaCell(shiftFormulaRefs(cell.formula.raw, dRow, dCol), cell.format)
}

/** What was typed, such as "12%", gives a number format only to a cell that has none. */
export const withImpliedFormat = (
  format: CellFormat | undefined,
  numberFormat: NumberFormat | undefined,
): CellFormat | undefined => (numberFormat && !format?.numberFormat ? { ...format, numberFormat } : format)

interface Typing {
  /** Replaces the format of a formula's cell. A value's cell takes it only if it has none. */
  numberFormat?: NumberFormat
  /** The formula was typed for a cell this far above. */
  rowsDown?: number
}

/** What typed text makes of a cell. */
export const typedCell = (
  before: WorksheetCell | undefined,
  input: string,
  { numberFormat, rowsDown = 0 }: Typing = {},
): WorksheetCell | undefined => {
  if (input === '') return clearedCell(before)
  if (isFormulaText(input)) {
    const raw = shiftFormulaRefs(autoCloseFormulaParens(input.trim()), rowsDown, 0)
    return formulaCell(raw, numberFormat ? { ...before?.format, numberFormat } : before?.format)
  }
  const { scalar, inferredFormat } = parseRawInputToScalar(input)
  return valueCell(scalar, withImpliedFormat(before?.format, numberFormat ?? inferredFormat))
}
