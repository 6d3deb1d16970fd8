import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findAppFolder } from '@/desktop/system/appFolder'
import { makeFolder } from '@/desktop/system/durableFolder'
import { APP_BRANDING } from '@/shared/app/branding'

/** The folder of everything that the program keeps. It is made when missing. */
export const getStorageDir = (): string => {
  const folder = findStorageDir()
  makeFolder(folder)
  return folder
}

export const findStorageDir = (): string => {
  try {
    return join(findAppFolder(process.env, process.platform), APP_BRANDING.storageNamespace)
  } catch {
    return join(tmpdir(), `${APP_BRANDING.storageNamespace}-runtime`)
  }
}
