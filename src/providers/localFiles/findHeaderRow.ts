/** How many rows to look at for the header. */
export const HEADER_SAMPLE = 100

const YEAR_RE = /^(?:19|20)\d\d$/
const VALUE_RE = /^(?:[-+]?\p{Sc}? ?\d[\d.,]* ?[\p{Sc}%]?|\d{1,4}([-/.])\d{1,2}\1\d{1,4}\b.*|true|false)$/iu

const isFilled = (cell: string): boolean => cell.trim() !== ''

/** A value may stand below a heading, and is no heading itself. A year can be both. */
const isValue = (cell: string): boolean => VALUE_RE.test(cell.trim()) && !YEAR_RE.test(cell.trim())

/** Some column holds only values below its heading. */
const headsValues = (header: string[], below: string[][]): boolean =>
  header.some((heading, place) => {
    const cells = below.map((row) => row[place] ?? '').filter(isFilled)
    return isFilled(heading) && cells.length > 0 && cells.every(isValue)
  })

/**
 * The place of the row that names the columns. This is the first row, or the one below a title and remarks,
 * which fill no more than half of the table's width. If in doubt, a short first row is the header.
 */
export const findHeaderRow = (rows: string[][]): number => {
  const counts = rows.map((row) => row.filter(isFilled).length)
  const half = Math.max(...counts) / 2
  const place = counts.findIndex((count) => count > half)
  const header = rows[place]
  if (!header || place === 0 || header.some(isValue)) return 0
  const below = rows.slice(place + 1)
  const wide = below.filter((row) => row.findLastIndex(isFilled) >= half)
  if (wide.length <= below.length / 2) return 0
  const isNarrowAbove = counts.slice(0, place).every((count) => count < half)
  return isNarrowAbove || headsValues(header, below) ? place : 0
}

/** The lines above a table, as texts for messages. */
export const describeRows = (rows: string[][]): string[] =>
  rows.map((row) => row.filter(isFilled).join(' ')).filter(isFilled)
