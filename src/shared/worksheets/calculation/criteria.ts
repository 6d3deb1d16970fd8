import { type Comparison, HOLDS } from '@/shared/comparison'
import { withoutNoise } from '@/shared/grid/numbers/withoutNoise'
import { type CellScalar, isErrorCode, numericValueOf } from '@/shared/worksheets/cellScalar'
import { parseDateString } from '@/shared/worksheets/dates'
import { compareScalars, numericLiteral } from './coercion'
import { hasWildcard, wildcardMatcher } from './wildcard'

export type IndexKey = number | string

export interface Criterion {
  matches: (cell: CellScalar) => boolean
  /** When present, every matching cell has it among its `indexKeysOf`, so that an index can name the candidates. */
  key?: IndexKey
  /** When present, the numbers and dates between these two match, both included, and nothing else. */
  bounds?: { least: number; most: number }
  /** When present, only texts match: of those in dictionary order, the first ones or the last. */
  side?: 'first' | 'last'
}

export const indexKeysOf = (cell: CellScalar): IndexKey[] => {
  const isText = cell.kind === 'string'
  const number = isText ? numericLiteral(cell.value) : numericValueOf(cell)
  const keys: IndexKey[] = isText ? [cell.value.toLowerCase()] : []
  return number === undefined ? keys : [...keys, withoutNoise(number)]
}

/** The longer ones first. */
const OPERATORS: Comparison[] = ['<>', '>=', '<=', '>', '<', '=']

const dictionaryOrder = new Intl.Collator()

export const compareInDictionary = (a: string, b: string): number =>
  dictionaryOrder.compare(a.toLowerCase(), b.toLowerCase())

const isBlankOrEmptyText = (cell: CellScalar): boolean =>
  cell.kind === 'empty' || (cell.kind === 'string' && cell.value === '')

const operandNumber = (operand: string): number | undefined =>
  /^\s*-?(\d+(\.\d+)?|\.\d+)\s*$/.test(operand) ? Number(operand) : undefined

const equalTo = (operand: string): Criterion => {
  if (operand === '') return { matches: isBlankOrEmptyText }
  if (hasWildcard(operand)) {
    const fits = wildcardMatcher(operand)
    return { matches: (cell) => cell.kind === 'string' && fits(cell.value) }
  }
  const number = operandNumber(operand)
  if (number !== undefined) {
    const key = withoutNoise(number)
    return { key, matches: (cell) => indexKeysOf(cell).includes(key) }
  }
  const date = parseDateString(operand)
  if (date)
    return {
      matches: (cell) =>
        cell.kind === 'string' ? cell.value.trim() === date.iso : numericValueOf(cell) === date.serial,
    }
  const word = operand.trim().toUpperCase()
  if (word === 'TRUE' || word === 'FALSE')
    return { matches: (cell) => cell.kind === 'boolean' && cell.value === (word === 'TRUE') }
  const key = operand.toLowerCase()
  return { key, matches: (cell) => cell.kind === 'string' && cell.value.toLowerCase() === key }
}

const float = new Float64Array(1)
const bits = new BigInt64Array(float.buffer)

const nextAbove = (value: number): number => {
  if (value === 0) return Number.MIN_VALUE
  if (!Number.isFinite(value)) return value
  float[0] = value
  bits[0] = (bits[0] ?? 0n) + (value > 0 ? 1n : -1n)
  return float[0] ?? value
}

/** The highest number that equals this one, as 115 equals 1.15 * 100. */
const highestEqual = (value: number): number => {
  const key = withoutNoise(value)
  // The end is half a unit of the 15th digit away, often 20 numbers: nearly all are skipped. Beyond 1e14, there are few.
  const near = key + 0.49 * 10 ** (Math.floor(Math.log10(Math.abs(value))) - 14)
  let highest = Math.abs(value) < 1e14 && withoutNoise(near) === key ? near : value
  while (highest < Infinity && withoutNoise(nextAbove(highest)) === key) highest = nextAbove(highest)
  return highest
}

const orderedAgainst = (operand: string, operator: '<' | '<=' | '>' | '>='): Criterion => {
  const bound = operandNumber(operand) ?? parseDateString(operand)?.serial
  if (bound !== undefined) {
    let [least, most] = [-Infinity, Infinity]
    if (operator === '>') least = nextAbove(highestEqual(bound))
    if (operator === '>=') least = -highestEqual(-bound)
    if (operator === '<') most = -nextAbove(highestEqual(-bound))
    if (operator === '<=') most = highestEqual(bound)
    return {
      bounds: { least, most },
      matches: (cell) => {
        const number = numericValueOf(cell) ?? Number.NaN
        return number >= least && number <= most
      },
    }
  }
  // Formulas have a point before decimals, and no thousands signs.
  if (/^\s*-?\d[\d.,' ]*$/.test(operand)) return { matches: () => false }
  const holds = HOLDS[operator]
  return {
    side: operator.startsWith('<') ? 'first' : 'last',
    matches: (cell) => cell.kind === 'string' && holds(compareInDictionary(cell.value, operand)),
  }
}

const textCriterion = (text: string): Criterion => {
  const operator = OPERATORS.find((candidate) => text.startsWith(candidate))
  if (!operator || /[\n\r\u2028\u2029]/.test(text)) return equalTo(text)
  const operand = text.slice(operator.length)
  if (operator === '=') return equalTo(operand)
  if (operator !== '<>') return orderedAgainst(operand, operator)
  const equal = equalTo(operand)
  return { matches: (cell) => !equal.matches(cell) }
}

/** The condition of SUMIF and its kin: a value, or a text like ">=10", "<>" or "North*". */
export const buildCriteriaMatcher = (criterion: CellScalar): Criterion => {
  switch (criterion.kind) {
    case 'string':
      return textCriterion(criterion.value)
    case 'error':
      return { matches: (cell) => isErrorCode(cell, criterion.code) }
    case 'empty':
      return { matches: (cell) => cell.kind === 'empty' || (cell.kind === 'number' && cell.value === 0) }
    case 'boolean':
      return { matches: (cell) => cell.kind === 'boolean' && cell.value === criterion.value }
    default:
      return {
        key: indexKeysOf(criterion)[0],
        matches: (cell) => numericValueOf(cell) !== undefined && compareScalars(cell, criterion) === 0,
      }
  }
}

/** What an exact lookup looks for. Unlike a condition, it knows no operators. Only a blank or no text finds a blank. */
export const exactOrWildcardMatcher = (lookup: CellScalar, allowWildcard: boolean): Criterion => {
  if (allowWildcard && lookup.kind === 'string' && hasWildcard(lookup.value)) {
    const fits = wildcardMatcher(lookup.value)
    return { matches: (cell) => cell.kind === 'string' && fits(cell.value) }
  }
  const findsBlanks = isBlankOrEmptyText(lookup)
  const matches = (cell: CellScalar) =>
    cell.kind !== 'error' && (cell.kind !== 'empty' || findsBlanks) && compareScalars(lookup, cell) === 0
  return findsBlanks ? { matches } : { matches, key: indexKeysOf(lookup)[0] }
}
