import { NO_VALUE } from '@/shared/columns/numberShapes'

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
const PERIOD_RE = /^(?:(?:19|20)\d\d(?:[-/.]?[01]\d)?|[01]?\d[-/.](?:19|20)\d\d)$/
/** "", "-", "N/A" */
export const NO_VALUE_RE = new RegExp(`^(?:${NO_VALUE})?$`, 'u')

const kindOf = (cell: string) => {
  const text = cell.trim()
  if (NO_VALUE_RE.test(text)) return false
  if (PERIOD_RE.test(text)) return 'year'
  if (DAY_RE.test(text)) return 'day'
  if (NUMBER_RE.test(text)) return 'number'
  return /\p{L}/u.test(text) && 'text'
}

/** Numbers name columns only if they are years, or rise evenly beside other names. */
const mayBeNames = (row: string[]): boolean => {
  const texts = row.map((cell) => cell.trim()).filter((text) => NUMBER_RE.test(text))
  if (texts.every((text) => PERIOD_RE.test(text))) return true
  const numbers = texts.map(Number)
  const [first = 0, second = 0] = numbers
  const step = second - first
  const riseEvenly = step > 0 && numbers.every((number, place) => number === first + place * step)
  return riseEvenly && numbers.length > 2 && numbers.length < row.length
}

/** The length of the row in which the middle one of all cells stands: many short remarks weigh little. */
const findUsualSize = (sizes: number[]): number => {
  const ofCells = sizes.flatMap((size) => Array<number>(size).fill(size)).toSorted((a, b) => a - b)
  return ofCells[Math.floor(ofCells.length / 2)] ?? 0
}

/**
 * The place of the row that names the columns, or -1 if the first row is one of data already: the last one above the
 * data that names several of them, or the fullest. Most titles and remarks are shorter.
 */
const findHeaderRow = (rows: string[][]): number => {
  const kinds = rows.map((row) => row.map(kindOf))
  const sizes = rows.map((row) => row.filter(isFilled).length)
  const usual = findUsualSize(sizes)
  const isFull = (at: number) => (sizes[at] ?? 0) >= usual
  /**
   * The places of texts in a row, and of years and days beside others, if most of what stands below them is of another
   * kind.
   */
  const findNames = (at: number) =>
    (kinds[at] ?? []).flatMap((kind, place) => {
      const below = kinds.slice(at + 1).flatMap((row) => row[place] || [])
      const same = below.filter((other) => other === kind).length
      const mayName = kind === 'text' || (kind && kind !== 'number' && sizes[at] !== 1)
      return mayName && same * 2 < below.length ? [place] : []
    })
  /** A number may look like a year. */
  const holdsName = (_: string[], at: number) => findNames(at).some((place) => kinds[at]?.[place] !== 'year')
  const holdsRepeated = (row: string[], at: number) =>
    row.some(
      (cell, place) => kindOf(cell) === 'text' && rows.slice(at + 1).some((other) => other[place] === cell),
    )

  // A team may be called "Team": only numbers prove that the headings are missing.
  const isData = (row: string[], at: number) => !mayBeNames(row) || (at > 0 && holdsRepeated(row, at))
  const data = rows.findIndex((row, at) => isFull(at) && !holdsName(row, at) && isData(row, at))
  // "Smith, John" is one text, and no row of a table.
  const parted = rows.filter(({ length }) => length > 1)
  const sentences = parted.filter(([, next = '']) => /^ .*\p{L}/u.test(next))
  const most = sentences.length > parted.length / 2 && !rows.some(holdsName) ? 1 : Math.max(...sizes)
  const above = sizes.slice(0, data < 0 ? rows.length : data).map((size, at) => {
    // The names of the rows need no heading.
    const isShort = size > 1 && !isFilled(rows[at]?.[0])
    return Math.min(isShort ? size + 1 : size, most)
  })
  /** Two words in the first row of data would be alike, such as "missing". One name will do below "Sales | 2024". */
  const namesSeveral = (at: number) => {
    const row = rows[at] ?? []
    const names = isData(row, at) ? [] : findNames(at)
    const isBelowValue = at > 0 && (kinds[0] ?? []).some((kind) => kind && kind !== 'text')
    return new Set(names.map((place) => row[place])).size > 1 || (isBelowValue && names.length === 1)
  }
  const last = above.findLastIndex((_, at) => isFull(at) && namesSeveral(at))
  return last < 0 ? above.indexOf(Math.max(...above)) : last
}

/** Leaves the first column to the line above, and names others that have no name of their own there. */
const isSecondLine = ([row = [], next = []]: string[][]): boolean => {
  const isNamed = (name = '') => isFilled(name) && row.indexOf(name) === row.lastIndexOf(name)
  return (
    (!isFilled(next[0]) || next[0] === row[0]) &&
    next.some((cell, place) => isFilled(cell) && !isNamed(row[place])) &&
    mayBeNames(next)
  )
}

/**
 * Headings of two lines: the upper one names groups of columns, and stands in the first column of each. Nothing if it
 * adds nothing to the lower one.
 */
const joinLines = (upper: string[], lower: string[]): string[] | undefined => {
  // Titles and remarks stand at the left.
  if (upper.findLastIndex(isFilled) * 2 < lower.length - 1) return undefined
  const own = Array.from(
    { length: Math.max(upper.length, lower.length) },
    (_, place) => lower[place]?.trim() ?? '',
  )
  let group = ''
  const names = own.map((name, place) => {
    const above = upper[place]?.trim() ?? ''
    group = above || group
    if (!name) return above
    return own.indexOf(name) === own.lastIndexOf(name) ? name : `${group} ${name}`.trim()
  })
  return names.some((name, place) => name !== own[place]) ? names : undefined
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
  const headerRow = found >= 0 && isSecondLine(rows.slice(found)) ? found + 1 : found
  const lower = rows[headerRow] ?? []
  // A title may be longer than the table.
  const width = Math.max(...rows.slice(headerRow).map((row) => row.findLastIndex(isFilled) + 1))
  const joined = joinLines(rows[headerRow - 1]?.slice(0, width) ?? [], lower)
  const titles = rows.slice(0, Math.max(joined ? headerRow - 1 : headerRow, 0))
  return {
    headerRow,
    names: joined ?? lower,
    linesAbove: titles.map((row) => row.filter(isFilled).join(' ')).filter(isFilled),
  }
}
