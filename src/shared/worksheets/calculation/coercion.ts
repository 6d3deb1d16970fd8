import { withoutNoise } from '@/shared/grid/numbers/withoutNoise'
import { type CellScalar, type ErrorScalar, makeError, numericValueOf } from '@/shared/worksheets/cellScalar'
import { parseDateString } from '@/shared/worksheets/dates'
import { formatCellScalar } from '@/shared/worksheets/formatCellScalar'

/** An error comes back as it is, so that it travels from cell to cell with its detail. */
export type Coerced<T> = T | ErrorScalar

/** The finite number that a text spells, also as "0x1A" or "1e3". */
export const numericLiteral = (text: string): number | undefined => {
  const value = Number(text)
  return Number.isFinite(value) && text.trim() !== '' ? value : undefined
}

export const scalarToNumber = (scalar: CellScalar): Coerced<number> => {
  switch (scalar.kind) {
    case 'error':
      return scalar
    case 'empty':
      return 0
    case 'number':
      return scalar.value
    case 'date':
      return scalar.serial
    case 'boolean':
      return Number(scalar.value)
    case 'string':
      if (scalar.value.trim() === '') return makeError('#VALUE!', 'Cannot convert empty string to number')
      return (
        numericLiteral(scalar.value) ??
        parseDateString(scalar.value)?.serial ??
        makeError('#VALUE!', `Cannot convert "${scalar.value}" to number`)
      )
  }
}

export const scalarToBoolean = (scalar: CellScalar): Coerced<boolean> => {
  if (scalar.kind === 'string') {
    const word = scalar.value.trim().toUpperCase()
    return word === 'TRUE' || word === 'FALSE'
      ? word === 'TRUE'
      : makeError('#VALUE!', `Cannot convert "${scalar.value}" to boolean`)
  }
  return scalar.kind === 'error' ? scalar : scalarToNumber(scalar) !== 0
}

export const scalarToString = (scalar: CellScalar): Coerced<string> =>
  scalar.kind === 'error' ? scalar : formatCellScalar(scalar)

export const scalarToDateSerial = (scalar: CellScalar): Coerced<number> => {
  if (scalar.kind === 'boolean') return makeError('#VALUE!', 'Cannot convert boolean to date')
  if (scalar.kind !== 'string') return scalarToNumber(scalar)
  return (
    parseDateString(scalar.value)?.serial ??
    numericLiteral(scalar.value) ??
    makeError('#VALUE!', `Invalid date "${scalar.value}"`)
  )
}

const KIND_RANK = { error: 0, empty: 0, number: 1, date: 1, string: 2, boolean: 3 }

const order = <T extends number | string | boolean>(a: T, b: T): number => (a < b ? -1 : a > b ? 1 : 0)

/** A sum such as 10.1 + 20.2 differs from 30.3 in its last digit only: 15 of them count, as in every spreadsheet. */
export const compareNumbers = (a: number, b: number): number =>
  Math.abs(a - b) > Math.abs(a) * 1e-14 ? order(a, b) : order(withoutNoise(a), withoutNoise(b))

/** 0 for numbers that cancel each other out, and not what binary fractions leave of them. */
export const addNumbers = (a: number, b: number): number => (compareNumbers(a, -b) === 0 ? 0 : a + b)

/** A blank is compared as 0, the empty text or FALSE, depending on the other value's kind. */
const compareWithBlank = (scalar: CellScalar): number =>
  scalar.kind === 'string' || scalar.kind === 'boolean'
    ? Number(Boolean(scalar.value))
    : order(numericValueOf(scalar) ?? 0, 0)

/** Numbers and dates come first, then texts without regard to case, then booleans. */
export const compareScalars = (a: CellScalar, b: CellScalar): number => {
  const numberA = numericValueOf(a)
  const numberB = numericValueOf(b)
  if (numberA !== undefined && numberB !== undefined) return compareNumbers(numberA, numberB)
  if (a.kind === 'string' && b.kind === 'string') return order(a.value.toLowerCase(), b.value.toLowerCase())
  if (a.kind === 'boolean' && b.kind === 'boolean') return order(a.value, b.value)
  if (b.kind === 'empty') return compareWithBlank(a)
  if (a.kind === 'empty') return -compareWithBlank(b)
  return KIND_RANK[a.kind] - KIND_RANK[b.kind]
}

/** A lookup by order passes over blanks and errors. */
export const isOrdered = (cell: CellScalar): boolean => cell.kind !== 'empty' && cell.kind !== 'error'
