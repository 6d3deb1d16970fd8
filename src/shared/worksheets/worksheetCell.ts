import { localForms } from '@/shared/localForms'
import type { CellFormat } from './cellFormat'
import { type CellScalar, EMPTY } from './cellScalar'
import { formatCellScalar } from './formatCellScalar'

export interface CellFormula {
  /** Begins with "=". */
  raw: string
  cached: CellScalar
}

/** A cell shows its formula's result when it has one, else its value. */
export interface WorksheetCell {
  value?: CellScalar
  formula?: CellFormula
  format?: CellFormat
  /** True for a cell filled from the sheet's source and not edited since. */
  isSourceCell?: boolean
}

/** Its result stays empty until the next recalculation. */
export const formulaCell = (raw: string, format?: CellFormat): WorksheetCell => {
  const formula = { raw, cached: EMPTY }
  return format ? { formula, format } : { formula }
}

export const getCellDisplayScalar = (cell: WorksheetCell | undefined): CellScalar =>
  cell?.formula?.cached ?? cell?.value ?? EMPTY

export const getCellDisplayText = (cell: WorksheetCell | undefined): string =>
  formatCellScalar(getCellDisplayScalar(cell), cell?.format)

/** The same with the window's signs. */
export const getCellShownText = (cell: WorksheetCell | undefined): string =>
  formatCellScalar(getCellDisplayScalar(cell), cell?.format, localForms())

/** A format alone does not count; an empty text and a formula without a result do. */
export const isPopulated = (cell: WorksheetCell | undefined): boolean =>
  cell?.formula !== undefined || (cell?.value ?? EMPTY).kind !== 'empty'

/** A text that begins at the left runs on over the empty cell beside it, as on paper. */
export const runsOnOver = (next: WorksheetCell | undefined, cell: WorksheetCell | undefined): boolean =>
  getCellDisplayScalar(cell).kind === 'string' &&
  (cell?.format?.align ?? 'left') === 'left' &&
  !isPopulated(next) &&
  (next?.format?.fillToken ?? 'none') === 'none'
