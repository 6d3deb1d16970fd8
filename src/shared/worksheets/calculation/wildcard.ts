/** A longer one would be too large for a regular expression. */
const MAX_PATTERN_LENGTH = 8000

/**
 * Also true for the escapes "~*", "~?" and "~~", whose first "~" is no part of the text. A whole document that asks a
 * question is no pattern, and is looked for as it is.
 */
export const hasWildcard = (text: string): boolean =>
  text.length <= MAX_PATTERN_LENGTH && /[*?]|~~/.test(text)

/**
 * Tests whole texts without regard to case; "*" and "?" match no line break. An asterisk reaches to where the next part
 * first fits, and no further: trying all places would take minutes for a masked number like ************1234.
 */
export const wildcardMatcher = (pattern: string): ((text: string) => boolean) => {
  const parts = ['']
  for (const sign of pattern.match(/~[*?~]|./gs) ?? []) {
    if (sign === '*') parts.push('')
    else parts[parts.length - 1] += sign === '?' ? '.' : sign.slice(-1).replace(/\W/, '\\$&')
  }
  const [start, ...others] = parts
  const end = others.pop()
  const between = others.map((part) => `(?:(?!${part}).)*${part}`).join('')
  const expression = new RegExp(`^${start}${between}${end === undefined ? '' : `.*${end}`}$`, 'i')
  return (text) => expression.test(text)
}
