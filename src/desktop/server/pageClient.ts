import type { WebSocket } from 'ws'
import type { EventMessage } from '@/bridge/protocol'

/** One connected page: the window's, or that of a browser on the same machine. */
export interface PageClient {
  readonly isOpen: boolean
  /** An event for a page that has gone is dropped. */
  send(event: string, payload?: unknown): void
}

export const createPageClient = (socket: WebSocket): PageClient => {
  const isOpen = () => socket.readyState === socket.OPEN
  return {
    get isOpen() {
      return isOpen()
    },
    send(event, payload) {
      if (isOpen()) socket.send(JSON.stringify({ event, payload } satisfies EventMessage))
    },
  }
}
