import { toDayText } from '@/shared/data/dateText'
import { groupBy } from '@/shared/groupBy'
import type { CellStyle } from './cellStyles'
import { createTextReader, decodeEscapes } from './sharedStrings'
import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** A date is a day or a moment in UTC. An error such as #DIV/0! is a value of its own: it can stand in a header. */
export type SheetValue = null | number | string | boolean | { date: string } | { error: string }

export interface CellContext {
  sharedStrings: readonly string[]
  cellStyles: readonly (CellStyle | undefined)[]
  startsIn1904: boolean
}

const MS_PER_DAY = 86_400_000
const DAYS_TO_1970 = 25_569
const DAYS_TO_1904 = 1462
const DAYS_OF_1900 = 366
/** The calendar of spreadsheets ends with 9999. A larger number is no date, whatever its style: 20240115, say. */
const END_OF_DAYS = 2_958_466

const HAS_DAY = /^\d{4}-\d\d-\d\d/

/** A day without a time is read as UTC anyway. */
const HAS_ZONE = /^[^T]*$|Z$|[+-]\d\d:?\d\d$/

const readDate = (date: Date): SheetValue =>
  Number.isNaN(date.getTime()) ? null : { date: toDayText(date.toISOString()) }

const readSerial = (days: number, startsIn1904: boolean): SheetValue => {
  const day = days + (startsIn1904 ? DAYS_TO_1904 : 0)
  // Spreadsheets have a 29 February 1900, which never existed: the days before it are off by one.
  const missing = day >= 1 && day < 60 ? 1 : 0
  return readDate(new Date(Math.round((day - DAYS_TO_1970 + missing) * MS_PER_DAY)))
}

/** "08:30:00" and "-01:30:00" */
const writeClock = (ms: number): string =>
  (ms < 0 ? '-' : '') + new Date(Math.abs(ms)).toISOString().slice(11, -1).replace('.000', '')

const UNIT_MS = { hours: 3_600_000, minutes: 60_000, seconds: 1000 }

const readStyled = (number: number, style: CellStyle, startsIn1904: boolean): SheetValue => {
  if (typeof style === 'number') {
    const digits = String(number).padStart(style, '0')
    return /^0\d+$/.test(digits) ? digits : number
  }
  const ms = Math.round(number * MS_PER_DAY)
  // Durations can be added up.
  if (style !== 'date' && style !== 'time') return ms / UNIT_MS[style]
  // An end after midnight counts a day or two, which no one means as days of 1900.
  if (style === 'time' && number < DAYS_OF_1900) return writeClock(ms % MS_PER_DAY)
  return readSerial(number, startsIn1904)
}

const readValue = (
  type: string | undefined,
  text: string,
  style: number,
  { sharedStrings, cellStyles, startsIn1904 }: CellContext,
): SheetValue => {
  switch (type) {
    case 's':
      return sharedStrings[Number(text)] ?? null
    case 'str':
      return decodeEscapes(text)
    case 'inlineStr':
      return text
    case 'b':
      return text.trim() === '1' || text.trim() === 'true'
    case 'e':
      return { error: text }
    case 'd':
      // A time of day or a duration has no day, and stays as it is written.
      return (HAS_DAY.test(text) && readDate(new Date(HAS_ZONE.test(text) ? text : `${text}Z`))) || text
    default: {
      const number = text.trim() ? Number(text) : Number.NaN
      if (Number.isNaN(number)) return null
      const cellStyle = cellStyles[style]
      return cellStyle && Math.abs(number) < END_OF_DAYS
        ? (readStyled(number, cellStyle, startsIn1904) ?? number)
        : number
    }
  }
}

/** Column XFD is the last one. A made-up address further on would fill the memory with empty cells. */
const MOST_COLUMNS = 16_384

/** The place of a column from 0; cells without an address follow the one before. */
const readColumnIndex = (address: string | undefined, previous: number): number => {
  if (!address) return previous + 1
  let column = 0
  for (let index = 0; address.charCodeAt(index) > 64; index += 1) {
    column = column * 26 + (address.charCodeAt(index) & 31)
  }
  if (column > MOST_COLUMNS) throw new Error(`No sheet has a cell ${address}`)
  return column - 1
}

interface SheetRow {
  /** Its number in the sheet. */
  row: number
  values: SheetValue[]
}

interface MergedCells {
  column: number
  first: number
  last: number
}

const readMerged = (range: string): MergedCells => {
  const [from = '', to = from] = range.split(':')
  const [first = 0, last = 0] = [from, to].map((address) => Number(/\d+/.exec(address)))
  return { column: readColumnIndex(from, -1), first, last }
}

/** A value in merged cells holds for all their rows. They may reach far beyond the last one, but never overlap. */
const fillMerged = (rows: readonly SheetRow[], merged: readonly MergedCells[]): void => {
  const beginning = groupBy(merged, ({ first }) => first)
  const open = new Map<number, { value: SheetValue; last: number }>()
  for (const { row, values } of rows) {
    for (const [column, { value, last }] of open) {
      if (row > last) open.delete(column)
      else values[column] = value
    }
    for (const { column, last } of beginning.get(row) ?? []) {
      const value = values[column]
      if (value !== undefined) open.set(column, { value, last })
    }
  }
}

/** Hands over each row that the sheet holds; columns without a value are left out. Merged cells are filled at the end. */
export const readSheetRows = async (
  archive: ZipArchive,
  path: string,
  context: CellContext,
  onRow: (values: SheetValue[]) => void,
): Promise<void> => {
  const rows: SheetRow[] = []
  const merged: MergedCells[] = []
  let row = 0
  let values: SheetValue[] = []
  let column = -1
  let type: string | undefined
  let style = 0
  let isValue = false
  let text = ''
  const inlineText = createTextReader((inline) => {
    text = inline
  }, 'is')

  const scan = createXmlScanner({
    open: (name, attributes) => {
      isValue = name === 'v'
      if (name === 'c') {
        column = readColumnIndex(readAttribute(attributes, 'r'), column)
        type = readAttribute(attributes, 't')
        style = Number(readAttribute(attributes, 's') ?? 0)
        text = ''
      } else if (name === 'row') {
        row = Number(readAttribute(attributes, 'r') ?? row + 1)
        values = []
        column = -1
      } else if (name === 'mergeCell') {
        merged.push(readMerged(readAttribute(attributes, 'ref') ?? ''))
      } else if (type === 'inlineStr') inlineText.open(name, attributes)
    },
    text: (part) => {
      if (isValue) text += part
      else if (type === 'inlineStr') inlineText.text(part)
    },
    close: (name) => {
      isValue = false
      if (name === 'c') {
        if (text !== '') values[column] = readValue(type, text, style, context)
        type = undefined
      } else if (name === 'row') {
        if (values.length > 0) rows.push({ row, values })
        onRow(values)
      } else if (type === 'inlineStr') inlineText.close(name)
    },
  })
  await archive.readText(path, scan)
  fillMerged(rows, merged)
}
