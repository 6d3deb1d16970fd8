/*
 * Sums, counts and averages the cells that meet conditions, each a range paired with a criterion.
 * Work takes the cheapest way that the evaluator's memory of a range offers: sorted values for a
 * single count, whole columns of numbers for bounds, an index of candidates for a key, and
 * otherwise a test of every cell. The helpers for the fast ways return undefined when they do not
 * apply, and the caller then falls back to the next. Cells outside the stored part of a sheet are
 * not visited but settled by arithmetic.
 */
import { countWhile } from '@/shared/worksheets/calculation/countWhile'
import { buildCriteriaMatcher, type Criterion } from '@/shared/worksheets/calculation/criteria'
import { Totals } from '@/shared/worksheets/calculation/rangeMemory'
import type { RangeValue } from '@/shared/worksheets/calculation/rangeValue'
import { EMPTY, makeError, numberScalar, numericValueOf } from '@/shared/worksheets/cellScalar'
import {
  type Arguments,
  between,
  exactly,
  type FormulaFunction,
  fail,
  inPairs,
  remembered,
  taking,
} from './formulaFunction'

interface Condition extends Criterion {
  range: RangeValue
}

/**
 * The criterion is the argument right after its range, which is why conditionsFrom advances by
 * two.
 */
const conditionAt = (args: Arguments, index: number): Condition => ({
  range: args.range(index),
  ...buildCriteriaMatcher(args.scalar(index + 1)),
})

/** All ranges must have the shape of the first argument. */
const conditionsFrom = (args: Arguments, first: number): Condition[] => {
  const conditions: Condition[] = []
  for (let index = first; index < args.count; index += 2) {
    // SUMIF and AVERAGEIF do not pass through here, so their ranges may differ in shape:
    // SUMIF(A1:A6,"north",B1:B2) gives 10 and ignores the match in the third row.
    if (!args.range(index).hasShapeOf(args.range(0)))
      fail(makeError('#VALUE!', `${args.call.name} ranges must have identical dimensions`))
    conditions.push(conditionAt(args, index))
  }
  return conditions
}

/**
 * The rows where all conditions hold, when each sets bounds to the numbers of one column. A formula with a bound of
 * its own in each row, such as SUMIF(A$2:A$9999,">"&A2,B$2:B$9999), tests the same cells again and again.
 */
const rowsWithinBounds = (
  args: Arguments,
  conditions: readonly Condition[],
  height: number,
): Uint32Array | undefined => {
  // A condition without bounds, or without a column of numbers in memory, drops out of this list,
  // and the shorter length then sends the caller to the slower way.
  const columns = conditions.flatMap(({ range, bounds }) => {
    const numbers = bounds && args.context.memory.rowsOf(range)?.numbersIn(range)
    return numbers ? { numbers, ...bounds } : []
  })
  if (columns.length < conditions.length) return undefined
  // One array serves all conditions. The first writes the rows it accepts, and each later one
  // keeps some of them in place; count never passes at, so no row is overwritten before it is
  // read. For B1:B6 with >=20 and then <40, it holds rows 1, 2, 3 and then 1, 2, counted from 0.
  const rows = new Uint32Array(height)
  let count = height
  for (const [place, { numbers, least, most }] of columns.entries()) {
    const tested = count
    count = 0
    for (let at = 0; at < tested; at++) {
      const row = place === 0 ? at : (rows[at] ?? 0)
      // NaN fails both comparisons, so a row without a number is never kept.
      const number = numbers[row] ?? Number.NaN
      if (number >= least && number <= most) rows[count++] = row
    }
  }
  return rows.subarray(0, count)
}

/** Visits in reading order the places of the top left `height` by `width` cells where all conditions hold. */
const eachMatch = (
  args: Arguments,
  conditions: readonly Condition[],
  { height, width }: { height: number; width: number },
  visit: (row: number, col: number) => void,
): void => {
  const test = (row: number, col: number) => {
    // A key only names candidates, so every condition is tested, including the one that supplied
    // them.
    for (const { range, matches } of conditions) if (!matches(range.at(row, col))) return
    visit(row, col)
  }
  // The shortest list of candidates leaves the fewest cells to test. A condition without a key or
  // an index simply offers none.
  const [fewest] = conditions
    .flatMap(({ range, key }) => {
      const positions = args.context.memory.rowsOf(range)?.candidatesIn(range, key)
      return positions ? { positions, columns: range.width } : []
    })
    .sort((a, b) => a.positions.length - b.positions.length)
  if (!fewest) {
    for (let row = 0; row < height; row++) for (let col = 0; col < width; col++) test(row, col)
    return
  }
  for (const position of fewest.positions) {
    // Positions count through the range row by row: in a range 3 columns wide, position 7 is row
    // 2, column 1, both from 0.
    const row = Math.floor(position / fewest.columns)
    const col = position % fewest.columns
    // The index covers the condition's whole range, which can reach beyond the box that the caller
    // asked for.
    if (row < height && col < width) test(row, col)
  }
}

