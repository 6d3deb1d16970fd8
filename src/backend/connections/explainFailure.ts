import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { type ConnectionSecrets, completeSecrets } from '@/shared/connections/connectionSecrets'
import { NO_ANSWER } from '@/shared/connections/noAnswer'
import type { ConnectionStore } from './connectionStore'

/** What the clients of the servers say in their own words, and what a person can do about it. */
const advice: [RegExp, string][] = [
  [NO_ANSWER.refused, 'Nothing answers there. Is the server running, and are the host and the port right?'],
  [NO_ANSWER.unknownHost, 'No server has this name. Check its spelling and your network.'],
  [
    NO_ANSWER.silence,
    'The server gives no answer. Check the host and the port, and whether a firewall or a VPN is in the way.',
  ],
  [
    /socket hang up|terminated unexpectedly|server closed the connection|NJS-500|Received unexpected \w+ message/,
    'Something else may answer there. Check the port and the kind of database.',
  ],
  [
    /not support (SSL|secure) connection/,
    'To connect without encryption, switch "Encrypt Connection (TLS)" off.',
  ],
  [
    /self[- ]signed certificate|unable to (verify the first|get (local )?issuer) certificate/,
    'If you trust this server, switch "Trust server certificate" on.',
  ],
]

const adviseOnFailure = (error: string): string | undefined =>
  advice.find(([pattern]) => pattern.test(error))?.[1]

/** The source's own message, and in a second line what the user can do, where that is known. */
export const explainFailure = async (
  connections: ConnectionStore,
  connectionId: string | undefined,
  error: string,
  given: ConnectionSecrets = {},
): Promise<string> => {
  const lost = connectionId && (await findLostSecret(connections, connectionId, given))
  const help = lost
    ? `The saved ${lost} can't be read any more. Edit the connection and enter it again.`
    : adviseOnFailure(error)
  return help ? `${error}\n${help}` : error
}

/**
 * A source that gets no password tells only that it wants one. Where one was saved and can't be read (another
 * computer, another keychain), the user should know.
 */
const findLostSecret = async (
  connections: ConnectionStore,
  connectionId: string,
  given: ConnectionSecrets,
): Promise<string | null> => {
  const profile = await connections.get(connectionId)
  if (!profile) return null
  const stored = await connections.getSecrets(connectionId)
  return nameMissingSecret(profile, completeSecrets(given, stored))
}

const nameMissingSecret = (
  { hasStoredPassword, sshTunnel }: ConnectionProfile,
  { password, sshPassword, sshPassphrase }: ConnectionSecrets,
): string | null => {
  if (hasStoredPassword && password === undefined) return 'password'
  if (sshTunnel?.hasStoredPassword && sshPassword === undefined) return 'SSH password'
  if (sshTunnel?.hasStoredPassphrase && sshPassphrase === undefined) return 'passphrase of the SSH key'
  return null
}
