/*
 * Prepares an Oracle sign-in for the shared openServer, which calls back with the host and port to
 * use and later to close what was opened.
 */
import { openServer, type ServerSource } from '@/providers/common/openServer'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { buildConnectString, DEFAULT_PORT, isConnectString } from './buildConnectString'
import type { SignIn } from './client/serverSession'

/** Opens a session or a pool of them; the way to the server closes with it. */
export const openOracle = async <Opened extends { close(): Promise<void> }>(
  source: ServerSource,
  secrets: ConnectionSecrets,
  open: (signIn: SignIn) => Promise<Opened>,
  signal?: AbortSignal,
) => {
  const hasTunnel = source.sshTunnel?.enabled
  // A tunnel leads to one host and port, which can't be taken from a whole connect string.
  if (hasTunnel && isConnectString(source.host)) {
    throw new Error('An SSH tunnel needs the server’s host, port and service name in fields of their own.')
  }
  return openServer(
    source,
    secrets,
    {
      label: 'Oracle',
      defaultPort: DEFAULT_PORT,
      open: async ({ host, port }) => {
        // With a tunnel, the given host and port replace the source's, and its service name stays.
        // Without one, the source's host may be a whole connect string.
        const connectString = buildConnectString(hasTunnel ? { ...source, host, port } : source)
        return { opened: await open({ user: source.username, password: secrets.password, connectString }) }
      },
      close: ({ opened }) => opened.close(),
    },
    signal,
  )
}