/** `values` keeps its own size, whatever the size of the first argument. */
const totalsWhere = (args: Arguments, conditions: readonly Condition[], values: RangeValue): Totals => {
  const totals = new Totals()
  const shape = args.range(0)
  // Beyond its stored cells, values has nothing to add, so matches there need no visit.
  const box = {
    height: Math.min(shape.height, values.storedHeight),
    width: Math.min(shape.width, values.storedWidth),
  }
  const rows = rowsWithinBounds(args, conditions, box.height)
  const numbers = rows && args.context.memory.rowsOf(values)?.numbersIn(values)
  if (rows && numbers) {
    for (const row of rows) {
      const number = numbers[row] ?? Number.NaN
      // NaN marks a row whose condition holds but which has no number to add; added in, it would
      // spoil the whole sum.
      if (!Number.isNaN(number)) totals.addNumber(number)
    }
    return totals
  }
  eachMatch(args, conditions, box, (row, col) => {
    const number = numericValueOf(values.at(row, col))
    if (number !== undefined) totals.addNumber(number)
  })
  return totals
}

/**
 * Without a third argument the tested range is also the one added up: SUMIF(B1:B6,">=20") is 20 +
 * 30 + 40 = 90.
 */
const totalsIf = (args: Arguments): Totals =>
  totalsWhere(args, [conditionAt(args, 0)], args.range(args.count === 3 ? 2 : 0))

/** A rank, such as COUNTIF(B$2:B$9999, ">"&B2), asks the same range for another bound in every row. */
const countWithinBounds = (
  args: Arguments,
  { range, bounds, side, matches }: Condition,
): number | undefined => {
  const known = bounds || side ? args.context.memory.rowsOf(range) : undefined
  if (bounds) {
    const { least, most } = bounds
    const sorted = known?.sortedNumbersIn(range)
    // Two binary searches replace a pass over the range. Of 0, 10, 20, 30, 40 with the bound >=20,
    // five are at most infinity and two are below 20, which leaves 3.
    if (sorted)
      return countWhile(sorted, (number) => number <= most) - countWhile(sorted, (number) => number < least)
    return known
      ?.numbersIn(range)
      ?.reduce((count, number) => (number >= least && number <= most ? count + 1 : count), 0)
  }
  const texts = known?.sortedTextsIn(range)
  if (!texts) return undefined
  // The matches stand together at one end of the sorted texts. For ">f" over East, North, NORTH,
  // south, the one text that fails comes first, and 4 - 1 gives 3.
  return side === 'first'
    ? countWhile(texts, matches)
    : texts.length - countWhile(texts, (text) => !matches(text))
}

const countIfs = remembered((args) => {
  const conditions = conditionsFrom(args, 0)
  const [first, second] = conditions
  const rank = first && !second ? countWithinBounds(args, first) : undefined
  // A count of 0 is a complete answer, so only undefined leads on to the other ways.
  if (rank !== undefined) return numberScalar(rank)

  // The largest stored extent is needed here, unlike for sums: where one range has run out of
  // cells, another may still hold some that decide a match.
  const box = {
    height: conditions.reduce((most, { range }) => Math.max(most, range.storedHeight), 0),
    width: conditions.reduce((most, { range }) => Math.max(most, range.storedWidth), 0),
  }
  const rows = rowsWithinBounds(args, conditions, box.height)
  if (rows) return numberScalar(rows.length)

  const areBlanksCounted = conditions.every(({ matches }) => matches(EMPTY))
  // Outside the box every range is blank, so those cells all match or all fail together. With
  // "<>north" over 2 ** 34 cells and a box of 6 by 4, 2 ** 34 - 24 are counted at once and the
  // visits add 22.
  let count = areBlanksCounted ? args.range(0).size - box.height * box.width : 0
  eachMatch(args, conditions, box, () => count++)
  return numberScalar(count)
})

const sumIf = remembered((args) => numberScalar(totalsIf(args).sum))

const sumIfs = remembered((args) =>
  numberScalar(totalsWhere(args, conditionsFrom(args, 1), args.range(0)).sum),
)

const averageIf = remembered((args) => {
  const { sum, numbers } = totalsIf(args)
  return numbers === 0
    ? makeError('#DIV/0!', 'AVERAGEIF matched 0 numeric cells')
    : numberScalar(sum / numbers)
})

/**
 * The number given to inPairs agrees with where conditionsFrom starts: 1 for SUMIFS, whose first
 * argument is the range to add up, and 0 for COUNTIFS.
 */
export const CONDITIONAL_FUNCTIONS = {
  SUMIF: taking(between(2, 3), sumIf),
  SUMIFS: taking(inPairs(1, 'sum_range and criteria_range/criteria pairs'), sumIfs),
  COUNTIF: taking(exactly(2), countIfs),
  COUNTIFS: taking(inPairs(0, 'criteria_range/criteria pairs'), countIfs),
  AVERAGEIF: taking(between(2, 3), averageIf),
} satisfies Record<string, FormulaFunction>
