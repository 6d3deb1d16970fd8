/*
 * Decides whether a text can stand as a data type in a DDL statement. General text rules come
 * first, then the rules for types, and the first problem found becomes the error.
 */
import { findTextProblem } from './identifierRules'

interface DataTypeCheck {
  /** Trimmed, with single spaces; empty on error. */
  normalized: string
  error?: string
}

/**
 * Needed beside the pattern below, to which `DROP anything` is just two words.
 */
const DANGEROUS_SQL_KEYWORD_REGEX =
  /\b(?:DROP|DELETE|INSERT|UPDATE|ALTER|CREATE|EXEC|EXECUTE|UNION|SELECT|GRANT|REVOKE|TRUNCATE|INTO|FROM|WHERE)\b/i

/**
 * Fits `(255)`, `(12,2)`, `(MAX)` and `(50 CHAR)`, but not `(*,2)`.
 */
const SIZE = String.raw`\(\s*(?:\d+\s*(?:,\s*\d+\s*)?|MAX\s*)(?:(?:CHAR|BYTE)\s*)?\)`
const SUFFIX = String.raw`\s+WITH(?:OUT)?\s+TIME\s+ZONE|\s+UNSIGNED|\s+VARYING|\s+PRECISION|\s*\[\s*\]`

/** Words, an optional size, and what may stand behind a size. */
const SAFE_DATA_TYPE_REGEX = new RegExp(`^[A-Z][A-Z0-9_ ]*(?:${SIZE})?(?:${SUFFIX})*$`, 'i')

const LONGEST_TYPE = 100

const findProblem = (dataType: string): string | undefined => {
  if (!dataType) return 'Data type is required.'
  if (/['"`\\]/.test(dataType)) return 'Data type cannot contain quotes or backslashes.'
  if (DANGEROUS_SQL_KEYWORD_REGEX.test(dataType)) return 'Data type contains disallowed SQL keywords.'
  if (!SAFE_DATA_TYPE_REGEX.test(dataType)) {
    return `Invalid SQL data type "${dataType}". Use a valid type such as VARCHAR(255), INTEGER, DECIMAL(12,2), or TIMESTAMP.`
  }
}

export const validateDataType = (value: unknown): DataTypeCheck => {
  const typed = typeof value === 'string' ? value : ''
  const normalized = typed.trim().replace(/\s+/g, ' ')
  // The text rules get the untouched input, because collapsing blanks would already have turned a
  // tab into a space.
  const error = findTextProblem(typed, 'Data type', LONGEST_TYPE) ?? findProblem(normalized)
  return error === undefined ? { normalized } : { normalized: '', error }
}
