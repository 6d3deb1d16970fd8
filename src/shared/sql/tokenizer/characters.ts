/** All of these take one character, and return false for the empty text behind the end. */

export const isDigit = (char: string): boolean => char >= '0' && char <= '9'

export const isNameStart = (char: string): boolean =>
  (char >= 'a' && char <= 'z') || (char >= 'A' && char <= 'Z') || char === '_'

export const isNameChar = (char: string): boolean => isNameStart(char) || isDigit(char)

export const isWhiteSpace = (char: string): boolean =>
  char < '\x80' ? char === ' ' || (char >= '\t' && char <= '\r') : /\s/.test(char)
