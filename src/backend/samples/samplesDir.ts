import { join } from 'node:path'
import { getStorageDir } from '@/backend/stores/storageDir'
import { makeFolder } from '@/desktop/system/durableFolder'

/** The folder of the sample files. It is made when missing. */
export const getSamplesDir = (): string => {
  const folder = join(getStorageDir(), 'samples')
  makeFolder(folder)
  return folder
}
