// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what it looks for.
export const CONTROL_CHAR_REGEX = /[\0-\x1f\x7f]/

export const COMMENT_OR_MULTI_STMT_REGEX = /;|--|\/\*|\*\//

const LONGEST_NAME = 128

/** The first problem of a name; quoting takes care of every other character in it. */
export const validateIdentifier = (value: unknown, label: string): string | undefined => {
  if (typeof value !== 'string') return `${label} is required.`
  if (CONTROL_CHAR_REGEX.test(value)) return `${label} contains invalid control characters.`
  const name = value.trim()
  if (!name) return `${label} is required.`
  if (name.length > LONGEST_NAME) return `${label} must be ${LONGEST_NAME} characters or fewer.`
  if (COMMENT_OR_MULTI_STMT_REGEX.test(name)) {
    return `${label} cannot contain semicolons or SQL comment tokens (--, /*, */).`
  }
}

export const validateOptionalSchema = (value: unknown): string | undefined => {
  if (value === undefined || value === null) return undefined
  if (typeof value !== 'string') return 'Schema name must be a string.'
  const isBlank = !CONTROL_CHAR_REGEX.test(value) && !value.trim()
  return isBlank ? undefined : validateIdentifier(value, 'Schema name')
}
