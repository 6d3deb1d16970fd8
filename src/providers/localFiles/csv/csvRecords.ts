export interface CsvDialect {
  delimiter: string
  quote: string
  /** Stands before a quote that belongs to a quoted value. */
  escape: string
}

export interface CsvRecord {
  /** None for a blank line. */
  fields: string[]
  /** A value begins with a quote and isn't quoted: it was taken as it stands. */
  hasStrayQuote: boolean
}

/** A quote has opened a value over several lines, and nothing closes it. */
export class OpenQuoteError extends Error {
  constructor(line: number) {
    super(`Line ${line} opens a quote that is never closed. Mend the line, then open the file again.`)
  }
}

/** The longest line that the engine takes. */
const LONGEST_RECORD = 2_000_000

const LINE_END = /\r\n?|\n/g

interface Field {
  value: string
  /** The place of the delimiter or the line's end behind it. */
  end: number
}

/**
 * Takes a text in parts of any length and returns the records that each part completes, whatever their width
 * and their line ends. A call without a part ends the text.
 */
export const createCsvParser = ({ delimiter, quote, escape: escapeMark }: CsvDialect) => {
  let text = ''
  let line = 1

  const endsField = (at: number): boolean =>
    at >= text.length || text[at] === delimiter || text[at] === '\n' || text[at] === '\r'

  const skipSpaces = (from: number): number => {
    let at = from
    while (text[at] === ' ') at += 1
    return at
  }

  const readPlain = (start: number): Field => {
    let end = start
    while (!endsField(end)) end += 1
    return { value: text.slice(start, end), end }
  }

  /** The value ends at its closing quote, on whatever line that is. Undefined if the text ends first. */
  const readQuoted = (open: number): Field | undefined => {
    let value = ''
    let from = open + 1
    for (let at = from; at < text.length; at += 1) {
      if (text[at] === escapeMark && (text[at + 1] === quote || text[at + 1] === escapeMark)) {
        value += text.slice(from, at)
        at += 1
        from = at
      } else if (text[at] === quote) return { value: value + text.slice(from, at), end: skipSpaces(at + 1) }
    }
    return undefined
  }

  /** Undefined if the rest of the record is still to come. */
  const readRecord = (start: number, isLast: boolean): (CsvRecord & { next: number }) | undefined => {
    const fields: string[] = []
    let hasStrayQuote = false
    for (let at = start; ; ) {
      const open = skipSpaces(at)
      let field: Field | undefined
      if (text[open] === quote) {
        field = readQuoted(open)
        if (!field && !isLast) return undefined
        if (!field || !endsField(field.end)) {
          if (!field || /[\r\n]/.test(field.value)) throw new OpenQuoteError(line)
          hasStrayQuote = true
          field = undefined
        }
      }
      const { value, end } = field ?? readPlain(at)
      // A carriage return may be half of a line's end.
      if (!isLast && end >= text.length - 1) return undefined
      if (end > start || text[end] === delimiter) fields.push(value)
      at = end + (text.startsWith('\r\n', end) ? 2 : 1)
      if (text[end] !== delimiter) return { fields, hasStrayQuote, next: at }
    }
  }

  return function* parse(part?: string): Generator<CsvRecord> {
    text += part ?? ''
    let start = 0
    while (start < text.length) {
      const record = readRecord(start, part === undefined)
      if (!record) break
      line += text.slice(start, record.next).match(LINE_END)?.length ?? 0
      start = record.next
      yield record
    }
    text = text.slice(start)
    if (text.length > LONGEST_RECORD) {
      throw new Error(`Line ${line} is too long to read, or opens a quote that is never closed.`)
    }
  }
}
