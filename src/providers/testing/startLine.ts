import { connect as connectTo, createServer, type Socket } from 'node:net'
import { setTimeout } from 'node:timers/promises'
import { afterAll } from 'vitest'
import { listenLocally } from '@/providers/sshTunnel/listenLocally'
import type { TestServer } from './testServer'

/** A line to a server as it is in real networks: slow, or dead without a word. */
export const startLine = async <Server extends TestServer>(server: Server) => {
  const line = {
    /** Each way. */
    delayMs: 0,
    /** Whether new connections get through. */
    isOpen: true,
  }
  const ends = new Set<Socket>()
  const silent = new Set<Socket>()
  const carry = (from: Socket, to: Socket) => {
    ends.add(from)
    let last: Promise<unknown> = Promise.resolve()
    const send = (work: () => void) => {
      const arrives = setTimeout(line.delayMs)
      last = last.then(() => arrives).then(() => silent.has(from) || work())
    }
    from.on('data', (bytes) => send(() => to.write(bytes)))
    from.on('end', () => send(() => to.end()))
    from.on('close', () => ends.delete(from))
    from.on('error', () => {})
  }
  const proxy = createServer({ allowHalfOpen: true }, (near) => {
    const far = connectTo({ port: server.port, host: server.host, allowHalfOpen: true })
    carry(near, far)
    carry(far, near)
    if (!line.isOpen) silent.add(near).add(far)
  })
  afterAll(() => {
    proxy.close()
    for (const end of ends) end.destroy()
  })
  const port = await listenLocally(proxy)
  return {
    /** The server as it is reached over this line. */
    server: { ...server, port },
    line,
    /** Nothing more gets through on the connections that are open now, and neither end hears of it. */
    fallSilent: () => {
      for (const end of ends) silent.add(end)
    },
    /** Ends the connections that are open now, as a gateway does that restarts. */
    reset: () => {
      for (const end of ends) end.resetAndDestroy()
    },
  }
}
