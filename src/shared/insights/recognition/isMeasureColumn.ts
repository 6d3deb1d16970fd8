import { isBooleanType } from '@/shared/grid/numbers/sqlTypes'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'

const NUMERIC_TYPE_RE = /int|dec|numeric|float|double|real|money|currency|number/i
const ID_NAME_RE = /^id$|(?:_id|Id|ID)$/
/** Numbers that name something instead of measuring it. */
const DISCRETE_NUMERIC_NAME_RE =
  /^(?:(?:fiscal_?)?year|fy|(?:quarter|month|week)(?:_?num(?:ber)?)?|iso_?week|week_?of_?year|day(?:_?of_?(?:week|month|year))?|dow|doy|hour|minute|phone(?:_?number)?|(?:(?:item|product)_?)?code|sku|(?:account|order|invoice)_?num(?:ber)?)$/i
const FLAG_NAME_RE = /^(?:is_|has_|flag|active|enabled|disabled|discontinued|deleted|archived|verified)/i

const isFlag = (name: string, numbers: (number | null)[], distinctCount: number): boolean =>
  numbers.length >= 2 &&
  numbers.every((number) => number === 0 || number === 1) &&
  (distinctCount === 2 || (distinctCount === 1 && FLAG_NAME_RE.test(name)))

const YEAR_NAME_RE = /^year|year$/i

/** "EnrollYear" and "YearBuilt", but not the sales that "ThisYear" may hold. */
const holdsYears = (name: string, dataType: string, numbers: (number | null)[]): boolean =>
  (YEAR_NAME_RE.test(name) || dataType === 'year') &&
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
  const numbers = samples.map(toFiniteNumber)
  // Without samples it is NaN, and the type alone decides.
  const numericShare = numbers.filter((number) => number !== null).length / numbers.length
  // An interval and a point have an "int" in their names, but no number in their values.
  const isNumeric = NUMERIC_TYPE_RE.test(dataType) ? numericShare !== 0 : numericShare >= 0.95
  return (
    isNumeric &&
    !ID_NAME_RE.test(name) &&
    !DISCRETE_NUMERIC_NAME_RE.test(name) &&
    !isFlag(name, numbers, distinctCount) &&
    !holdsYears(name, dataType, numbers)
  )
}
