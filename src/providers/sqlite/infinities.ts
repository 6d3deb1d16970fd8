import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'

/**
 * The results show an infinity as a word, and the engine would store that word. In a column of numbers, a
 * number that is too large becomes an infinity.
 */
export const writeInfinity = (value: unknown, type: string | undefined): string | undefined =>
  typeof value === 'string' && /^\s*[+-]?Infinity\s*$/.test(value) && isNumericSqlType(type)
    ? value.trim().replace('Infinity', '9e999')
    : undefined
