import type { FileFilter } from '@/bridge/shell'
import { extensionIn, takesEveryFile } from './fileFilter'

const reservedOnWindows = /^(con|prn|aux|nul|com[0-9]|lpt[0-9])(\.|$)/i
const refusedByWindows = /[<>:"|?*]/

const longestName = 255

/** Why the system would refuse a name for a new file or folder; null when it takes it. */
export const nameProblem = (name: string, windows: boolean): string | null => {
  if (name.trim() === '') return 'Type a name.'
  const separator = /[/\\]/.exec(name)?.[0]
  if (separator) return `A name can’t contain “${separator}”.`
  if (name.trim().endsWith('.')) return 'A name can’t end with a dot.'
  if (new TextEncoder().encode(name).length > longestName) return 'This name is too long.'
  if (!windows) return null
  const refused = refusedByWindows.exec(name)?.[0]
  if (refused) return `Windows allows no “${refused}” in a name.`
  const reserved = reservedOnWindows.exec(name.trim())?.[1]
  return reserved ? `Windows keeps the name “${reserved}” for itself.` : null
}

/** The name that the file gets: with the filter's own extension when it has none of them. */
export const withExtension = (name: string, filter: FileFilter | undefined) => {
  const trimmed = name.trim()
  const [extension] = filter?.extensions ?? []
  if (!filter || !extension || takesEveryFile(filter) || extensionIn(trimmed, filter)) return trimmed
  return `${trimmed}.${extension}`
}

/** The typed name after another filter was chosen: an extension of the old one gives way to the new one's. */
export const forFilter = (name: string, before: FileFilter | undefined, after: FileFilter) => {
  const old = before ? extensionIn(name, before) : ''
  const stem = old ? name.slice(0, -old.length) : name
  return old && !takesEveryFile(after) ? withExtension(stem, after) : name
}

/** How much of a proposed name is selected at first: all but the extension. */
export const stemLength = (name: string) => {
  const dot = name.lastIndexOf('.')
  return dot > 0 ? dot : name.length
}
