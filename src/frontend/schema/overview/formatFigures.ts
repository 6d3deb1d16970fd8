/** 1.2k, 2.5M, 3.0B. */
export const formatCompactNumber = (number: number): string => {
  if (number >= 1e9) return `${(number / 1e9).toFixed(1)}B`
  if (number >= 1e6) return `${(number / 1e6).toFixed(1)}M`
  return number >= 1e3 ? `${(number / 1e3).toFixed(1)}k` : number.toLocaleString()
}

export const formatStorageBytes = (bytes: number): string => {
  if (bytes < 1024) return `${bytes} B`
  if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(1)} KB`
  return bytes < 1024 ** 3 ? `${(bytes / 1024 ** 2).toFixed(1)} MB` : `${(bytes / 1024 ** 3).toFixed(2)} GB`
}

export const formatRelativeTime = (iso: string | undefined, now = Date.now()): string => {
  const seconds = Math.floor((now - Date.parse(iso ?? '')) / 1000)
  if (Number.isNaN(seconds) || seconds < 45) return 'just now'
  const minutes = Math.floor(seconds / 60)
  if (minutes < 60) return `${minutes}m ago`
  const hours = Math.floor(minutes / 60)
  return hours < 24 ? `${hours}h ago` : `${Math.floor(hours / 24)}d ago`
}
