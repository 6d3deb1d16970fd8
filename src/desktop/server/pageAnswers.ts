import { randomBytes } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { extname, join } from 'node:path'
import { PAGE_KEY } from '@/bridge/protocol'
import type { Access } from './access'
import type { Opening } from './opening'
import { type ServedFile, sendFile, sendLine, sendToPage, setSecurityHeaders } from './respond'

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

/** No name begins with a dot and none holds a separator, so no path leads out of the page's folder. */
const PLAIN_PATH = /^(\/[\w-][\w.-]*)+$/

const readPageFile = async (pageFolder: string, pathname: string): Promise<ServedFile | null> => {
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
const withStyleNonce = (file: ServedFile, styleNonce: string): ServedFile =>
  file.contentType.startsWith('text/html')
    ? { ...file, bytes: Buffer.from(Buffer.from(file.bytes).toString().replace('STYLE_NONCE', styleNonce)) }
    : file

/** While the page is being worked on, a development server answers in place of the built files. */
const readFromDevServer = async (devServer: string, request: IncomingMessage): Promise<ServedFile | null> => {
  // The accepted types tell the server whether the page wants a style sheet or a module that contains one.
  const reply = await fetch(new URL(request.url ?? '/', devServer), {
    headers: { accept: request.headers.accept ?? '*/*' },
  })
  if (!reply.ok) return null
  return {
    bytes: new Uint8Array(await reply.arrayBuffer()),
    contentType: reply.headers.get('content-type') ?? 'application/octet-stream',
    cacheControl: 'no-store',
  }
}

interface PageAnswersOptions {
  access: Access
  opening: Opening
  pageFolder: string
  devServer?: string
  serveFile?(url: URL): Promise<ServedFile | null>
}

export const answerPage = async (
  { access, opening, pageFolder, devServer, serveFile }: PageAnswersOptions,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> => {
  // A development server puts its own scripts and styles into the page.
  const styleNonce = randomBytes(16).toString('base64')
  if (!devServer) setSecurityHeaders(response, access.host, styleNonce)
  const url = access.addressOf(request)
  if (!url) return sendLine(response, 403)
  if (request.method !== 'GET' && request.method !== 'HEAD') return sendLine(response, 405)
  if (url.pathname === '/opening') return opening.hold(response)
  if (url.pathname === '/' && access.isPageKey(url.searchParams.get('key'))) {
    const { name, value } = access.cookie
    return sendToPage(response, {
      Location: `/#${PAGE_KEY}=${access.pageKey}`,
      'Set-Cookie': `${name}=${value}; Path=/; HttpOnly; SameSite=Strict`,
    })
  }
  if (!access.hasCookie(request)) return sendLine(response, 403, NO_SECRET)
  try {
    const file =
      (await serveFile?.(url)) ??
      (devServer ? await readFromDevServer(devServer, request) : await readPageFile(pageFolder, url.pathname))
    if (file) return sendFile(response, withStyleNonce(file, styleNonce))
  } catch {
    // A file that can't be read is a file that isn't there.
  }
  sendLine(response, 404, 'Not Found')
}

const NO_SECRET = 'This address is closed. Open the one that the program printed at its latest start.'
