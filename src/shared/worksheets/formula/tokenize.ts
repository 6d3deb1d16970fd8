/*
 * Cuts the text of a formula into tokens that know their offsets, and stops at the first piece it
 * cannot read. At each place the first character selects a scanner, which returns either a token
 * or an error; blanks between tokens are skipped. A sheet name and its cell come out as one token,
 * whereas a range stays three, for the parser to join.
 */
import { ERROR_LITERALS, type ErrorLiteral } from '@/shared/worksheets/cellScalar'
import { parseCellPart, type QualifiedCellRef } from '@/shared/worksheets/references'
import type { BinaryOperator, TextSpan } from './syntaxTree'

type Punctuation = 'COLON' | 'LPAREN' | 'RPAREN' | 'COMMA' | 'PERCENT'

/**
 * The lexeme is the text as written, except for errors: there it is the literal in capitals,
 * without a sheet name that the span may include.
 */
export type FormulaToken = TextSpan &
  (
    | { type: 'NUMBER' | 'STRING' | 'BOOLEAN' | 'IDENT' | 'EOF' | Punctuation; lexeme: string }
    | { type: 'OPERATOR'; lexeme: BinaryOperator }
    | { type: 'ERROR'; lexeme: ErrorLiteral }
    | { type: 'CELL_REF'; lexeme: string; ref: QualifiedCellRef }
  )

export interface FormulaSyntaxError extends TextSpan {
  message: string
}

/**
 * Only an error has a `message`, and tokenizeFormula tells the two apart by it.
 */
type Scanned = FormulaToken | FormulaSyntaxError

const PUNCTUATION = new Map<string, Punctuation>([
  [':', 'COLON'],
  ['(', 'LPAREN'],
  [')', 'RPAREN'],
  [',', 'COMMA'],
  ['%', 'PERCENT'],
])
/** The longer ones first. */
const OPERATORS: BinaryOperator[] = ['<>', '<=', '>=', '+', '-', '*', '/', '^', '&', '=', '<', '>']

/**
 * The y flag lets a pattern match only at lastIndex, not farther on. At most one "=" is taken
 * here, so the second in ==1 is left as an operator.
 */
const LEAD = /\s*=?/y
const BLANKS = /\s*/y
/**
 * The exponent needs a digit: 1e is read as the number 1 and then the name e.
 */
