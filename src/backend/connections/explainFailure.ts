import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import type { ConnectionStore } from './connectionStore'

/**
 * A source that gets no password tells only that it wants one. Where one was saved and can't be read (another
 * computer, another keychain), the user learns what to do.
 */
export async function explainFailure(
  connections: ConnectionStore,
  connectionId: string,
  error: string,
  given: ConnectionSecrets = {},
): Promise<string> {
  const profile = await connections.get(connectionId)
  const stored = await connections.getSecrets(connectionId)
  const lost =
    profile &&
    findLostSecret(profile, {
      password: given.password ?? stored.password,
      sshPassword: given.sshPassword ?? stored.sshPassword,
      sshPassphrase: given.sshPassphrase ?? stored.sshPassphrase,
    })
  return lost
    ? `${error}\nThe saved ${lost} can't be read any more. Edit the connection and enter it again.`
    : error
}

const findLostSecret = (
  { hasStoredPassword, sshTunnel }: ConnectionProfile,
  { password, sshPassword, sshPassphrase }: ConnectionSecrets,
): string | null => {
  if (hasStoredPassword && password === undefined) return 'password'
  if (sshTunnel?.hasStoredPassword && sshPassword === undefined) return 'SSH password'
  if (sshTunnel?.hasStoredPassphrase && sshPassphrase === undefined) return 'passphrase of the SSH key'
  return null
}
