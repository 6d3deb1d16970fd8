/*
 * Gathers the places where a file dialog can begin: the home folder, the user folders that exist,
 * and the drives or mounted volumes. User folders and drives are looked up at the same time, each
 * by the means of the platform. A settings or mounts file that can't be read counts as empty, so a
 * failure there shortens the list instead of rejecting it.
 */
import { readdir, readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { basename, join, posix } from 'node:path'
import type { Place } from '@/bridge/shell'
import { findKind } from './findKind'

/** Reads lines such as `XDG_DESKTOP_DIR="$HOME/Schreibtisch"` from `user-dirs.dirs`. */
export const parseUserFolders = (text: string, home: string): Map<string, string> => {
  const folders = new Map<string, string>()
  // A line that starts with `#` doesn't match. `.*` runs to the last quote of the line, so escaped
  // quotes stay within the value.
  for (const [, variable = '', value = ''] of text.matchAll(/^\s*(XDG_\w+_DIR)="(.*)"/gm)) {
    // With the home `/home/ada`, `$HOME/b` becomes `/home/ada/b`, while `$HOMER` is left alone.
    // The replacement is a function because `$` has a meaning of its own in a replacement text.
    const path = value.replace(/\\(.)/g, '$1').replace(/^\$HOME(?=\/|$)/, () => home)
    // `resolve` also drops a closing slash, so that `$HOME/` equals the home folder when the two
    // are compared later.
    if (posix.isAbsolute(path)) folders.set(variable, posix.resolve(path))
  }
  return folders
}

/** The mounted volumes that a user would look for, from the text of `/proc/self/mounts`. */
export const parseMounts = (text: string): string[] => {
  const paths = text.split('\n').map((line) => {
    // The second field is the mount point; an empty line gives an empty path, which the filter
    // below drops.
    const path = line.split(' ')[1] ?? ''
    return path.replace(/\\([0-7]{3})/g, (_, octal) => String.fromCharCode(Number.parseInt(octal, 8)))
  })
  // Something must follow the slash: `/mnt/x` is kept, `/mnt` is not.
  return [...new Set(paths)].filter((path) => /^\/(media|mnt|run\/media)\/./.test(path))
}

/**
 * `name` is both the label shown and the name of the folder looked for in the home folder or in
 * OneDrive.
 */
const USER_FOLDERS = [
  { kind: 'desktop', name: 'Desktop', variable: 'XDG_DESKTOP_DIR' },
  { kind: 'documents', name: 'Documents', variable: 'XDG_DOCUMENTS_DIR' },
  { kind: 'downloads', name: 'Downloads', variable: 'XDG_DOWNLOAD_DIR' },
] as const

const DRIVE_LETTERS = 'CDEFGHIJKLMNOPQRSTUVWXYZ'
/** A network drive that is out of reach would hold up the whole list. */
const DRIVE_ANSWERS_WITHIN_MS = 1000

/** Where a file dialog can begin: the user's own folders, then the drives. */
export const listPlaces = async (): Promise<Place[]> => {
  const home = homedir()
  const [userFolders, drives] = await Promise.all([listUserFolders(home), listDrives()])
  return [{ name: 'Home', path: home, kind: 'home' }, ...userFolders, ...drives]
}

const listUserFolders = async (home: string): Promise<Place[]> => {
  // `||` rather than `??`, so that an empty variable falls back to `.config` as well.
  const settings = join(process.env.XDG_CONFIG_HOME || join(home, '.config'), 'user-dirs.dirs')
  const chosen = parseUserFolders(await readFile(settings, 'utf8').catch(() => ''), home)
  const { OneDrive } = process.env

  const found = await Promise.all(
    USER_FOLDERS.map(async ({ kind, name, variable }): Promise<Place[]> => {
      // The user's setting comes first, then OneDrive. If the result is no folder, the one of that
      // name in the home folder is tried.
      const moved = chosen.get(variable) ?? (OneDrive && join(OneDrive, name))
      const path = moved && (await findKind(moved)) === 'folder' ? moved : join(home, name)
      // Somebody who wants no such folder points it at the home folder.
      return path !== home && (await findKind(path)) === 'folder' ? [{ name, path, kind }] : []
    }),
  )
  return found.flat()
}

const listDrives = async (): Promise<Place[]> => {
  if (process.platform === 'win32') return listDriveLetters()
  if (process.platform === 'darwin') {
    const volumes = await readdir('/Volumes').catch(() => [])
    return volumes.map((name) => ({ name, path: `/Volumes/${name}`, kind: 'drive' }))
  }
  const mounts = parseMounts(await readFile('/proc/self/mounts', 'utf8').catch(() => ''))
  return [
    { name: 'File system', path: '/', kind: 'drive' },
    ...mounts.map((path): Place => ({ name: basename(path), path, kind: 'drive' })),
  ]
}

const listDriveLetters = async (): Promise<Place[]> => {
  const found = await Promise.all(
    Array.from(DRIVE_LETTERS, async (letter): Promise<Place[]> => {
      // The backslash matters: a bare `D:` would mean the current folder of that drive.
      const path = `${letter}:\\`
      const late = new Promise((resolve) => setTimeout(resolve, DRIVE_ANSWERS_WITHIN_MS).unref())
      // `late` yields undefined, which drops the letter. The letters are tried together, so silent
      // drives cost about a second in all, not a second each.
      const kind = await Promise.race([findKind(path), late])
      return kind === 'folder' ? [{ name: `${letter}:`, path, kind: 'drive' }] : []
    }),
  )
  return found.flat()
}
