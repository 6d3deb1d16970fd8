/*
 * Converts between day serials and calendar days for the date functions of formulas. Input serials
 * are split into year, month and day; DATE and EOMONTH reckon a new serial, which has to pass
 * dateOfSerial before it becomes a date value. Results that dateOfSerial refuses end as #NUM!
 * here, while dayOrNumber falls back to a plain number.
 */
import { type CellScalar, makeError, numberScalar } from '@/shared/worksheets/cellScalar'
import {
  dateScalar,
  excelSerialToYmd,
  formatYmdIso,
  type Ymd,
  ymdToExcelSerial,
} from '@/shared/worksheets/dates'
import { exactly, type FormulaFunction, taking } from './formulaFunction'

/** Nothing for a day before the first serial or beyond the reach of the calendar. */
const dateOfSerial = (serial: number): CellScalar | undefined => {
  const ymd = serial >= 0 ? excelSerialToYmd(serial) : undefined
  return ymd && { kind: 'date', serial, iso: formatYmdIso(ymd) }
}

/** A number that was reckoned from days, and may be one. */
export const dayOrNumber = (value: number, isDay: boolean): CellScalar =>
  (isDay && dateOfSerial(value)) || numberScalar(value)

const datePart = (part: keyof Ymd): FormulaFunction =>
  taking(exactly(1), (args) => {
    const serial = args.dateSerial(0)
    const ymd = excelSerialToYmd(serial)
    // Both tests are needed, as the lookup alone is not relied on to refuse a negative serial.
    if (ymd && serial >= 0) return numberScalar(ymd[part])
    return makeError('#NUM!', `${args.call.name} serial ${serial < 0 ? 'must be >= 0' : 'out of range'}`)
  })

const today: FormulaFunction = (args) => {
  if (args.count > 0) return makeError('#VALUE!', 'TODAY takes no arguments')
  // The clock comes from the context, and getMonth counts from 0, hence the 1 added below.
  const now = args.context.now()
  return dateScalar({ year: now.getFullYear(), month: now.getMonth() + 1, day: now.getDate() })
}

const date: FormulaFunction = (args) => {
  const [year, month, day] = [args.whole(0), args.whole(1), args.whole(2)]
  if (year < 0 || year > 9999) return makeError('#NUM!', 'DATE year out of range')
  // Years below 1900 are offsets: 24 becomes 1924, and 1899 becomes 3799.
  const fullYear = year < 1900 ? year + 1900 : year
  // This only picks the message, for dateOfSerial gives nothing in either case.
  const isNegative = ymdToExcelSerial(fullYear, month, day) < 0
  return (
    dateOfSerial(ymdToExcelSerial(fullYear, month, day)) ??
    makeError('#NUM!', isNegative ? 'DATE resulted in negative serial' : 'DATE year out of range')
  )
}

const endOfMonth: FormulaFunction = (args) => {
  const [serial, months] = [args.dateSerial(0), args.whole(1)]
  if (serial < 0) return makeError('#NUM!', 'EOMONTH start_date must be >= 0')
  // Day 0 of the month after the wanted one is its last day: 15 January 2024 and 1 month ask for
  // month 1 + 1 + 1 = 3, day 0, which is 29 February.
  const start = excelSerialToYmd(serial)
  return (
    (start && dateOfSerial(ymdToExcelSerial(start.year, start.month + months + 1, 0))) ??
    makeError('#NUM!', 'EOMONTH date out of range')
  )
}

export const DATE_FUNCTIONS = {
  TODAY: Object.assign(today, { accepts: (count: number) => count === 0 }),
  DATE: taking(exactly(3, 'year, month, day'), date),
  YEAR: datePart('year'),
  MONTH: datePart('month'),
  DAY: datePart('day'),
  EOMONTH: taking(exactly(2, 'start_date and months'), endOfMonth),
} satisfies Record<string, FormulaFunction>
