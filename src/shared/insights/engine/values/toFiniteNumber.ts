/** As programs write it. "1,234.50" and "$5" are for their whole column to read. */
const PLAIN_NUMBER_RE = /^\s*[-+]?(?:\d+(?:\.\d*)?|\.\d+)(?:e[-+]?\d+)?\s*$/i

/** A number, also as a filter or a database writes it. Null for whatever else, such as "5%", `true` and "1,234". */
export const toFiniteNumber = (value: unknown): number | null => {
  const isNumber = typeof value === 'number' || typeof value === 'bigint'
  const number = isNumber || (typeof value === 'string' && PLAIN_NUMBER_RE.test(value)) ? Number(value) : null
  return Number.isFinite(number) ? number : null
}

/** Numbers with more digits than a double holds come as texts, and stay so. */
const EXACT_NUMBER_RE = /^-?(?=(?:\.?\d){16})\d+(?:\.\d+)?$/

/** The number in a cell. The texts of a column were read when its rows came (`readTexts`): those left are none. */
export const readFigure = (cell: unknown): number | null =>
  typeof cell !== 'string' || EXACT_NUMBER_RE.test(cell) ? toFiniteNumber(cell) : null
