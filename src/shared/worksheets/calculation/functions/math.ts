/*
 * Sums, counts, averages and rounds the numbers among the arguments. Most aggregates go through
 * totalsOf, which gathers sum, extremes, counts and the first error in one pass, so that each
 * function just reads what it needs. MEDIAN, COUNTBLANK and SUMPRODUCT need the cells themselves
 * and visit them, with their results remembered for large ranges. Results reckoned from days can
 * become dates again through dayOrNumber.
 */
import { addNumbers, scalarToNumber } from '@/shared/worksheets/calculation/coercion'
import { Totals } from '@/shared/worksheets/calculation/rangeMemory'
import { type CellScalar, makeError, numberScalar, numericValueOf } from '@/shared/worksheets/cellScalar'
import { dayOrNumber } from './date'
import {
  type Arguments,
  atLeast,
  exactly,
  type FormulaFunction,
  fail,
  orFail,
  remembered,
  taking,
} from './formulaFunction'

/** A range gives only its numbers and dates; a single value is converted, or its error noted. */
const totalsOf = (args: Arguments): Totals => {
  let totals = new Totals()
  for (let index = 0; index < args.count; index++) {
    const value = args.any(index)
    if (value.kind === 'empty') continue
    if (value.kind === 'range') {
      // While nothing is counted yet, the totals of the range can stand in for the empty ones and
      // come from memory; later ranges are added to what is there.
      totals = totals.nonBlanks === 0 ? args.context.memory.totalsOf(value) : totals.addRange(value)
      continue
    }
    const number = scalarToNumber(value)
    totals.nonBlanks++
    // An error is noted and not thrown, because COUNT and COUNTA still give a result beside it.
    if (typeof number === 'number') totals.addNumber(number, value.kind === 'date')
    else totals.firstError ??= number
  }
  return totals
}

const ofTotals =
  (result: (totals: Totals) => CellScalar): FormulaFunction =>
  (args) => {
    const totals = totalsOf(args)
    return totals.firstError ?? result(totals)
  }

const median: FormulaFunction = (args) => {
  const numbers: number[] = []
  // This pass is for areDays alone; the arguments it evaluates are kept and not evaluated again
  // below.
  const { areDays } = totalsOf(args)
  for (const value of args.from(0)) {
    if (value.kind === 'range')
      value.forEach((cell) => {
        const number = cell.kind === 'error' ? fail(cell) : numericValueOf(cell)
        if (number !== undefined) numbers.push(number)
      })
    else if (value.kind !== 'empty') numbers.push(orFail(scalarToNumber(value)))
  }
  // A typed array sorts by number, where a plain one would sort as text and put 10 before 9.
  const sorted = Float64Array.from(numbers).sort()
  // Four numbers give places 1 and 2, five give 2 twice, and none gives -1, hence undefined. Each
  // half is divided before adding, so that two huge numbers do not overflow.
  const below = sorted[(sorted.length - 1) >> 1]
  const above = sorted[sorted.length >> 1]
  return below === undefined || above === undefined
    ? makeError('#NUM!', 'MEDIAN requires at least one numeric value')
    : dayOrNumber(below / 2 + above / 2, areDays)
}

const countBlank: FormulaFunction = (args) => {
  const range = args.range(0)
  let blanks = range.size
  range.forEach((cell) => {
    // All cells start as blank and are subtracted when filled; an empty text still counts as
    // blank.
    if (cell.kind === 'string' ? cell.value !== '' : cell.kind !== 'empty') blanks--
  })
  return numberScalar(blanks)
}

const sumProduct: FormulaFunction = (args) => {
  const ranges = args.call.args.map((_, index) => args.range(index))
  const first = args.range(0)
  if (!ranges.every((range) => range.hasShapeOf(first)))
    return makeError('#VALUE!', 'SUMPRODUCT arrays must have identical dimensions')
  // Beyond the largest stored extent all ranges are blank and would add 0, so the loops stop
  // there.
  const height = ranges.reduce((most, range) => Math.max(most, range.storedHeight), 0)
  const width = ranges.reduce((most, range) => Math.max(most, range.storedWidth), 0)
  let sum = 0
  for (let row = 0; row < height; row++)
    for (let col = 0; col < width; col++) {
      let product = 1
      for (const range of ranges) {
        const cell = range.at(row, col)
        if (cell.kind === 'error') return cell
        // Text and blank cells count as 0 and make the whole product 0.
        product *= numericValueOf(cell) ?? 0
      }
      sum = addNumbers(sum, product)
    }
  return numberScalar(sum)
}

/** Halves go away from zero, judged on 15 digits: 1.005 is stored a little lower, and still gives 1.01. */
const excelRound = (value: number, digits: number): number => {
  // The factor is a power of ten of at least 1 for either sign of digits, as 0.01 could not be
  // stored exactly.
  const factor = Number(`1e${Math.abs(digits)}`)
  if (!Number.isFinite(factor)) return value
  const scaled = Math.abs(digits < 0 ? value / factor : value * factor)
  if (scaled >= 1e15) return value
  // 1.005 * 100 is 100.49999999999999, which 15 digits turn into 100.5, then 101 and 1.01.
  // Math.round sends -2.5 to -2, so the sign is put back afterwards, and `|| 0` turns -0 into 0.
  const rounded = Math.sign(value) * Math.round(Number(scaled.toPrecision(15))) || 0
  return digits < 0 ? rounded * factor : rounded / factor
}

/**
 * MIN and MAX give 0 when there are no numbers, since `numbers && min` stops at the count.
 */
export const MATH_FUNCTIONS = {
  SUM: ofTotals(({ sum }) => numberScalar(sum)),
  AVERAGE: ofTotals(({ sum, numbers, areDays }) =>
    numbers === 0
      ? makeError('#DIV/0!', 'AVERAGE has no numeric values')
      : dayOrNumber(sum / numbers, areDays),
  ),
  // COUNT and COUNTA bypass ofTotals, which would return the first error in place of the count.
  COUNT: (args) => numberScalar(totalsOf(args).numbers),
  COUNTA: (args) => numberScalar(totalsOf(args).nonBlanks),
  COUNTBLANK: taking(exactly(1), remembered(countBlank)),
  MIN: ofTotals(({ min, numbers, areDays }) => dayOrNumber(numbers && min, areDays)),
  MAX: ofTotals(({ max, numbers, areDays }) => dayOrNumber(numbers && max, areDays)),
  MEDIAN: remembered(median),
  ROUND: taking(exactly(2), (args) => numberScalar(excelRound(args.number(0), args.whole(1)))),
  ABS: taking(exactly(1), (args) => numberScalar(Math.abs(args.number(0)))),
  SUMPRODUCT: taking(atLeast(1, 'at least 1 array'), remembered(sumProduct)),
} satisfies Record<string, FormulaFunction>
