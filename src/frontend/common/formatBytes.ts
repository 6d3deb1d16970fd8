/**
 * Writes a size in steps of 1024: 1536 becomes "1.5 KB".
 */
const KB = 1024
const MB = KB * KB

export const formatBytes = (bytes: number | undefined): string => {
  if (bytes === undefined) return '—'
  if (bytes < KB) return `${bytes} B`
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`
}
