import { extractErrorMessage } from '@/shared/errorMessage'

const PROTECTED = /encrypt|password|crypto|cipher/i
const UNREADABLE = /not a valid|signature|format|jet|header|out of range|wrong page|page type/i

/** What the user reads in place of the reader's own words, or in front of them. */
export const classifyAccessError = (error: unknown): string => {
  const text = extractErrorMessage(error)
  if (PROTECTED.test(text)) {
    return 'This Microsoft Access database is password-protected or encrypted. Export an unencrypted copy or convert it to SQLite/CSV to query it read-only.'
  }
  if (UNREADABLE.test(text)) {
    return `Unable to read Microsoft Access file: it may be corrupted, encrypted, or not a valid .accdb/.mdb database. (${text})`
  }
  return `Microsoft Access read error: ${text}`
}
