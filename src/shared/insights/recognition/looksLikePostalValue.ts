/*
 * Tells whether a single value could be a postal code: whole numbers by their range, texts by
 * their shape, and nothing else at all.
 */
import { FIRST_ZIP, LAST_ZIP } from '@/shared/insights/gazetteer/resolvePostalCode'

const US_ZIP_RE = /^\d{3,5}(?:-\d{4})?$/
const GENERAL_POSTAL_RE = /^(?=.*\d)[a-z\d][a-z\d -]{2,9}$/i

export const looksLikePostalValue = (value: unknown): boolean => {
  if (typeof value === 'number') return Number.isInteger(value) && value >= FIRST_ZIP && value <= LAST_ZIP
  if (typeof value !== 'string') return false
  const text = value.trim()
  return US_ZIP_RE.test(text) || GENERAL_POSTAL_RE.test(text)
}
