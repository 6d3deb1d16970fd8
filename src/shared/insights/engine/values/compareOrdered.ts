import { plainCellText } from '@/shared/grid/rows/cellText'
import { once } from '@/shared/once'
import { parseUtcDate } from './parseUtcDate'
import { toFiniteNumber } from './toFiniteNumber'

const getCollator = once(() => new Intl.Collator())

/** `compareOrdered` with one bound for many cells: the bound is read once. */
export const orderAgainst = (bound: unknown): ((value: unknown) => number | null) => {
  const boundNumber = toFiniteNumber(bound)
  const boundTime = parseUtcDate(bound)?.getTime()
  return (value) => {
    const number = boundNumber === null ? null : toFiniteNumber(value)
    if (boundNumber !== null && number !== null) return number - boundNumber
    const time = boundTime === undefined ? undefined : parseUtcDate(value)?.getTime()
    if (boundTime !== undefined && time !== undefined) return time - boundTime
    if (value === undefined || value === null || bound === undefined || bound === null) return null
    return getCollator().compare(plainCellText(value), plainCellText(bound))
  }
}

/** A cell against a filter's bound: as numbers, else as dates, else as texts; null when one is missing. */
export const compareOrdered = (value: unknown, bound: unknown): number | null => orderAgainst(bound)(value)
