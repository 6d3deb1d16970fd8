import { mkdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { getStorageDir } from '@/backend/stores/storageDir'

const UUID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/

/** The background images that the user brought along. */
export class BackgroundStore {
  /** The file of an image, or null for an id that names none. */
  resolveAssetFilePath(id: string): string | null {
    const name = id.toLowerCase()
    if (!UUID.test(name)) return null
    const folder = join(getStorageDir(), 'backgrounds')
    mkdirSync(folder, { recursive: true })
    const path = join(folder, `${name}.jpg`)
    return statSync(path, { throwIfNoEntry: false })?.isFile() ? path : null
  }
}
