import type { CellScalar, ErrorScalar } from '@/shared/worksheets/cellScalar'
import { addNumbers, compareScalars, isOrdered } from './coercion'
import { KnownRows } from './knownRows'
import type { RangeValue } from './rangeValue'

/** What SUM, AVERAGE, MIN, MAX and the counts need to know of their values. */
export class Totals {
  sum = 0
  min = Infinity
  max = -Infinity
  numbers = 0
  private days = 0
  nonBlanks = 0
  firstError: ErrorScalar | undefined

  get areDays(): boolean {
    return this.days > 0 && this.days === this.numbers
  }

  addNumber(value: number, isDay = false): void {
    this.sum = addNumbers(this.sum, value)
    this.numbers++
    if (isDay) this.days++
    if (value < this.min) this.min = value
    if (value > this.max) this.max = value
  }

  addRange(range: RangeValue, fromRow = 0): this {
    range.forEach((cell) => {
      if (cell.kind !== 'empty') this.nonBlanks++
      if (cell.kind === 'number') this.addNumber(cell.value)
      else if (cell.kind === 'date') this.addNumber(cell.serial, true)
      else if (cell.kind === 'error') this.firstError ??= cell
    }, fromRow)
    return this
  }

  copy(): Totals {
    return Object.assign(new Totals(), this)
  }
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
  private readonly rows = new Map<string, KnownRows[]>()
  private readonly peaks = new Map<string, Peak[] | undefined>()
  private readonly results = new Map<string, CellScalar>()

  /** Continues the totals of a shorter range with the same start, which adds in the same order. */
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

  /** Nothing for a range so small that reading it is faster. */
  rowsOf(range: RangeValue): KnownRows | undefined {
    if (range.storedSize < WORTH_REMEMBERING) return undefined
    const known = this.rows.get(range.columns) ?? []
    const found = known.find((rows) => rows.takesIn(range)) ?? new KnownRows(range)
    if (!known.includes(found)) this.rows.set(range.columns, [...known.slice(-3), found])
    return found
  }

  /** Peaks always rise (1) or fall (-1), so a binary search finds where the cells first pass a value. */
  peaksOf(range: RangeValue, direction: number): readonly Peak[] | undefined {
    if (range.storedSize < WORTH_REMEMBERING) return undefined
    if (this.peaks.size > MOST_PEAK_LISTS) this.peaks.clear()
    const name = `${range.origin}x${range.storedHeight}:${direction}`
    // For a single request the list isn't worth the time.
    const peaks = this.peaks.has(name) ? (this.peaks.get(name) ?? listPeaks(range, direction)) : undefined
    this.peaks.set(name, peaks)
    return peaks
  }

  resultOf(call: string, compute: () => CellScalar): CellScalar {
    const result = this.results.get(call) ?? compute()
    this.results.set(call, result)
    return result
  }
}