const NUMBER = /(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?/iy
/**
 * Dots and "$" belong to a name, so _xlfn.IFS and A$1 each come in one piece.
 */
const IDENTIFIER = /[A-Za-z_][\w.$]*/y
/**
 * Every part is optional, so this may match nothing at all; parseCellPart decides whether it is a
 * cell.
 */
const CELL_PART = /\$?[A-Za-z]*\$?\d*/y

/** Where the pattern's match at this place ends; the place itself when there is none. */
const endOf = (pattern: RegExp, text: string, at: number): number => {
  // The patterns are shared and remember their last position, so it has to be set each time.
  pattern.lastIndex = at
  return pattern.test(text) ? pattern.lastIndex : at
}

/** Just behind the quote that closes the one at `start`; a doubled quote closes nothing. */
export const endOfQuoted = (text: string, start: number): number | undefined => {
  const quote = text.charAt(start)
  let at = text.indexOf(quote, start + 1)
  // In "a""b" the search finds the quote at 2, sees another at 3, goes on from 4 and finds the
  // last at 5, so the result is 6.
  while (at >= 0 && text[at + 1] === quote) at = text.indexOf(quote, at + 2)
  return at < 0 ? undefined : at + 1
}

/**
 * `at` is where the "#" should be; `start` lies before it when a sheet name leads, and the token
 * covers both.
 */
const scanErrorLiteral = (text: string, start: number, at: number): FormulaToken | undefined => {
  if (text[at] !== '#') return undefined
  const lexeme = ERROR_LITERALS.find(
    (literal) => text.slice(at, at + literal.length).toUpperCase() === literal,
  )
  return lexeme && { type: 'ERROR', lexeme, start, end: at + lexeme.length }
}

/** The cell part at `at` of a reference that began at `start`. */
const scanReference = (text: string, start: number, at: number, complaint: string, sheetName?: string) => {
  // In =Sales! A1 the blank ends the match at once, so the message has nothing behind its colon.
  const end = endOf(CELL_PART, text, at)
  const cellPart = text.slice(at, end)
  const coord = parseCellPart(cellPart)
  if (!coord) return { message: `${complaint}: ${cellPart}`, start, end }
  const ref = sheetName === undefined ? coord : { sheetName, ...coord }
  return { type: 'CELL_REF', lexeme: text.slice(start, end), start, end, ref } satisfies FormulaToken
}

const scanString = (text: string, start: number): Scanned => {
  const end = endOfQuoted(text, start)
  // An end that was found is at least 2, so only undefined fails this test.
  return end
    ? { type: 'STRING', lexeme: text.slice(start, end), start, end }
    : { message: 'Unterminated string literal', start, end: text.length }
}

const scanQuotedSheet = (text: string, start: number): Scanned => {
  const end = endOfQuoted(text, start) ?? text.length
  // An unclosed quote ends up here as well, since no character stands at the end of the text.
  if (text[end] !== '!') return { message: 'Invalid quoted sheet reference', start, end }
  const sheetName = text.slice(start + 1, end - 1).replaceAll("''", "'")
  return (
    scanErrorLiteral(text, start, end + 1) ??
    scanReference(text, start, end + 1, 'Invalid cell reference after sheet name', sheetName)
  )
}

const scanName = (text: string, start: number, end: number): Scanned => {
  const lexeme = text.slice(start, end)
  // Tested first, so that a name such as A1 or TRUE before "!" is taken for a sheet.
  if (text[end] === '!')
    return (
      scanErrorLiteral(text, start, end + 1) ??
      scanReference(text, start, end + 1, "Invalid cell reference after '!'", lexeme)
    )
  // Before a parenthesis, blanks allowed, a name is a function even if it looks like a cell, as
  // LOG10 does. It also makes TRUE() a call and not a boolean.
  if (text[endOf(BLANKS, text, end)] === '(') return { type: 'IDENT', lexeme, start, end }
  const ref = parseCellPart(lexeme)
  if (ref) return { type: 'CELL_REF', lexeme, start, end, ref }
  return { type: /^(true|false)$/i.test(lexeme) ? 'BOOLEAN' : 'IDENT', lexeme, start, end }
}

const scanToken = (text: string, start: number): Scanned => {
  const char = text.charAt(start)
  const end = start + 1
  const type = PUNCTUATION.get(char)
  if (type) return { type, lexeme: char, start, end }
  if (char === '"') return scanString(text, start)
  if (char === "'") return scanQuotedSheet(text, start)
  if (char === '$') return scanReference(text, start, start, 'Invalid cell reference')
  if (char === '#')
    return (
      scanErrorLiteral(text, start, start) ?? {
        message: `Unknown error literal at position ${start}`,
        start,
        end,
      }
    )
  const nameEnd = endOf(IDENTIFIER, text, start)
  if (nameEnd > start) return scanName(text, start, nameEnd)
  const numberEnd = endOf(NUMBER, text, start)
  if (numberEnd > start)
    return { type: 'NUMBER', lexeme: text.slice(start, numberEnd), start, end: numberEnd }
  // The first match wins; with "<" ahead of "<=", the latter would fall into two tokens.
  const operator = OPERATORS.find((candidate) => text.startsWith(candidate, start))
  if (operator) return { type: 'OPERATOR', lexeme: operator, start, end: start + operator.length }
  return { message: `Unexpected character '${char}'`, start, end }
}

/** With an error come the tokens before it; otherwise the last token is EOF. */
export const tokenizeFormula = (raw: string): { tokens: FormulaToken[]; error?: FormulaSyntaxError } => {
  const tokens: FormulaToken[] = []
  // Offsets still count from the start of `raw`, with the skipped "=" and blanks included.
  let at = endOf(BLANKS, raw, endOf(LEAD, raw, 0))
  while (at < raw.length) {
    const scanned = scanToken(raw, at)
    if ('message' in scanned) return { tokens, error: scanned }
    tokens.push(scanned)
    at = endOf(BLANKS, raw, scanned.end)
  }
  // A text of blanks and one "=" yields this token alone, which parseFormula reports as an empty
  // formula.
  tokens.push({ type: 'EOF', lexeme: '', start: at, end: at })
  return { tokens }
}
