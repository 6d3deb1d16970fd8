import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import { getStorageDir } from '@/backend/stores/storageDir'

/** The folder of the sample files. It is made when missing. */
export const getSamplesDir = (): string => {
  const folder = join(getStorageDir(), 'samples')
  mkdirSync(folder, { recursive: true })
  return folder
}
