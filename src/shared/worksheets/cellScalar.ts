/**
 * Defines the tagged values that cells hold and formulas are cached with, along with their
 * constructors and comparisons. `kind` tells the variants apart, and the list of error codes is
 * also the source of the type of `code`. The constructors return a new object on each call, so
 * equal values have to be compared with `isSameScalar` and not with `===`.
 */
export const ERROR_LITERALS = ['#DIV/0!', '#VALUE!', '#REF!', '#NAME?', '#N/A', '#NUM!', '#CIRC!'] as const

export type ErrorLiteral = (typeof ERROR_LITERALS)[number]

export interface ErrorScalar {
  kind: 'error'
  code: ErrorLiteral
  detail?: string
}

export interface DateScalar {
  kind: 'date'
  /** Counts days as Excel does. */
  serial: number
  /** The same day as YYYY-MM-DD. */
  iso: string
}

/** The value of a worksheet cell. */
export type CellScalar =
  | { kind: 'empty' }
  | { kind: 'number'; value: number }
  | { kind: 'string'; value: string }
  | { kind: 'boolean'; value: boolean }
  | DateScalar
  | ErrorScalar

export const EMPTY: CellScalar = { kind: 'empty' }

export const numberScalar = (value: number): CellScalar => ({ kind: 'number', value })

export const textScalar = (value: string): CellScalar => ({ kind: 'string', value })

export const booleanScalar = (value: boolean): CellScalar => ({ kind: 'boolean', value })

/**
 * An empty `detail` counts as none, and the key is then left out rather than set to undefined.
 */
export const makeError = (code: ErrorLiteral, detail?: string): ErrorScalar =>
  detail ? { kind: 'error', code, detail } : { kind: 'error', code }

/**
 * Ignores `detail`, whereas `isSameScalar` tells two errors with different details apart.
 */
export const isErrorCode = (scalar: CellScalar, code: ErrorLiteral): boolean =>
  scalar.kind === 'error' && scalar.code === code

/** A number's value or a date's serial. */
export const numericValueOf = (scalar: CellScalar): number | undefined =>
  scalar.kind === 'number' ? scalar.value : scalar.kind === 'date' ? scalar.serial : undefined

export const isSameScalar = (a: CellScalar, b: CellScalar): boolean => {
  switch (a.kind) {
    case 'empty':
      return b.kind === 'empty'
    case 'date':
      return b.kind === 'date' && a.serial === b.serial && a.iso === b.iso
    case 'error':
      return b.kind === 'error' && a.code === b.code && a.detail === b.detail
    // Numbers, texts and booleans are compared by `===`, so NaN differs from itself and 0 equals
    // -0.
    default:
      return b.kind === a.kind && a.value === b.value
  }
}
