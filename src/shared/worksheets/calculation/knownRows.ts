import { type CellScalar, numericValueOf } from '@/shared/worksheets/cellScalar'
import { countWhile } from './countWhile'
import { compareInDictionary, type IndexKey, indexKeysOf } from './criteria'
import type { RangeValue } from './rangeValue'

type TextScalar = CellScalar & { kind: 'string' }

/** The sorted cells of the range that was searched last. */
interface Sorted {
  top: number
  bottom: number
  numbers?: Float64Array
  texts?: readonly TextScalar[]
}

/**
 * Adjoining rows of the same columns that formulas have read, with all their own formulas done. Ranges that
 * move or grow with their formula share these rows, so that not every range needs a list of its own.
 */
export class KnownRows {
  private readonly top: number
  /** Exclusive, like the two ends below. */
  private bottom: number
  private numbers = new Float64Array(0)
  private numbersEnd: number
  private sorted: Sorted = { top: -1, bottom: -1 }
  private readonly index = new Map<IndexKey, number[]>()
  private indexEnd: number
  private isSearched = false

  constructor({ top, bottom }: RangeValue) {
    this.top = top
    this.bottom = bottom
    this.numbersEnd = top
    this.indexEnd = top
  }

  /** Whether the range begins in these rows or right below them; then its rows are known too. */
  takesIn({ top, bottom }: RangeValue): boolean {
    if (top < this.top || top > this.bottom) return false
    this.bottom = Math.max(this.bottom, bottom)
    return true
  }

  /** Numbers and dates by row, NaN for other cells. Only of a single column: conditions mostly test one. */
  numbersIn(range: RangeValue): Float64Array | undefined {
    const { top, bottom, width } = range
    if (width > 1) return undefined
    if (bottom - this.top > this.numbers.length) {
      const longer = new Float64Array(2 * (bottom - this.top))
      longer.set(this.numbers)
      this.numbers = longer
    }
    if (bottom > this.numbersEnd) {
      const first = this.numbersEnd - this.top
      range.between(this.numbersEnd, bottom).forEach((cell, position) => {
        this.numbers[first + position] = numericValueOf(cell) ?? Number.NaN
      })
      this.numbersEnd = bottom
    }
    return this.numbers.subarray(top - this.top, bottom - this.top)
  }

  /** Rising, without NaN. Nothing on the first call, or a moving range would be sorted anew in every row. */
  sortedNumbersIn(range: RangeValue): Float64Array | undefined {
    if (this.isSoughtAgain(range))
      this.sorted.numbers ??= this.numbersIn(range)
        ?.filter((number) => !Number.isNaN(number))
        .sort()
    return this.sorted.numbers
  }

  /** In dictionary order; also nothing the first time. */
  sortedTextsIn(range: RangeValue): readonly TextScalar[] | undefined {
    if (!this.isSoughtAgain(range)) return undefined
    if (!this.sorted.texts) {
      const texts: TextScalar[] = []
      range.forEach((cell) => {
        if (cell.kind === 'string') texts.push(cell)
      })
      this.sorted.texts = texts.sort((a, b) => compareInDictionary(a.value, b.value))
    }
    return this.sorted.texts
  }

  private isSoughtAgain({ top, bottom }: RangeValue): boolean {
    const isAgain = this.sorted.top === top && this.sorted.bottom === bottom
    if (!isAgain) this.sorted = { top, bottom }
    return isAgain
  }

  /**
   * The positions in the range, rising, of the cells that may have this key. Nothing the first time: an index pays
   * only from the second search on.
   */
  candidatesIn(range: RangeValue, key: IndexKey | undefined): readonly number[] | undefined {
    if (key === undefined) return undefined
    const isFirst = !this.isSearched
    this.isSearched = true
    if (isFirst) return undefined
    const { top, bottom, width } = range
    if (bottom > this.indexEnd) {
      const first = (this.indexEnd - this.top) * width
      range.between(this.indexEnd, bottom).forEach((cell, position) => {
        for (const cellKey of indexKeysOf(cell)) {
          const positions = this.index.get(cellKey)
          if (positions) positions.push(first + position)
          else this.index.set(cellKey, [first + position])
        }
      })
      this.indexEnd = bottom
    }
    const positions = this.index.get(key) ?? []
    const [start, end] = [(top - this.top) * width, (bottom - this.top) * width]
    const [from, to] = [start, end].map((limit) => countWhile(positions, (position) => position < limit))
    const inside = to === positions.length && from === 0 ? positions : positions.slice(from, to)
    return start === 0 ? inside : inside.map((position) => position - start)
  }
}
