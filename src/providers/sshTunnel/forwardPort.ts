import { createServer, type Socket } from 'node:net'
import { pipeline } from 'node:stream'
import type { SshTunnelInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { connectSsh } from './connectSsh'
import { listenLocally } from './listenLocally'
import { SshSession } from './sshSession'

/** Opens a local port. The SSH server passes its connections on to the given host and port. */
export const forwardPort = async (
  tunnel: SshTunnelInput,
  secrets: ConnectionSecrets,
  host: string,
  port: number,
) => {
  const session = new SshSession(() => connectSsh(tunnel, secrets))
  try {
    // Shows at once whether the server can be reached. The first connection then uses this channel.
    let firstChannel = [await session.openChannel(host, port)]

    const carry = async (socket: Socket) => {
      const [ready] = firstChannel
      firstChannel = []
      const channel = ready?.writable ? ready : await session.openChannel(host, port)
      pipeline(socket, channel, socket, () => {})
    }
    const server = createServer({ allowHalfOpen: true }, (socket) => {
      socket.on('error', () => {})
      carry(socket).catch(() => socket.destroy())
    })
    const close = () => {
      server.close()
      session.end()
    }
    return { port: await listenLocally(server), close }
  } catch (error) {
    session.end()
    throw error
  }
}
