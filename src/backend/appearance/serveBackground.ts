/*
 * Answers a request for a custom background with the stored JPEG, or with null when the path or
 * the id leads to no file.
 */
import { readFile } from 'node:fs/promises'
import type { ServedFile } from '@/desktop/server/respond'
import { BACKGROUND_PATH } from '@/shared/appearance/backgroundAddress'
import type { BackgroundStore } from './backgroundStore'

/** Returns the file for `tessarel-bg://custom/<id>.jpg`. Null and errors become a 404. */
export const serveBackground = async (store: BackgroundStore, url: URL): Promise<ServedFile | null> => {
  if (!url.pathname.startsWith(BACKGROUND_PATH)) return null
  // Decoded before the store sees it, so an encoded slash arrives there as a slash.
  const name = decodeURIComponent(url.pathname.slice(BACKGROUND_PATH.length)).replace(/^\/+/, '')
  const path = store.resolveAssetFilePath(name.replace(/\.jpg$/i, ''))
  if (!path) return null
  return {
    bytes: await readFile(path),
    contentType: 'image/jpeg',
    cacheControl: 'public, max-age=31536000, immutable',
  }
}
