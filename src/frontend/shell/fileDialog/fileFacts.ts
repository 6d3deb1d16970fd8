/*
 * Turns the size and the time of change of a file into short English texts.
 */
import { formatBytes } from '@/shared/counts'

export const sizeText = (bytes: number) => formatBytes(bytes, 'TB')

const time = new Intl.DateTimeFormat('en-US', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })
const day = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' })
const date = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', year: 'numeric' })

/** The more recent the change, the more exact. */
export const changedText = (modifiedAt: string, now: Date) => {
  const changed = new Date(modifiedAt)
  // Compares local calendar days, not hours passed: at 00:10, a change made at 23:50 is no longer
  // from today.
  if (changed.toDateString() === now.toDateString()) return `Today, ${time.format(changed)}`
  if (changed.getFullYear() === now.getFullYear()) return `${day.format(changed)}, ${time.format(changed)}`
  return date.format(changed)
}
