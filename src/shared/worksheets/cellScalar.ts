export type ErrorLiteral = '#DIV/0!' | '#VALUE!' | '#REF!' | '#NAME?' | '#N/A' | '#NUM!' | '#CIRC!'

/** The value of a worksheet cell. */
export type CellScalar =
  | { kind: 'empty' }
  | { kind: 'number'; value: number }
  | { kind: 'string'; value: string }
  | { kind: 'boolean'; value: boolean }
  /** `serial` counts days as Excel does; `iso` is the same day as YYYY-MM-DD. */
  | { kind: 'date'; serial: number; iso: string }
  | { kind: 'error'; code: ErrorLiteral; detail?: string }
