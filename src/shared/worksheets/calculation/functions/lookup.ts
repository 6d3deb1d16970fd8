/*
 * Finds a value in a row, column or table and returns its position or the cell that belongs to it.
 * The functions first settle the lookup value and the shape of the ranges, then choose between an
 * exact search, a search in sorted cells and a search for the nearest cell. These helpers count
 * positions from 0 and return undefined when nothing fits, which the callers turn into #N/A or a
 * fallback. Where the memory of the context holds rows or peaks for a range, they spare a scan of
 * the cells.
 */
import { compareNumbers, compareScalars, isOrdered } from '@/shared/worksheets/calculation/coercion'
import { countWhile } from '@/shared/worksheets/calculation/countWhile'
import { type Criterion, exactOrWildcardMatcher } from '@/shared/worksheets/calculation/criteria'
import type { RangeValue } from '@/shared/worksheets/calculation/rangeValue'
import {
  type CellScalar,
  EMPTY,
  makeError,
  numberScalar,
  numericValueOf,
} from '@/shared/worksheets/cellScalar'
import { type Arguments, between, type FormulaFunction, fail, taking } from './formulaFunction'

/**
 * An error as the lookup value ends the function at once, so the searches are not run with one.
 */
const lookupValueOf = (args: Arguments): CellScalar => {
  const value = args.scalar(0)
  return value.kind === 'error' ? fail(value) : value
}

const notFound = (args: Arguments): CellScalar => makeError('#N/A', `Value not found in ${args.call.name}`)

const findExact = (args: Arguments, vector: RangeValue, { matches, key }: Criterion, isBackwards = false) => {
  const isMatch = (position: number) => matches(vector.atPosition(position))
  // Candidates merely may have the key, so each one tried still has to pass isMatch. Without a key
  // or an index the scan below takes over.
  const candidates = args.context.memory.rowsOf(vector)?.candidatesIn(vector, key)
  if (candidates) return isBackwards ? candidates.findLast(isMatch) : candidates.find(isMatch)
  const stored = vector.storedSize
  // Cells past the stored ones are blank and are not visited, so one test with EMPTY stands for
  // them all.
  const matchesBlankRest = stored < vector.size && matches(EMPTY)
  // Searching from the end meets the blank rest first, and its last cell is the last of the range.
  if (isBackwards && matchesBlankRest) return vector.size - 1
  for (let step = 0; step < stored; step++) {
    const position = isBackwards ? stored - 1 - step : step
    if (isMatch(position)) return position
  }
  // Going forwards, the first blank cell of the rest lies right behind the stored ones.
  return matchesBlankRest ? stored : undefined
}

/** In cells that rise (1) or fall (-1): the last one before they pass the value. */
const findInSorted = (args: Arguments, vector: RangeValue, value: CellScalar, direction: number) => {
  // The last peak that has not passed the value gives the position. With rising peaks 10, 20 and
  // 30 and the value 25, two pass the test and peaks[1] is taken; if none does, the index is -1
  // and the result undefined.
  const peaks = args.context.memory.peaksOf(vector, direction)
  if (peaks)
    return peaks[countWhile(peaks, ({ peak }) => compareScalars(peak, value) * direction <= 0) - 1]?.position
  let found: number | undefined
  for (let position = 0; position < vector.storedSize; position++) {
    const cell = vector.atPosition(position)
    // Cells that have no place in the order are stepped over and do not end the search.
    if (!isOrdered(cell)) continue
    if (compareScalars(cell, value) * direction > 0) break
    found = position
  }
  return found
}

/** The position of the number itself, else of the nearest above (1) or below (-1) it. */
const findNearestNumber = (numbers: Float64Array, wanted: number, side: number, isBackwards: boolean) => {
  let best: number | undefined
  // Starting at infinity on the wanted side lets the first number there win. For 10, 20, 30 with
  // 25 wanted and side -1, 10 beats -Infinity, 20 beats 10, and 30 lies on the wrong side, so
  // position 1 is returned.
  let nearest = side * Infinity
  for (let step = 0; step < numbers.length; step++) {
    const position = isBackwards ? numbers.length - 1 - step : step
    const number = numbers[position] ?? Number.NaN
    if (Number.isNaN(number)) continue
    const order = compareNumbers(number, wanted)
    if (order === 0) return position
    // The strict comparison keeps the first of equal numbers in search order, which is the last in
    // the range when going backwards.
    if (order * side > 0 && (nearest - number) * side > 0) {
      best = position
      nearest = number
    }
  }
  return best
}

