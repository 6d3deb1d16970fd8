/** How many rows to look at for the headings. */
export const HEADER_SAMPLE = 100

const isFilled = (cell: string): boolean => cell.trim() !== ''

/** "12.5", "(3,20 €)", "07:00" */
const NUMBER_RE = /^[^\p{L}]*\d[^\p{L}]*$/u
const DAY_RE = /^\d{1,4}([./-]) ?\d\d?\1 ?\d{1,4}\b/
/** May stand above numbers. */
const PERIOD_RE = /^(?:(?:19|20)\d\d(?:[-/.]?[01]\d)?|[01]?\d[-/.](?:19|20)\d\d)$/

const DAY = '0-0-0'
const NUMBER = '0'

/** Values of one kind differ in their digits at most: "Lot 7" and "Lot 12". */
const kindOf = (cell: string): string => {
  const text = cell.trim()
  if (DAY_RE.test(text)) return DAY
  return NUMBER_RE.test(text) ? NUMBER : text.replace(/\d+/g, '0')
}

/** "1, 2, 3", as no row of data is likely to go on. */
const isSeries = (row: string[] = []): boolean => {
  const numbers = row.filter((cell) => kindOf(cell) === NUMBER).map(Number)
  const [first = 0, second = 0] = numbers
  const step = second - first
  return numbers.length > 2 && step > 0 && numbers.every((number, place) => number === first + place * step)
}

/** Positive for headings, which are of another kind than what stands below them; negative for one more row of data. */
const weighHeadings = (row: string[], below: string[][]): number => {
  const others = below.filter((other) => other.join('\0') !== row.join('\0'))
  const isNumbered = isSeries(row) && !isSeries(others[0])
  const weights = row.map((cell, place): number => {
    const kind = kindOf(cell)
    const kinds = others
      .map((other) => other[place] ?? '')
      .filter((other) => /[\p{L}\d]/u.test(other))
      .map(kindOf)
    if (!/[\p{L}\d]/u.test(cell) || kinds.length === 0) return 0
    if (kind === NUMBER && (isNumbered || PERIOD_RE.test(cell.trim()))) return isNumbered ? 1 : 0
    if (kinds.includes(kind)) return -1
    const values = kinds.filter((other) => other === DAY || other === NUMBER)
    return values.length > kinds.length * 0.8 ? 1 : 0
  })
  return weights.reduce((sum, weight) => sum + weight, 0)
}

/**
 * The place of the row that names the columns, or -1 if the first row is one of data already. Above the headings may
 * stand a title and remarks, which are shorter.
 */
export const findHeaderRow = (rows: string[][]): number => {
  const counts = rows.map((row) => row.filter(isFilled).length)
  let place = 0
  let widest = counts[0] ?? 0
  for (const [next, row] of rows.entries()) {
    const count = counts[next] ?? 0
    if (count <= widest) continue
    const below = rows.slice(next + 1)
    const weight = weighHeadings(row, below)
    // A single text above a table of three columns is a title.
    const isBelowTitle =
      widest === 1 &&
      count > 2 &&
      below.filter(({ length }) => length === row.length).length > below.length / 2
    if (weight > 0 || (weight === 0 && isBelowTitle)) place = next
    widest = count
  }
  const [first = []] = rows
  return place === 0 && weighHeadings(first, rows.slice(1)) < 0 ? -1 : place
}

/** The lines above a table, as texts for messages. */
export const describeRows = (rows: string[][]): string[] =>
  rows.map((row) => row.filter(isFilled).join(' ')).filter(isFilled)
