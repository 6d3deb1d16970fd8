/*
 * Turns the text typed as a column's default into the SQL after DEFAULT, or into an error.
 * Readings are tried in a fixed order: nothing, NULL, truth value, number, quoted literal, known
 * function and at last plain text, which gets its quotes here. A refused value also has hasDefault
 * false, so error alone tells it from an absent default.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { formatSqlMoment, formatSqlStringLiteral } from '@/shared/sql/literals'
import { wordsOf } from '@/shared/wordsOf'
import { findTextProblem } from './identifierRules'

interface ParsedDefaultValue {
  hasDefault: boolean
  /** What to write after DEFAULT. */
  formatted: string
  isNullLiteral: boolean
  /** SQLite refuses these for an added column. */
  isDynamicExpression: boolean
  error?: string
}

const SQLITE_NON_CONSTANT_DEFAULTS = wordsOf(`
  CURRENT_TIMESTAMP CURRENT_DATE CURRENT_TIME NOW() GETDATE() GETUTCDATE() SYSUTCDATETIME() SYSDATETIME() SYSDATE
  SYSTIMESTAMP NEWID() NEWSEQUENTIALID() GEN_RANDOM_UUID() UUID() UUID_GENERATE_V4()
`)

const ALLOWED_DEFAULT_EXPRESSIONS = ['CURRENT_USER', ...SQLITE_NON_CONSTANT_DEFAULTS]

/** "007" counts as a text: as a number it would lose its zeros. */
const NUMERIC_LITERAL_REGEX = /^[+-]?(?:(?:0|[1-9]\d*)(?:\.\d+)?|\.\d+)$/

const SINGLE_QUOTED_LITERAL_REGEX = /^'(?:[^']|'')*'$/

const LONGEST_DEFAULT = 256

const NO_DEFAULT: ParsedDefaultValue = {
  hasDefault: false,
  formatted: '',
  isNullLiteral: false,
  isDynamicExpression: false,
}

const refuse = (error: string): ParsedDefaultValue => ({ ...NO_DEFAULT, error })

const accept = (formatted: string): ParsedDefaultValue => ({ ...NO_DEFAULT, hasDefault: true, formatted })

/**
 * Expects the word in upper case; for SQL Server and Oracle anything but TRUE would become 0.
 */
const formatTruth = (word: string, dialect: SqlDialect): string => {
  if (dialect !== 'tsql' && dialect !== 'oracle') return word
  return word === 'TRUE' ? '1' : '0'
}

const TEXT_TYPE = /char|text|clob|string/i

/** Reads the default that the user typed for a new column: a literal, a known function or plain text. */
export const parseAndValidateDefaultValue = (
  value: unknown,
  dialect: SqlDialect,
  dataType?: unknown,
): ParsedDefaultValue => {
  if (value === undefined || value === null) return NO_DEFAULT
  if (typeof value !== 'string') return refuse('Default value must be a string.')
  // Checks the value before it is trimmed, so a line break at its end is refused and not silently
  // dropped.
  const problem = findTextProblem(value, 'Default value', LONGEST_DEFAULT)
  if (problem !== undefined) return refuse(problem)
  const text = value.trim()
  if (!text) return NO_DEFAULT

  const word = text.toUpperCase()
  if (word === 'NULL') return { ...accept('NULL'), isNullLiteral: true }
  // Without quotes, a text column would store 1 for true and 1.5 for 1.50.
  const holdsText = typeof dataType === 'string' && TEXT_TYPE.test(dataType)
  if (!holdsText && (word === 'TRUE' || word === 'FALSE')) return accept(formatTruth(word, dialect))
  if (!holdsText && NUMERIC_LITERAL_REGEX.test(text)) return accept(text)
  // A quote at one end is enough to demand a whole literal. O'Brien has its quote inside, so it
  // goes on as plain text and becomes 'O''Brien'.
  if (text.startsWith("'") || text.endsWith("'")) {
    if (!SINGLE_QUOTED_LITERAL_REGEX.test(text)) {
      return refuse('Default string literal has unmatched or unescaped single quotes.')
    }
    if (dialect !== 'mysql' || !text.includes('\\')) return accept(text)
    // The literal is reduced to its value first, because the formatter adds quotes again.
    return accept(`(${formatSqlStringLiteral(text.slice(1, -1).replaceAll("''", "'"), dialect)})`)
  }
  // Turns "now ( )" into NOW(), the form in which the list holds it.
  const expression = word.replace(/\s/g, '')
  if (ALLOWED_DEFAULT_EXPRESSIONS.includes(expression)) {
    // MySQL takes only these two without parentheses.
    const isBare = dialect !== 'mysql' || ['CURRENT_TIMESTAMP', 'NOW()'].includes(expression)
    const written = isBare ? expression : `(${expression})`
    return { ...accept(written), isDynamicExpression: SQLITE_NON_CONSTANT_DEFAULTS.includes(expression) }
  }
  // What still has a parenthesis or backslash here, like lower(x), is refused; quoting it would
  // store the expression as a text.
  if (/[()\\]/.test(text)) {
    return refuse(
      "Unsupported default expression. Use a literal value (e.g. 0, 'active', TRUE) or a standard function like CURRENT_TIMESTAMP, GETDATE(), or NOW().",
    )
  }
  return accept(holdsText ? formatSqlStringLiteral(text, dialect) : formatSqlMoment(text, dialect, true))
}
