/** How many rows to look at for the headings. */
export const HEADER_SAMPLE = 100

/** A first line "sep=;" is meant for spreadsheets. */
const isFilled = (cell = ''): boolean => {
  const text = cell.trim()
  return text !== '' && !/^sep=.?$/i.test(text)
}

/** "12.5", "(3,20 €)", "07:00", "1.5E-3" */
const NUMBER_RE = /^[^\p{L}]*\d(?:[eE][-+]\d+)?[^\p{L}]*$/u
const DAY_RE = /^\d{1,4}([./-]) ?\d\d?\1 ?\d{1,4}\b/
const LONGEST_VALUE = 50
/** May stand above numbers. */
const PERIOD_RE = /^(?:(?:19|20)\d\d(?:[-/.]?[01]\d)?|[01]?\d[-/.](?:19|20)\d\d)$/

const DAY = '0-0-0'
const NUMBER = '0'

/** Values of one kind differ in their digits at most: "Lot 7" and "Lot 12". Nothing for "" and "-". */
const kindOf = (cell: string): string => {
  const text = cell.trim()
  if (text.length > LONGEST_VALUE) return text
  if (DAY_RE.test(text)) return DAY
  if (NUMBER_RE.test(text)) return NUMBER
  return /\p{L}/u.test(text) ? text.replace(/\d+/g, '0') : ''
}

/** "1, 2, 3" or "2023, 2024", as no row of data is likely to go on. */
const isSeries = (row: string[]): boolean => {
  const cells = row.filter((cell) => kindOf(cell) === NUMBER)
  const numbers = cells.map(Number)
  const [first = 0, second = 0] = numbers
  const step = second - first
  const fewest = cells.every((cell) => PERIOD_RE.test(cell.trim())) ? 2 : 3
  return (
    numbers.length >= fewest && step > 0 && numbers.every((number, place) => number === first + place * step)
  )
}

/** Positive for headings, which are of another kind than what stands below them; negative for one more row of data. */
const weighHeadings = (rows: string[][], kinds: string[][], at: number): number => {
  const row = rows[at] ?? []
  // Some files repeat their headings.
  const below = kinds.filter((_, other) => other > at && rows[other]?.join('\0') !== row.join('\0'))
  const next = rows.slice(at + 1)
  const isNumbered = isSeries(row) && next.filter(isSeries).length <= next.length / 2
  const size = row.filter(isFilled).length
  const weights = row.map((cell, place): number => {
    const kind = kinds[at]?.[place]
    const others = below.map((other) => other[place]).filter(Boolean)
    if (!kind || others.length === 0) return 0
    if (kind === NUMBER && isNumbered) return 1
    if (kind === NUMBER && PERIOD_RE.test(cell.trim())) return 0
    const numbers = others.filter((other) => other === DAY || other === NUMBER)
    // A box that is ticked or not repeats its heading.
    if (numbers.length === 0 && others.length < below.length && others.every((other) => other === kind))
      return 0
    // A heading may be a number above numbers, and a text of its column, but hardly a text above numbers.
    if (others.includes(kind)) return -1
    if (numbers.length > others.length * 0.8) return size
    return new Set(others).size * 2 < others.length ? 1 : 0
  })
  return weights.reduce((sum, weight) => sum + weight, 0)
}

/**
 * The place of the row that names the columns, or -1 if the first row is one of data already. Above the headings may
 * stand a title and remarks, which are shorter.
 */
const findHeaderRow = (rows: string[][]): number => {
  const kinds = rows.map((row) => row.map(kindOf))
  const counts = rows.map((row) => row.filter(isFilled).length)
  const usual = counts.toSorted((a, b) => a - b)[Math.floor(counts.length / 2)] ?? 0
  let place = 0
  let widest = 0
  let best = 0
  for (const [at, row] of rows.entries()) {
    const count = counts[at] ?? 0
    const weight = weighHeadings(rows, kinds, at)
    // A team may be called "Team": only numbers prove that the headings are missing.
    if (weight < 0 && count >= usual) return at === 0 && row.some((cell) => /\d/.test(cell)) ? -1 : place
    // A single text above a table of three columns is a title.
    const isBelowTitle =
      widest === 1 &&
      count > 2 &&
      rows.slice(at + 1).filter(({ length }) => length === row.length).length * 2 > rows.length - at - 1
    const isBetter = weight > best || (weight >= 0 && isBelowTitle)
    if (count > widest && (isBetter || widest === 0)) {
      place = at
      best = weight
    }
    widest = Math.max(widest, count)
  }
  return place
}

/** The first column is named already, here by merged cells at most, and others get their names only here. */
const isSecondLine = (rows: string[][], at: number): boolean => {
  const [row = [], next = []] = rows.slice(at - 1)
  const below = rows.slice(at + 1)
  const isHeading = (cell: string) => ![NUMBER, DAY].includes(kindOf(cell)) || PERIOD_RE.test(cell.trim())
  return (
    isFilled(row[0]) &&
    (!isFilled(next[0]) || next[0] === row[0]) &&
    next.some((cell, place) => isFilled(cell) && !isFilled(row[place])) &&
    next.every(isHeading) &&
    // Where the first column is mostly empty, it may be so in a row of data, too.
    below.filter(([first]) => isFilled(first)).length > below.length / 2
  )
}

/**
 * Headings of two lines: the upper one names groups of columns, and stands in the first column of each. Nothing if it
 * adds nothing to the lower one.
 */
const joinLines = (upper: string[], lower: string[]): string[] | undefined => {
  // Titles and remarks stand at the left.
  if (upper.findLastIndex(isFilled) * 2 < lower.length - 1) return undefined
  const columns = Array.from({ length: Math.max(upper.length, lower.length) }, (_, place) => ({
    own: lower[place]?.trim() ?? '',
    above: upper[place]?.trim() ?? '',
    group:
      upper
        .slice(0, place + 1)
        .findLast(isFilled)
        ?.trim() ?? '',
  }))
  const names = columns.map(({ own, above, group }) => {
    if (!own) return above
    const isRepeated = columns.some((other) => other.own === own && other.group !== group)
    return isRepeated ? `${group} ${own}`.trim() : own
  })
  return names.some((name, place) => name !== columns[place]?.own) ? names : undefined
}

export interface Headings {
  /** The place of the last row above the data, or -1 if the first row is one of data already. */
  headerRow: number
  /** May be empty or repeated. */
  names: string[]
  /** The texts of a title and remarks above the headings. */
  linesAbove: string[]
}

export const findHeadings = (rows: string[][]): Headings => {
  const found = findHeaderRow(rows)
  const headerRow = found >= 0 && isSecondLine(rows, found + 1) ? found + 1 : found
  const lower = rows[headerRow] ?? []
  const joined = joinLines(rows[headerRow - 1] ?? [], lower)
  const titles = rows.slice(0, Math.max(joined ? headerRow - 1 : headerRow, 0))
  return {
    headerRow,
    names: joined ?? lower,
    linesAbove: titles.map((row) => row.filter(isFilled).join(' ')).filter(isFilled),
  }
}
