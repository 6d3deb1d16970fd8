import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { isPort } from '@/shared/connections/isPort'

/** What a database client connects to. */
export interface ServerRoute {
  host: string
  port: number
  /** The name to expect in the server's certificate, also at the end of a tunnel. */
  serverName: string
  /** Call it after the last connection has ended. Never fails. */
  close(): void
}

/** Returns the way to the profile's server: direct, or through its SSH tunnel. */
export const openTunnel = async (
  { host, port, sshTunnel }: Pick<ConnectionProfileInput, 'host' | 'port' | 'sshTunnel'>,
  secrets: ConnectionSecrets,
  defaultPort: number,
): Promise<ServerRoute> => {
  const serverName = host?.trim() || 'localhost'
  const serverPort = port || defaultPort
  // Not every client turns it away: one would try for ever.
  if (!isPort(serverPort)) throw new Error(`${serverPort} is no port: ports go from 1 to 65535.`)
  if (!sshTunnel?.enabled) return { host: serverName, port: serverPort, serverName, close: () => {} }

  const { forwardPort } = await import('./forwardPort')
  const forwarded = await forwardPort(sshTunnel, secrets, serverName, serverPort)
  return { host: '127.0.0.1', serverName, ...forwarded }
}
