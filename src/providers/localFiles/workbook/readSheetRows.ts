import { toDayText } from '@/shared/data/dateText'
import type { DateStyle } from './dateStyles'
import { createTextReader, decodeEscapes } from './sharedStrings'
import { createXmlScanner, readAttribute } from './xmlScanner'
import type { ZipArchive } from './zipArchive'

/** A date is a day or a moment in UTC. An error such as #DIV/0! is a value of its own: it can stand in a header. */
export type SheetValue = null | number | string | boolean | { date: string } | { error: string }

export interface CellContext {
  sharedStrings: readonly string[]
  dateStyles: readonly (DateStyle | undefined)[]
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

/** "08:30:00", "28:48:00" for more than a day, and "-01:30:00". */
const writeClock = (ms: number): string => {
  const length = Math.abs(ms)
  const hours = String(Math.floor(length / 3_600_000)).padStart(2, '0')
  return (ms < 0 ? '-' : '') + hours + new Date(length).toISOString().slice(13, -1).replace('.000', '')
}

const readDays = (days: number, style: DateStyle, startsIn1904: boolean): SheetValue => {
  const ms = Math.round(days * MS_PER_DAY)
  if (style === 'duration') return writeClock(ms)
  // An end after midnight counts a day or two, which no one means as days of 1900.
  if (style === 'time' && days < DAYS_OF_1900) return writeClock(ms % MS_PER_DAY)
  return readSerial(days, startsIn1904)
}

const readValue = (
  type: string | undefined,
  text: string,
  style: number,
  { sharedStrings, dateStyles, startsIn1904 }: CellContext,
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
      const dateStyle = dateStyles[style]
      return dateStyle && Math.abs(number) < END_OF_DAYS
        ? (readDays(number, dateStyle, startsIn1904) ?? number)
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

/** Hands over each row that the sheet holds; columns without a value are left out. */
export const readSheetRows = async (
  archive: ZipArchive,
  path: string,
  context: CellContext,
  onRow: (values: SheetValue[]) => void,
): Promise<void> => {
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
        values = []
        column = -1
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
      } else if (name === 'row') onRow(values)
      else if (type === 'inlineStr') inlineText.close(name)
    },
  })
  await archive.readText(path, scan)
}
