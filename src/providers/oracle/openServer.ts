/*
 * Signs in to an Oracle server, directly or through an SSH tunnel. The route comes first and
 * yields the connect string, which the caller's function then gets with the login. The result ties
 * both together, so that one call closes them in turn.
 */
import { refuseEntraSignIn } from '@/providers/common/refuseEntraSignIn'
import { openTunnel } from '@/providers/sshTunnel/openTunnel'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { buildConnectString, DEFAULT_PORT, isConnectString } from './buildConnectString'
import type { SignIn } from './client/serverSession'

type Source = Omit<ConnectionProfileInput, keyof ConnectionSecrets>

const openRoute = async (
  source: Source,
  secrets: ConnectionSecrets,
): Promise<{ connectString: string; close(): void }> => {
  // The empty close lets the caller end either kind of route in the same way.
  if (!source.sshTunnel?.enabled) return { connectString: buildConnectString(source), close: () => {} }
  if (isConnectString(source.host)) {
    throw new Error('An SSH tunnel needs the server’s host, port and service name in fields of their own.')
  }
  const { host, port, close } = await openTunnel(source, secrets, DEFAULT_PORT)
  return { connectString: buildConnectString({ host, port, database: source.database }), close }
}

/** Opens a session or a pool of them; the way to the server closes with it. */
export const openServer = async <Opened extends { close(): Promise<void> }>(
  source: Source,
  secrets: ConnectionSecrets,
  open: (signIn: SignIn) => Promise<Opened>,
): Promise<{ opened: Opened; close(): Promise<void> }> => {
  // Comes before the route, so that a refused sign-in leaves no tunnel behind.
  refuseEntraSignIn(source, 'Oracle')
  const { connectString, close } = await openRoute(source, secrets)
  try {
    const opened = await open({ user: source.username, password: secrets.password, connectString })
    return {
      opened,
      // The session goes first, as its logoff still has to travel through the tunnel.
      close: async () => {
        await opened.close()
        close()
      },
    }
  } catch (error) {
    // After a failure the caller gets nothing to close, so the route must end here.
    close()
    throw error
  }
}
