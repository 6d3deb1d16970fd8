/*
 * Turns a stored ISO time into a short text for its age: fixed words below a minute, an age up to
 * 30 days, then a date.
 */
import { formatAge } from '@/shared/formatAge'

const MINUTE = 60
const MONTH = 30 * 24 * 60 * MINUTE

/** "5m ago", "2h ago", and after 30 days the date. */
export const formatLastUsed = (iso: string | undefined, now = Date.now()): string | undefined => {
  const time = Date.parse(iso ?? '')
  if (Number.isNaN(time)) return undefined
  const seconds = (now - time) / 1000
  if (seconds < MINUTE) return 'Just now'
  return seconds < MONTH ? formatAge(seconds) : new Date(time).toLocaleDateString()
}
