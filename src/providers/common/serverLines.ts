import { Socket } from 'node:net'

/** Silence after which the system asks whether the other end is still there; it gives up soon after. */
const KEEPALIVE_MS = 30_000

/** How long a server may take to end the queries that it was told to stop. */
const PATIENCE_MS = 3000

/** The network connections of one pool to its server. */
export class ServerLines {
  private readonly sockets = new Set<Socket>()

  /** Returns a socket that is still to be connected. */
  create(): Socket {
    const socket = new Socket().setNoDelay(true).setKeepAlive(true, KEEPALIVE_MS)
    this.sockets.add(socket)
    socket.once('close', () => this.sockets.delete(socket))
    return socket
  }

  /** Waits for the pool to end, and closes the sockets if the server doesn't answer in time. */
  async endWith(ending: Promise<unknown>): Promise<void> {
    const patience = setTimeout(() => {
      for (const socket of this.sockets) socket.destroy()
    }, PATIENCE_MS)
    await ending.catch(() => {})
    clearTimeout(patience)
  }
}
