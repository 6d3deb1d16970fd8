import type { IncomingMessage } from 'node:http'
import type { ServedFile } from './respond'

/** While the page is being worked on, a development server answers in place of the built files. */
export const readFromDevServer = async (
  devServer: string,
  request: IncomingMessage,
): Promise<ServedFile | null> => {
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
