/*
 * Turns upgrade requests of the page server into web sockets and keeps the set of connected
 * clients. Each request is checked before the handshake: a refused one gets a plain 403 on the raw
 * connection, an admitted one goes to the `ws` library and is wrapped in a client. The client
 * answers requests and is in the set before `onConnect` hears of it, and it leaves the set before
 * `onDisconnect` does.
 */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { setTimeout as sleep } from 'node:timers/promises'
import { PAGE_KEY, SOCKET_PATH } from '@/bridge/protocol'
import type { Access } from './access'
import { answerRequests, type RequestHandler } from './answerRequests'
import { createPageClient, type PageClient } from './pageClient'

export interface PageSocketsOptions {
  onRequest: RequestHandler
  onConnect(client: PageClient): void
  onDisconnect(client: PageClient): void
}

/** The browser's launch comes first. The library then loads while the browser starts. */
const LAUNCH_FIRST_MS = 50

const loadServer = async () => {
  await sleep(LAUNCH_FIRST_MS)
  const { WebSocketServer } = await import('ws')
  return new WebSocketServer({ noServer: true, perMessageDeflate: false, maxPayload: 512 * 1024 * 1024 })
}

/** The connected pages. */
export class PageSockets {
  readonly clients = new Set<PageClient>()
  /**
   * Loading starts with the object, so upgrades that arrive early wait for this one promise.
   */
  private readonly server = loadServer()

  constructor(
    private readonly access: Access,
    private readonly options: PageSocketsOptions,
  ) {}

  async accept(request: IncomingMessage, connection: Duplex, head: Buffer): Promise<void> {
    // Must come before the first `await`: Node leaves an upgraded connection without an error
    // listener, and an unhandled `error` event would end the program.
    connection.on('error', () => connection.destroy())
    const url = this.access.addressOf(request)
    // All four must hold. An address that can't be read gives no path and so fails at the first.
    const isAllowed =
      url?.pathname === SOCKET_PATH &&
      this.access.isPageKey(url.searchParams.get(PAGE_KEY)) &&
      request.headers.origin === this.access.origin &&
      this.access.hasCookie(request)
    if (!isAllowed) {
      refuse(connection)
      return
    }
    const { onRequest, onConnect, onDisconnect } = this.options
    const server = await this.server
    server.handleUpgrade(request, connection, head, (socket) => {
      const client = createPageClient(socket)
      // What breaks a connection also closes it, and that is all that matters here.
      socket.on('error', () => {})
      socket.on('close', () => {
        this.clients.delete(client)
        onDisconnect(client)
      })
      answerRequests(socket, client, onRequest)
      this.clients.add(client)
      onConnect(client)
    })
  }

  /**
   * Ends sockets without a closing handshake, so an unresponsive page can't delay the end. Their
   * `close` handlers still run.
   */
  async close(): Promise<void> {
    for (const socket of (await this.server).clients) socket.terminate()
  }
}

const refuse = (connection: Duplex): void => {
  // Destroys only after the answer is written out; otherwise the browser might never get the 403.
  connection.once('finish', () => connection.destroy())
  connection.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\nContent-Length: 0\r\n\r\n')
}
