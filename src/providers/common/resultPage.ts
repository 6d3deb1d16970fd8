import type { RowValues } from '@/shared/data/cellValue'
import { disambiguateColumnNames } from '@/shared/data/disambiguateColumnNames'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { writeInPieces } from '@/shared/writtenJson'
import { createRowReader } from './cellValues'

const DEFAULT_PAGE_SIZE = 500

type PageOptions = Pick<ReadRequest, 'maxRows' | 'page' | 'pageSize' | 'expectedRows'>

/** The first row of the page, and the first one after it. */
const findPageRange = ({ maxRows, page = 1, pageSize = maxRows ?? DEFAULT_PAGE_SIZE }: PageOptions) => {
  if (pageSize === 0) return { start: 0, end: Number.POSITIVE_INFINITY }
  const start = (Math.max(page, 1) - 1) * pageSize
  return { start, end: start + pageSize }
}

/** How long to count the rows beyond the page: a table may have more of them than anyone can wait for. */
export const COUNTING_MS = 3000

/** The longest text that the program can send to its window. */
const LONGEST_TEXT = 2 ** 29

const NUMBER_LENGTH = 8

/** After so many rows, they tell how long the others will be. */
const TELLING_ROWS = 10_000

/** The first texts may be the long ones. None tells more of the others than that they have this length. */
const TELLING_TEXT = 20

const TOO_LONG = 'The result is too large to show. Ask for fewer rows.'

/** The column names stand in every row. */
const measureFrame = (names: readonly string[]): number => JSON.stringify(names).length

/** Refuses rows that nobody need read first: what stands in each of them for certain is too long already. */
export const refuseTooMany = (
  rowCount: number,
  columns: readonly { name: string; dataType: string }[],
): void => {
  const numbers = columns.filter(({ dataType }) => isNumericSqlType(dataType))
  const rowLength = measureFrame(columns.map(({ name }) => name)) + numbers.length * NUMBER_LENGTH
  if (rowCount * rowLength > LONGEST_TEXT) throw new Error(TOO_LONG)
}

/** One page of a result whose rows come one by one: all of them may not fit into memory. */
export class ResultPage {
  private readonly columns: ResultColumn[]
  private readonly readRow: (values: readonly unknown[]) => RowValues
  private readonly start: number
  private readonly end: number
  private readonly expectedRows: number
  private rows: RowValues[] = []
  private rowCount = 0
  private total = 0
  /** About as long as the page will be as text. */
  private textLength = 0
  private tellingLength = 0
  private expectedLength = 0
  private readonly frameLength: number
  private countingEnd?: number
  private isUncounted = false

  /** Columns without a name of their own get one. */
  constructor(columns: readonly ResultColumn[], options: PageOptions) {
    const names = disambiguateColumnNames(columns.map(({ name }) => name))
    this.columns = columns.map((column, index) => ({ ...column, name: names[index] ?? column.name }))
    this.readRow = createRowReader(names)
    this.frameLength = measureFrame(names)
    const { start, end } = findPageRange(options)
    this.start = start
    this.end = end
    this.expectedRows = Math.min(options.expectedRows ?? 0, end - start)
  }

  /** `readValues` is called for the rows of the page only. */
  add(readValues: () => readonly unknown[]): void {
    const index = this.total
    this.total += 1
    if (index < this.start || index >= this.end || this.isTooLong) return
    const values = readValues()
    this.rows.push(this.readRow(values))
    this.rowCount += 1
    this.textLength += this.frameLength
    this.tellingLength += this.frameLength
    for (const value of values) {
      const length = typeof value === 'string' ? value.length : NUMBER_LENGTH
      this.textLength += length
      this.tellingLength += Math.min(length, TELLING_TEXT)
    }
    if (this.rowCount === TELLING_ROWS)
      this.expectedLength = (this.tellingLength / TELLING_ROWS) * this.expectedRows
    if (this.isTooLong) this.rows = []
  }

  /** Further rows are only counted. */
  get isCut(): boolean {
    return this.total > this.end
  }

  get isTooLong(): boolean {
    return Math.max(this.textLength, this.expectedLength) > LONGEST_TEXT
  }

  /** Asked at every row: may the rest stay unread? The page is complete, and counting takes too long. */
  get isEnough(): boolean {
    if (this.isTooLong) return true
    if (!this.isCut) return false
    const now = performance.now()
    this.countingEnd ??= now + COUNTING_MS
    this.isUncounted = now > this.countingEnd
    return this.isUncounted
  }

  /** Returns the rows collected since the last call, for callers that send or write them bit by bit. */
  takeRows(): RowValues[] {
    const { rows } = this
    this.rows = []
    return rows
  }

  /** Throws when the page would be too large to show. */
  finish(): ResultSet {
    if (this.isTooLong) throw new Error(TOO_LONG)
    return {
      columns: this.columns,
      rows: writeInPieces(this.rows),
      rowCount: this.rowCount,
      totalRowCountEstimate: this.isUncounted ? undefined : this.total,
      truncated: this.isCut,
    }
  }

  /** For rows that were not read to their end. */
  finishUncounted(): ResultSet {
    return { ...this.finish(), totalRowCountEstimate: undefined }
  }
}
