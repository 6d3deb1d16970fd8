import { type CellScalar, type ErrorScalar, numericValueOf } from '@/shared/worksheets/cellScalar'
import { compareScalars, isOrdered } from './coercion'
import { type IndexKey, indexKeysOf } from './criteria'
import type { RangeValue } from './rangeValue'

/** What SUM, AVERAGE, MIN, MAX and the counts need to know of their values. */
export class Totals {
  sum = 0
  min = Infinity
  max = -Infinity
  numbers = 0
  nonBlanks = 0
  firstError: ErrorScalar | undefined

  addNumber(value: number): void {
    this.sum += value
    this.numbers++
    if (value < this.min) this.min = value
    if (value > this.max) this.max = value
  }

  addRange(range: RangeValue, fromRow = 0): this {
    range.forEach((cell) => {
      if (cell.kind !== 'empty') this.nonBlanks++
      if (cell.kind === 'number') this.addNumber(cell.value)
      else if (cell.kind === 'date') this.addNumber(cell.serial)
      else if (cell.kind === 'error') this.firstError ??= cell
    }, fromRow)
    return this
  }

  copy(): Totals {
    return Object.assign(new Totals(), this)
  }
}

const sortNumbers = (range: RangeValue): Float64Array => {
  const numbers: number[] = []
  range.forEach((cell) => {
    const number = numericValueOf(cell)
    if (number !== undefined) numbers.push(number)
  })
  return Float64Array.from(numbers).sort()
}

/** A cell's position, and the furthest value that the cells up to it reach. */
interface Peak {
  position: number
  peak: CellScalar
}

const listPeaks = (range: RangeValue, direction: number): Peak[] => {
  const peaks: Peak[] = []
  range.forEach((cell, position) => {
    if (!isOrdered(cell)) return
    const peak = peaks.at(-1)?.peak ?? cell
    peaks.push({ position, peak: compareScalars(cell, peak) * direction > 0 ? cell : peak })
  })
  return peaks
}

/** Nothing the first time: what is asked for once is not worth making. */
const fromSecondTime = <T>(known: Map<string, T | undefined>, name: string, make: () => T): T | undefined => {
  const made = known.has(name) ? (known.get(name) ?? make()) : undefined
  known.set(name, made)
  return made
}

/** A range that moves with its formula is another one in every row: they can't all be kept. */
const MOST_PEAK_LISTS = 200

/** Smaller ranges are read faster than they are looked up. */
export const WORTH_REMEMBERING = 32

/**
 * What one recalculation has learned about its ranges, so that a formula filled down 10,000 rows does not
 * read 10,000 cells in each. It holds because a range is read only after all formulas in it are done.
 */
export class RangeMemory {
  private readonly totals = new Map<string, { height: number; totals: Totals }[]>()
  private readonly indexes = new Map<string, { height: number; positions: Map<IndexKey, number[]> }>()
  private readonly sortedNumbers = new Map<string, Float64Array | undefined>()
  private readonly peaks = new Map<string, Peak[] | undefined>()
  private readonly results = new Map<string, CellScalar>()

  /** A range goes on from a shorter one with the same start; the order of adding stays the same. */
  totalsOf(range: RangeValue): Totals {
    if (range.storedSize < WORTH_REMEMBERING) return new Totals().addRange(range)
    const { origin, storedHeight } = range
    const known = this.totals.get(origin) ?? []
    let nearest = { height: 0, totals: new Totals() }
    for (const entry of known)
      if (entry.height <= storedHeight && entry.height > nearest.height) nearest = entry
    if (nearest.height === 0) this.totals.set(origin, [...known.slice(-3), nearest])
    nearest.totals.addRange(range, nearest.height)
    nearest.height = storedHeight
    return nearest.totals.copy()
  }

  /**
   * The positions, rising, of the cells that may have this key. Nothing when the range is better read
   * through: an index pays only from the second search on.
   */
  candidatesIn(range: RangeValue, key: IndexKey | undefined): readonly number[] | undefined {
    if (key === undefined || range.storedSize < WORTH_REMEMBERING) return undefined
    const { origin, size } = range
    const index = this.indexes.get(origin)
    if (!index) {
      this.indexes.set(origin, { height: 0, positions: new Map() })
      return undefined
    }
    range.forEach((cell, position) => {
      for (const cellKey of indexKeysOf(cell)) {
        const positions = index.positions.get(cellKey)
        if (positions) positions.push(position)
        else index.positions.set(cellKey, [position])
      }
    }, index.height)
    index.height = Math.max(index.height, range.storedHeight)
    const positions = index.positions.get(key) ?? []
    return index.height > range.storedHeight ? positions.filter((position) => position < size) : positions
  }

  /** Its numbers and dates, rising. As with an index, nothing the first time. */
  sortedNumbersOf(range: RangeValue): Float64Array | undefined {
    if (range.storedSize < WORTH_REMEMBERING) return undefined
    return fromSecondTime(this.sortedNumbers, `${range.origin}x${range.storedHeight}`, () =>
      sortNumbers(range),
    )
  }

  /** They rise (1) or fall (-1) even where the cells don't, so halving finds where the cells first pass a value. */
  peaksOf(range: RangeValue, direction: number): readonly Peak[] | undefined {
    if (range.storedSize < WORTH_REMEMBERING) return undefined
    if (this.peaks.size > MOST_PEAK_LISTS) this.peaks.clear()
    const name = `${range.origin}x${range.storedHeight}:${direction}`
    return fromSecondTime(this.peaks, name, () => listPeaks(range, direction))
  }

  resultOf(call: string, compute: () => CellScalar): CellScalar {
    const result = this.results.get(call) ?? compute()
    this.results.set(call, result)
    return result
  }
}
