import { findHeadings, HEADER_SAMPLE, type Headings } from '@/providers/localFiles/findHeadings'
import { type CsvDialect, type CsvRecord, createCsvParser, OpenQuoteError } from './csvRecords'

/** Of two that explain the file equally well the first one holds: the comma is more likely part of the values. */
const DELIMITERS = ['\t', ';', '|', ',']

const USUAL_QUOTING = { quote: '"', escape: '"' }
const BACKSLASHES = { quote: '"', escape: '\\' }
const APOSTROPHES = { quote: "'", escape: "'" }

/** A delimiter that no text contains. */
const ONE_COLUMN: CsvDialect = { delimiter: '\x1f', ...USUAL_QUOTING }

const SAMPLE_RECORDS = 1000

/** How a file is written, and where its table begins. */
export interface CsvLayout extends Headings {
  dialect: CsvDialect
  /** How many fields the first line of the table has. */
  width: number
}

interface Reading extends CsvLayout {
  count: number
  /** The share of records that stand above the table, aren't like its first line or have a quote out of place. */
  faults: number
  /** Most records have three fields or more, which aren't the parts of a sentence. */
  isTable: boolean
}

const tryDialect = (sample: string, dialect: CsvDialect): Reading => {
  const records: CsvRecord[] = []
  let brokenOff = 0
  try {
    for (const record of createCsvParser(dialect)(`${sample}\n\n`)) {
      if (record.fields.length > 0) records.push(record)
      if (records.length === SAMPLE_RECORDS) break
    }
  } catch (error) {
    if (!(error instanceof OpenQuoteError)) throw error
    brokenOff = 1
  }
  const lines = records.map(({ fields }) => fields)
  const headings = findHeadings(lines.slice(0, HEADER_SAMPLE))
  const firstRow = Math.max(headings.headerRow, 0)
  const width = lines[firstRow]?.length ?? 0
  const odd = records.filter(
    ({ fields, hasStrayQuote }, place) => place < firstRow || hasStrayQuote || fields.length !== width,
  )
  const tableRows = lines.filter(
    (fields) => fields.length > 2 && !fields.slice(1).every((field) => field.startsWith(' ')),
  )
  return {
    ...headings,
    dialect,
    count: records.length,
    width,
    faults: (odd.length + brokenOff) / (records.length + 1),
    isTable: tableRows.length > records.length / 2,
  }
}

/** Apostrophes are quotes only if the header has them too, or if all lines need them. */
const tryDelimiter = (sample: string, delimiter: string): Reading => {
  const read = (quoting: typeof USUAL_QUOTING) => tryDialect(sample, { delimiter, ...quoting })
  const usual = read(USUAL_QUOTING)
  const isHeaderInApostrophes = /^'[^'\r\n]*'[\t;|,]/.test(sample)
  if (usual.faults === 0 && !isHeaderInApostrophes) return usual
  const escaped = sample.includes('\\"') ? read(BACKSLASHES) : usual
  if (escaped.faults < usual.faults) return escaped
  if (!sample.includes("'")) return usual
  const inApostrophes = read(APOSTROPHES)
  return inApostrophes.faults === 0 && inApostrophes.count === usual.count ? inApostrophes : usual
}

/** The sample is the beginning of the file. */
export const findLayout = (sample: string): CsvLayout => {
  const readings = DELIMITERS.map((delimiter) => tryDelimiter(sample, delimiter))
  const [best] = readings.filter(({ width }) => width > 1).toSorted((a, b) => a.faults - b.faults)
  // The header of a table may be too short to have a delimiter.
  return best ?? readings.find(({ isTable }) => isTable) ?? tryDialect(sample, ONE_COLUMN)
}
