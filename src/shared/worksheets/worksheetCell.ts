import type { CellFormat } from './cellFormat'
import type { CellScalar } from './cellScalar'

export interface CellFormula {
  /** Begins with "=". */
  raw: string
  cached: CellScalar
  /** The recalculation that computed `cached`. */
  evaluatedAtRev?: number
}

/** A cell shows its formula's result when it has one, else its value. */
export interface WorksheetCell {
  value?: CellScalar
  formula?: CellFormula
  format?: CellFormat
  /** True for a cell filled from the sheet's source and not edited since. */
  isSourceCell?: boolean
}
