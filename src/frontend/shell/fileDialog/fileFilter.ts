import type { FileFilter } from '@/bridge/shell'

export const takesEveryFile = ({ extensions }: FileFilter) =>
  extensions.length === 0 || extensions.includes('*')

/** The extension of the filter that a name ends with, dot included, as the name writes it. */
export const extensionIn = (name: string, { extensions }: FileFilter) => {
  const lower = name.toLowerCase()
  const found = extensions.find((extension) => lower.endsWith(`.${extension.toLowerCase()}`))
  return found === undefined ? '' : name.slice(-found.length - 1)
}

export const fitsFilter = (name: string, filter: FileFilter | undefined) =>
  !filter || takesEveryFile(filter) || extensionIn(name, filter) !== ''
