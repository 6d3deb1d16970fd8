import { constants, copyFileSync, existsSync, readdirSync, readFileSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { replaceFileSync } from '@/backend/stores/replaceFileSync'
import { findAppFolder } from '@/desktop/system/appFolder'
import { makeFolder } from '@/desktop/system/durableFolder'
import { APP_BRANDING } from '@/shared/app/branding'

/** Returns whether the file was copied. An existing one stays, and a failure leaves nothing behind. */
const copyMissingFile = (source: string, target: string): boolean => {
  if (existsSync(target) || !existsSync(source)) return false
  try {
    makeFolder(dirname(target))
    copyFileSync(source, target, constants.COPYFILE_EXCL)
    return true
  } catch {
    return false
  }
}

/**
 * Notes each copied file in `copied`, as `relPrefix` and its path below the folder. `known` are the files that were
 * here at an earlier start: one that is missing now was deleted by the user, and stays away.
 */
const copyMissingTree = (
  srcDir: string,
  destDir: string,
  relPrefix: string,
  copied: string[],
  known: Set<string>,
): void => {
  for (const entry of listFolder(srcDir)) {
    const [source, target] = [join(srcDir, entry.name), join(destDir, entry.name)]
    const name = `${relPrefix}/${entry.name}`
    if (entry.isDirectory()) copyMissingTree(source, target, name, copied, known)
    else if (entry.isFile() && !known.has(name)) {
      if (copyMissingFile(source, target)) copied.push(name)
      if (existsSync(target)) known.add(name)
    }
  }
}

const listFolder = (path: string) => {
  try {
    return readdirSync(path, { withFileTypes: true })
  } catch {
    return []
  }
}

/** The folders of earlier products. If several have the same file, the first one counts. */
const LEGACY_APP_DIRS = [
  'Kelmora',
  'kelmora',
  'Ombrith',
  'ombrith',
  'Fenwyx',
  'fenwyx',
  'Vorlund',
  'vorlund',
  'brackwell',
  'Brackwell',
]

const MIGRATABLE_FILES = [
  'connections.json',
  'secrets.json',
  'saved-queries.json',
  'saved-insights.json',
  'ai-config.json',
]

const MIGRATABLE_SUBDIRS = ['worksheets']

/** Lists the files of those folders that need not be brought along again. */
const KNOWN_FILES = 'brought-along.json'

const readKnownFiles = (target: string): Set<string> => {
  try {
    return new Set(JSON.parse(readFileSync(join(target, KNOWN_FILES), 'utf8')))
  } catch {
    return new Set()
  }
}

/** Brings along what earlier products kept and the data directory lacks. It must run before any store reads. */
export const migrateLegacyUserData = (): string[] => {
  try {
    const appFolder = findAppFolder(process.env, process.platform)
    return migrateLegacyUserDataFromPaths(dirname(appFolder), appFolder)
  } catch {
    return []
  }
}

/** Returns the copied files, named from the data directory with "/". */
export const migrateLegacyUserDataFromPaths = (
  appDataDir: string,
  currentUserDataDir: string,
  namespace: string = APP_BRANDING.storageNamespace,
): string[] => {
  const target = resolve(currentUserDataDir, namespace)
  const copied: string[] = []
  const known = readKnownFiles(target)
  const knownBefore = known.size
  for (const folder of LEGACY_APP_DIRS) {
    const source = resolve(appDataDir, folder, namespace)
    if (source === target || !existsSync(source)) continue
    for (const name of MIGRATABLE_FILES) {
      if (copyMissingFile(join(source, name), join(target, name))) copied.push(name)
    }
    for (const name of MIGRATABLE_SUBDIRS) {
      copyMissingTree(join(source, name), join(target, name), name, copied, known)
    }
  }
  if (known.size > knownBefore) replaceFileSync(join(target, KNOWN_FILES), JSON.stringify([...known]))
  return copied
}
