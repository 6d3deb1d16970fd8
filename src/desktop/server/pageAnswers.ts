import { randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { PAGE_KEY } from '@/bridge/protocol'
import type { Access } from './access'
import type { Opening } from './opening'
import { readPageFile, withStyleNonce } from './pageFile'
import { type ServedFile, sendFile, sendLine, sendToPage, setSecurityHeaders } from './respond'

/** While the page is being worked on, a development server answers in place of the built files. */
const readFromDevServer = async (devServer: string, request: IncomingMessage): Promise<ServedFile | null> => {
  // By what is accepted it tells a style sheet from a module that brings one.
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
