import { createReadStream, createWriteStream } from 'node:fs'
import { pipeline } from 'node:stream/promises'
import { type CsvDialect, type CsvRecord, createCsvParser } from './csvRecords'
import type { CsvLayout } from './findLayout'

/** How the copy is written. */
export const EVEN_DIALECT: CsvDialect = { delimiter: ',', quote: '"', escape: '"' }

/** The most columns that a spreadsheet may have. A file with more of them is no table. */
const MOST_COLUMNS = 16_384

/** For a column without a heading. */
export const nameColumn = (_field: unknown, place: number): string => `Column_${place + 1}`

/** Returns the width of the widest record. Values beyond `width` are not written. */
const writeCopy = async (
  path: string,
  { dialect, width, headerRow, names }: CsvLayout,
  copyPath: string,
): Promise<number> => {
  const parse = createCsvParser(dialect)
  let widest = width
  /** Of the last record that isn't blank. */
  let place = -1

  const writeLine = (fields: string[]): string => {
    const texts = Array.from({ length: width }, (_, at) => fields[at] ?? '')
    return `${texts.map((text) => `"${text.replaceAll('"', '""')}"`).join(',')}\n`
  }

  const writeRecord = ({ fields }: CsvRecord): string => {
    // In a table of one column, a blank line is an empty value.
    if (fields.length === 0 && (width > 1 || place < Math.max(headerRow, 0))) return ''
    place += 1
    if (place <= headerRow) return ''
    widest = Math.max(widest, fields.findLastIndex((field) => field !== '') + 1)
    return writeLine(fields)
  }

  const rewrite = async function* (parts: AsyncIterable<Buffer>) {
    yield writeLine([...names, ...Array.from({ length: width }, nameColumn).slice(names.length)])
    const decoder = new TextDecoder()
    for await (const part of parts)
      yield Array.from(parse(decoder.decode(part, { stream: true })), writeRecord).join('')
    yield Array.from(parse(), writeRecord).join('')
  }
  await pipeline(createReadStream(path), rewrite, createWriteStream(copyPath, { mode: 0o600 }))
  return widest
}

/**
 * Writes a copy that the engine reads correctly: it begins with the header, and all lines have the same line
 * end and the same width. Short lines are filled up, and values beyond the header get columns of their own.
 */
export const evenOut = async (path: string, layout: CsvLayout, copyPath: string): Promise<void> => {
  const widest = await writeCopy(path, layout, copyPath)
  if (widest > MOST_COLUMNS)
    throw new Error(`A line of the file holds ${widest} values, more than a table can.`)
  if (widest > layout.width) await writeCopy(path, { ...layout, width: widest }, copyPath)
}
