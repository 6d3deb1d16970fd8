import { trimmed } from '@/shared/storedValues'

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for.
const CONTROL_CHAR_REGEX = /[\0-\x1f\x7f]/

const COMMENT_OR_MULTI_STMT_REGEX = /;|--|\/\*|\*\//

const LONGEST_NAME = 128

/** What no text in a schema change may be or hold. */
export const findTextProblem = (value: string, label: string, longest: number): string | undefined => {
  if (CONTROL_CHAR_REGEX.test(value)) return `${label} contains invalid control characters.`
  if (value.trim().length > longest) return `${label} must be ${longest} characters or fewer.`
  return COMMENT_OR_MULTI_STMT_REGEX.test(value)
    ? `${label} cannot contain semicolons or SQL comment tokens (--, /*, */).`
    : undefined
}

/** The first problem of a name; quoting takes care of every other character in it. */
export const validateIdentifier = (value: unknown, label: string): string | undefined => {
  const problem = typeof value === 'string' ? findTextProblem(value, label, LONGEST_NAME) : undefined
  return problem ?? (trimmed(value) ? undefined : `${label} is required.`)
}

export const validateOptionalSchema = (value: unknown): string | undefined => {
  if (value === undefined || value === null) return undefined
  if (typeof value !== 'string') return 'Schema name must be a string.'
  const isBlank = !CONTROL_CHAR_REGEX.test(value) && !value.trim()
  return isBlank ? undefined : validateIdentifier(value, 'Schema name')
}
