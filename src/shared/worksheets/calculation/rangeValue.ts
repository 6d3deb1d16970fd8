import { clamp } from '@/shared/clamp'
import type { CellRange } from '@/shared/worksheets/cellRange'
import { type CellRows, cellAt } from '@/shared/worksheets/cellRows'
import type { CellScalar } from '@/shared/worksheets/cellScalar'
import { getCellDisplayScalar } from '@/shared/worksheets/worksheetCell'

/** What a range is cut from. */
export interface RangeSource {
  /** Tells the sheets of one workbook apart; absent for a value that only poses as a range. */
  index?: number
  rows: CellRows
  /** The length of the longest row. */
  width: number
}

/**
 * A view of a rectangle of cells; places count from its top left corner. A formula may name far more than a
 * sheet stores, so functions read the stored part and account for the blank rest by arithmetic.
 */
export class RangeValue {
  readonly kind = 'range'
  readonly height: number
  readonly width: number
  /** Outside of these, every cell is blank. */
  readonly storedHeight: number
  readonly storedWidth: number
  private readonly rows: CellRows

  constructor(
    private readonly source: RangeSource,
    private readonly area: CellRange,
  ) {
    this.rows = source.rows
    this.height = area.endRow - area.startRow + 1
    this.width = area.endCol - area.startCol + 1
    this.storedHeight = clamp(this.rows.length - area.startRow, 0, this.height)
    this.storedWidth = clamp(source.width - area.startCol, 0, this.width)
  }

  static of(value: CellScalar): RangeValue {
    return new RangeValue(
      { rows: [[{ value }]], width: 1 },
      { startRow: 0, startCol: 0, endRow: 0, endCol: 0 },
    )
  }

  get size(): number {
    return this.height * this.width
  }

  get storedSize(): number {
    return this.storedHeight * this.storedWidth
  }

  /** The first of its rows on the sheet, and the one below the stored part. */
  get top(): number {
    return this.area.startRow
  }

  get bottom(): number {
    return this.top + this.storedHeight
  }

  /** A key that all ranges of the same columns share. */
  get columns(): string {
    return `${this.source.index}!${this.area.startCol}+${this.width}`
  }

  /** A key that all ranges share that differ only in their last row. */
  get origin(): string {
    return `${this.columns}/${this.top}`
  }

  get isVector(): boolean {
    return this.height === 1 || this.width === 1
  }

  get firstColumn(): RangeValue {
    return new RangeValue(this.source, { ...this.area, endCol: this.area.startCol })
  }

  /** The same columns from one row of the sheet up to another, that one not included. */
  between(top: number, bottom: number): RangeValue {
    return new RangeValue(this.source, { ...this.area, startRow: top, endRow: bottom - 1 })
  }

  hasShapeOf(other: RangeValue): boolean {
    return this.height === other.height && this.width === other.width
  }

  at(row: number, col: number): CellScalar {
    return getCellDisplayScalar(cellAt(this.rows, this.area.startRow + row, this.area.startCol + col))
  }

  /** Positions count the cells in reading order, from 0. */
  atPosition(position: number): CellScalar {
    return this.at(Math.floor(position / this.width), position % this.width)
  }

  /** Visits the stored part in reading order. */
  forEach(visit: (cell: CellScalar, position: number) => void, fromRow = 0): void {
    for (let row = fromRow; row < this.storedHeight; row++)
      for (let col = 0; col < this.storedWidth; col++) visit(this.at(row, col), row * this.width + col)
  }
}

export type EvalValue = CellScalar | RangeValue
