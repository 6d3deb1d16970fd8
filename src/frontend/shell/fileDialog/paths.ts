interface Crumb {
  name: string
  path: string
}

const drive = /^[a-z]:\\?/i
const share = /^\\\\[^\\]+\\[^\\]+\\?/

export const isWindowsPath = (path: string) => drive.test(path) || path.startsWith('\\\\')

export const isAbsolutePath = (path: string) => path.startsWith('/') || isWindowsPath(path)

/** The top of the file system, then each folder on the way to the path. */
export const crumbsOf = (path: string): [Crumb, ...Crumb[]] => {
  const windows = isWindowsPath(path)
  const separator = windows ? '\\' : '/'
  const top = (windows && (share.exec(path) ?? drive.exec(path))?.[0]) || separator
  const root = top.endsWith(separator) ? top : top + separator
  const names = path.slice(top.length).split(separator).filter(Boolean)
  return [
    { name: windows ? root.slice(0, -1) : root, path: root },
    ...names.map((name, at) => ({ name, path: root + names.slice(0, at + 1).join(separator) })),
  ]
}

/** Null at the top. */
export const parentOf = (path: string) => crumbsOf(path).at(-2)?.path ?? null

export const nameOf = (path: string) => crumbsOf(path).at(-1)?.name ?? path

export const joinPath = (folder: string, name: string) => {
  const separator = isWindowsPath(folder) ? '\\' : '/'
  return folder.endsWith(separator) ? folder + name : folder + separator + name
}

/** Whether a text typed or pasted into the list begins a path and is no name to look for. */
export const beginsPath = (text: string, folder: string) => {
  const start = text.trimStart().replace(/^["']/, '')
  return /^([/~]|file:\/)/.test(start) || (isWindowsPath(folder) && /^(\\|[a-z]:)/i.test(start))
}
