const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** "5m ago", "2h ago", and after 30 days the date. */
export const formatLastUsed = (iso: string | undefined, now = Date.now()): string | undefined => {
  const time = Date.parse(iso ?? '')
  if (Number.isNaN(time)) return undefined
  const seconds = (now - time) / 1000
  if (seconds < MINUTE) return 'Just now'
  if (seconds < HOUR) return `${Math.floor(seconds / MINUTE)}m ago`
  if (seconds < DAY) return `${Math.floor(seconds / HOUR)}h ago`
  if (seconds < 30 * DAY) return `${Math.floor(seconds / DAY)}d ago`
  return new Date(time).toLocaleDateString()
}
