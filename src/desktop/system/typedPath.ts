import { posix, win32 } from 'node:path'
import { fileURLToPath } from 'node:url'

/** The absolute path that a typed or pasted text stands for, seen from `folder`. */
export const parseTypedPath = (
  typed: string,
  folder: string,
  home: string,
  platform: NodeJS.Platform,
): string => {
  const windows = platform === 'win32'
  const path = windows ? win32 : posix
  const text = unquote(typed.trim())

  if (/^file:\/\//i.test(text)) {
    try {
      return fileURLToPath(text, { windows })
    } catch {
      // The text is no address of a file on this system, so it's treated as an odd name.
    }
  }
  if (/^~(?=$|\/)/.test(text) || (windows && text.startsWith('~\\'))) {
    return path.resolve(path.join(home, text.slice(1)))
  }
  // A bare drive means its top, not the folder that was last current there.
  if (windows && /^[a-z]:$/i.test(text)) return `${text}\\`
  return path.resolve(folder, text)
}

const unquote = (text: string): string => {
  return /^(["']).+\1$/.test(text) ? text.slice(1, -1) : text
}
