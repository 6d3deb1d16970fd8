import { createReadStream, createWriteStream } from 'node:fs'
import { pipeline } from 'node:stream/promises'
import { type CsvDialect, type CsvRecord, createCsvParser } from './csvRecords'
import type { CsvLayout } from './findLayout'

/** How the copy is written. */
export const EVEN_DIALECT: CsvDialect = { delimiter: ',', quote: '"', escape: '"' }

/** The most columns that a spreadsheet may have. A file with more of them is no table. */
const MOST_COLUMNS = 16_384

const writeLine = (fields: string[], width: number): string => {
  const quote = (field = '') => `"${field.replaceAll('"', '""')}"`
  return `${Array.from({ length: width }, (_, place) => quote(fields[place])).join(',')}\n`
}

/** Returns the width of the widest record. Values beyond `width` are not written. */
const writeCopy = async (
  path: string,
  { dialect, headerRow }: CsvLayout,
  width: number,
  copyPath: string,
): Promise<number> => {
  const parse = createCsvParser(dialect)
  let widest = width
  let recordsAbove = headerRow + 1

  const writeRecord = ({ fields }: CsvRecord): string => {
    // In a table of one column, a blank line is an empty value.
    if (fields.length === 0 && (recordsAbove > 0 || width > 1)) return ''
    if (recordsAbove > 0) {
      recordsAbove -= 1
      return ''
    }
    widest = Math.max(widest, fields.findLastIndex((field) => field !== '') + 1)
    return writeLine(fields, width)
  }

  const rewrite = async function* (parts: AsyncIterable<Buffer>) {
    const decoder = new TextDecoder()
    // By a first line without line breaks in its values, the engine knows how all lines end.
    yield writeLine(['header'], width)
    for await (const part of parts)
      yield Array.from(parse(decoder.decode(part, { stream: true })), writeRecord).join('')
    yield Array.from(parse(), writeRecord).join('')
  }
  await pipeline(createReadStream(path), rewrite, createWriteStream(copyPath, { mode: 0o600 }))
  return widest
}

/**
 * Writes a copy that the engine reads correctly: below a header that names nothing, all lines have the same line end
 * and the same width, which is returned. Short lines are filled up.
 */
export const evenOut = async (path: string, layout: CsvLayout, copyPath: string): Promise<number> => {
  const width = layout.headings.length
  const widest = await writeCopy(path, layout, width, copyPath)
  if (widest > MOST_COLUMNS)
    throw new Error(`A line of the file holds ${widest} values, more than a table can.`)
  if (widest > width) await writeCopy(path, layout, widest, copyPath)
  return widest
}
