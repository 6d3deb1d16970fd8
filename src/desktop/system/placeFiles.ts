import { posix } from 'node:path'

/** Reads lines such as `XDG_DESKTOP_DIR="$HOME/Schreibtisch"` from `user-dirs.dirs`. */
export const parseUserFolders = (text: string, home: string): Map<string, string> => {
  const folders = new Map<string, string>()
  for (const [, variable = '', value = ''] of text.matchAll(/^\s*(XDG_\w+_DIR)="(.*)"/gm)) {
    const path = value.replace(/\\(.)/g, '$1').replace(/^\$HOME(?=\/|$)/, () => home)
    if (posix.isAbsolute(path)) folders.set(variable, posix.resolve(path))
  }
  return folders
}

/** The mounted volumes that a user would look for, from the text of `/proc/self/mounts`. */
export const parseMounts = (text: string): string[] => {
  const paths = text.split('\n').map((line) => {
    const path = line.split(' ')[1] ?? ''
    return path.replace(/\\([0-7]{3})/g, (_, octal) => String.fromCharCode(Number.parseInt(octal, 8)))
  })
  return [...new Set(paths)].filter((path) => /^\/(media|mnt|run\/media)\/./.test(path))
}
