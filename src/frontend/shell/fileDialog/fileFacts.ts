const units = ['KB', 'MB', 'GB', 'TB']

export const sizeText = (bytes: number) => {
  if (bytes < 1024) return `${bytes} B`
  const power = Math.min(Math.floor(Math.log2(bytes) / 10), units.length)
  return `${(bytes / 1024 ** power).toFixed(1)} ${units[power - 1]}`
}

const time = new Intl.DateTimeFormat('en-US', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })
const day = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric' })
const date = new Intl.DateTimeFormat('en-US', { month: 'short', day: 'numeric', year: 'numeric' })

/** The nearer the moment, the finer. */
export const changedText = (modifiedAt: string, now: Date) => {
  const changed = new Date(modifiedAt)
  if (changed.toDateString() === now.toDateString()) return `Today, ${time.format(changed)}`
  if (changed.getFullYear() === now.getFullYear()) return `${day.format(changed)}, ${time.format(changed)}`
  return date.format(changed)
}

export const countText = (shown: number, selected: number) => {
  const total = shown.toLocaleString('en-US')
  if (selected > 1) return `${selected.toLocaleString('en-US')} of ${total} selected`
  return shown === 1 ? '1 item' : `${total} items`
}