/** The same as for numbers, but for cells of any kind in any order. */
const findNearest = (
  args: Arguments,
  vector: RangeValue,
  value: CellScalar,
  side: number,
  isBackwards: boolean,
) => {
  const wanted = numericValueOf(value)
  const numbers = args.context.memory.rowsOf(vector)?.numbersIn(vector)
  if (wanted !== undefined && numbers) {
    const position = findNearestNumber(numbers, wanted, side, isBackwards)
    // Texts come after all numbers, so there may still be one above.
    if (position !== undefined || side < 0) return position
  }
  const stored = vector.storedSize
  let best: { position: number; cell: CellScalar } | undefined
  for (let step = 0; step < stored; step++) {
    const position = isBackwards ? stored - 1 - step : step
    const cell = vector.atPosition(position)
    if (!isOrdered(cell)) continue
    const order = compareScalars(cell, value)
    if (order === 0) return position
    // The first factor asks whether the cell lies on the wanted side, the second whether it is
    // closer than the best so far.
    if (order * side > 0 && (!best || compareScalars(cell, best.cell) * side < 0)) best = { position, cell }
  }
  return best?.position
}

const xlookup: FormulaFunction = (args) => {
  const value = lookupValueOf(args)
  const keys = args.range(1)
  const results = args.range(2)
  if (!keys.isVector || !results.isVector || keys.size !== results.size)
    return makeError('#VALUE!', 'XLOOKUP lookup_array and return_array must be 1D ranges of equal length')
  // Missing arguments are read as blanks, so the optional ones need no test of the count.
  const mode = args.whole(4)
  const isBackwards = args.whole(5) === -1
  if (mode < -1 || mode > 2) return makeError('#VALUE!', `Unsupported XLOOKUP match_mode: ${mode}`)
  // Modes 1 and -1 serve directly as the side for the nearest search; 0 and 2 search exactly, with
  // wildcards in 2 alone.
  const position =
    Math.abs(mode) === 1
      ? findNearest(args, keys, value, mode, isBackwards)
      : findExact(args, keys, exactOrWildcardMatcher(value, mode === 2), isBackwards)
  if (position !== undefined) return results.atPosition(position)
  // The fallback is evaluated here, after the search has failed, so an error in it stays unseen
  // when there is a match.
  return args.isOmitted(3) ? notFound(args) : args.scalar(3)
}

const vlookup: FormulaFunction = (args) => {
  const value = lookupValueOf(args)
  const table = args.range(1)
  const column = args.whole(2)
  if (column < 1) return makeError('#VALUE!', 'VLOOKUP col_index_num must be >= 1')
  if (column > table.width) return makeError('#REF!', 'VLOOKUP col_index_num exceeds table width')
  // Without a fourth argument the first column is taken as rising; FALSE asks for an exact match.
  const row =
    args.count === 3 || args.boolean(3)
      ? findInSorted(args, table.firstColumn, value, 1)
      : findExact(args, table.firstColumn, exactOrWildcardMatcher(value, true))
  return row === undefined ? notFound(args) : table.at(row, column - 1)
}

const index: FormulaFunction = (args) => {
  const range = args.range(0)
  const first = args.whole(1)
  // With two arguments the number counts columns if the range is a single row: 3 in a row of five
  // cells gives [1, 3]. Otherwise it counts rows of the first column.
  const [row, col] =
    args.count === 3
      ? [first, args.whole(2)]
      : range.height === 1 && range.width > 1
        ? [1, first]
        : [first, 1]
  if (row < 1 || col < 1) return makeError('#VALUE!', 'INDEX row/col must be >= 1')
  if (row > range.height || col > range.width) return makeError('#REF!', 'INDEX out of bounds')
  return range.at(row - 1, col - 1)
}

const match: FormulaFunction = (args) => {
  const value = lookupValueOf(args)
  const vector = args.range(1)
  if (!vector.isVector) return makeError('#N/A', 'MATCH lookup_array must be a single row or column')
  // Just the sign counts: 5 acts like 1 for rising cells, -2 like -1 for falling ones, and 0 asks
  // for an exact match.
  const direction = args.count === 3 ? Math.sign(args.whole(2)) : 1
  const position =
    direction === 0
      ? findExact(args, vector, exactOrWildcardMatcher(value, true))
      : findInSorted(args, vector, value, direction)
  return position === undefined ? notFound(args) : numberScalar(position + 1)
}

export const LOOKUP_FUNCTIONS = {
  XLOOKUP: taking(between(3, 6), xlookup),
  VLOOKUP: taking(between(3, 4), vlookup),
  INDEX: taking(between(2, 3), index),
  MATCH: taking(between(2, 3), match),
} satisfies Record<string, FormulaFunction>
