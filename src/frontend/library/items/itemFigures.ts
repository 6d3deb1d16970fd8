import { formatAge } from '@/shared/formatAge'

const DAY_SECONDS = 86_400

const counts = new Intl.NumberFormat()

export const formatLibraryCount = (count: number): string => counts.format(count)

/** Empty for a time that can't be read. A month has 30 days. */
export const formatLibraryRelativeTime = (time: string, now = Date.now()): string => {
  const then = Date.parse(time)
  if (!(then > 0)) return ''
  const seconds = (now - then) / 1000
  if (seconds < 60) return 'Just now'
  const months = Math.floor(seconds / DAY_SECONDS / 30)
  if (months === 0) return formatAge(seconds)
  return months < 12 ? `${months}mo ago` : `${Math.floor(months / 12)}y ago`
}

/** In percent of the largest table. Any known size shows as a sliver at least. */
export const getSizeShare = (rows: number | undefined, maxRowCount: number): number =>
  rows === undefined || maxRowCount <= 0 ? 0 : Math.max(4, Math.round((rows / maxRowCount) * 100))
