import type { ServerResponse } from 'node:http'
import { STREET_TILES_ORIGIN } from '@/shared/insights/streetTiles'

export interface ServedFile {
  bytes: Uint8Array
  contentType: string
  cacheControl: string
}

export const sendFile = (
  response: ServerResponse,
  { bytes, contentType, cacheControl }: ServedFile,
): void => {
  response.writeHead(200, {
    'Content-Type': contentType,
    'Content-Length': bytes.length,
    'Cache-Control': cacheControl,
  })
  response.end(bytes)
}

export const sendLine = (response: ServerResponse, status: number, line = ''): void => {
  response.writeHead(status, { 'Content-Type': 'text/plain; charset=utf-8', 'Cache-Control': 'no-store' })
  response.end(line)
}

export const sendToPage = (response: ServerResponse, headers: Record<string, string> = {}): void => {
  response.writeHead(303, { Location: '/', 'Cache-Control': 'no-store', ...headers })
  response.end()
}

/** The style sheets that the page's code writes itself must carry the nonce, which is new with every answer. */
export const setSecurityHeaders = (response: ServerResponse, host: string, styleNonce: string): void => {
  const policy = [
    "default-src 'none'",
    "script-src 'self'",
    `style-src 'self' 'nonce-${styleNonce}'`,
    "font-src 'self'",
    "worker-src 'self'",
    "img-src 'self' data: blob:",
    `connect-src 'self' ws://${host} ${STREET_TILES_ORIGIN}`,
    "frame-ancestors 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ]
  response.setHeader('Content-Security-Policy', policy.join('; '))
  response.setHeader('X-Content-Type-Options', 'nosniff')
  response.setHeader('Referrer-Policy', 'no-referrer')
  // Pages on other ports of this machine count as the same site, so they would send our cookie.
  response.setHeader('Cross-Origin-Resource-Policy', 'same-origin')
}
