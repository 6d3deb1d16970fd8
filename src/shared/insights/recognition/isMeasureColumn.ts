import { isBooleanType } from '@/shared/grid/numbers/sqlTypes'
import { isDash } from '@/shared/insights/engine/values/cells'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import { isFlagName, isLabelName, isYearName } from './columnRoles'

const NUMERIC_TYPE_RE = /int|dec|numeric|float|double|real|money|currency|number/i

const isFlag = (name: string, numbers: (number | null)[], distinctCount: number): boolean =>
  numbers.length >= 2 &&
  numbers.every((number) => number === 0 || number === 1) &&
  (distinctCount === 2 || (distinctCount === 1 && isFlagName(name)))

const holdsYears = (name: string, dataType: string, numbers: (number | null)[]): boolean =>
  (isYearName(name) || dataType === 'year') &&
  numbers.length > 0 &&
  numbers.every((number) => Number.isInteger(number) && number !== null && number >= 1800 && number <= 2200)

/** A column of numbers that can be added up: no keys, no codes, no years, no yes and no. */
export const isMeasureColumn = (
  name: string,
  dataType: string,
  samples: unknown[],
  distinctCount: number,
): boolean => {
  const holdsBooleans = samples.length > 0 && samples.every((value) => typeof value === 'boolean')
  if (isBooleanType(dataType) || holdsBooleans) return false
  const numbers = samples.filter((value) => !isDash(value)).map(toFiniteNumber)
  // Without samples it is NaN, and the type alone decides.
  const numericShare = numbers.filter((number) => number !== null).length / numbers.length
  // An interval and a point have an "int" in their names, but no number in their values.
  const isNumeric = NUMERIC_TYPE_RE.test(dataType) ? numericShare !== 0 : numericShare >= 0.95
  return (
    isNumeric &&
    !isLabelName(name) &&
    !isFlag(name, numbers, distinctCount) &&
    !holdsYears(name, dataType, numbers)
  )
}
