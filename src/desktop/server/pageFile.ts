import { readFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import type { ServedFile } from './respond'

/** No name begins with a dot and none holds a separator, so no path leads out of the page's folder. */
const PLAIN_PATH = /^(\/[\w-][\w.-]*)+$/

export const readPageFile = async (pageFolder: string, pathname: string): Promise<ServedFile | null> => {
  const path = pathname === '/' ? '/index.html' : pathname
  if (!PLAIN_PATH.test(path)) return null
  const bytes = await readFile(join(pageFolder, path)).catch(() => null)
  if (!bytes) return null
  return {
    bytes,
    contentType: CONTENT_TYPES[extname(path)] ?? 'application/octet-stream',
    // The build puts a hash of the content into the names below /assets/, and into no others.
    cacheControl: path.startsWith('/assets/') ? 'max-age=31536000, immutable' : 'no-store',
  }
}

/** Tells the page the nonce of its answer, at the place that `index.html` keeps for it. */
export const withStyleNonce = (file: ServedFile, styleNonce: string): ServedFile =>
  file.contentType.startsWith('text/html')
    ? { ...file, bytes: Buffer.from(Buffer.from(file.bytes).toString().replace('STYLE_NONCE', styleNonce)) }
    : file

const CONTENT_TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
}
