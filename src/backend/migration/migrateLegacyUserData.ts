import { constants, copyFileSync, existsSync, mkdirSync, readdirSync } from 'node:fs'
import { dirname, join, resolve } from 'node:path'
import { findAppFolder } from '@/desktop/system/appFolder'
import { APP_BRANDING } from '@/shared/app/branding'

/** Returns whether the file was copied. An existing one stays, and a failure leaves nothing behind. */
const copyMissingFile = (source: string, target: string): boolean => {
  if (existsSync(target) || !existsSync(source)) return false
  try {
    mkdirSync(dirname(target), { recursive: true, mode: 0o700 })
    copyFileSync(source, target, constants.COPYFILE_EXCL)
    return true
  } catch {
    return false
  }
}

/** Notes each copied file in `copied`, as `relPrefix` and its path below the folder. */
const copyMissingTree = (srcDir: string, destDir: string, relPrefix: string, copied: string[]): void => {
  for (const entry of listFolder(srcDir)) {
    const [source, target] = [join(srcDir, entry.name), join(destDir, entry.name)]
    const name = `${relPrefix}/${entry.name}`
    if (entry.isDirectory()) copyMissingTree(source, target, name, copied)
    else if (entry.isFile() && copyMissingFile(source, target)) copied.push(name)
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
  for (const folder of LEGACY_APP_DIRS) {
    const source = resolve(appDataDir, folder, namespace)
    if (source === target || !existsSync(source)) continue
    for (const name of MIGRATABLE_FILES) {
      if (copyMissingFile(join(source, name), join(target, name))) copied.push(name)
    }
    for (const name of MIGRATABLE_SUBDIRS) {
      copyMissingTree(join(source, name), join(target, name), name, copied)
    }
  }
  return copied
}
