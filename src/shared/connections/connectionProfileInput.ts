import type { ConnectionProfile, SshTunnelConfig } from './connectionProfile'
import type { ConnectionSecrets } from './connectionSecrets'

/**
 * What a save or a test receives. An absent secret keeps the stored one, an empty one clears it.
 * `createdAt` and `updatedAt` are ignored.
 */
export type ConnectionProfileInput = Pick<ConnectionProfile, 'name' | 'type'> &
  Partial<Omit<ConnectionProfile, 'sshTunnel'>> &
  ConnectionSecrets & { sshTunnel?: SshTunnelInput }

export type SshTunnelInput = Omit<SshTunnelConfig, 'hasStoredPassword' | 'hasStoredPassphrase'> &
  Partial<SshTunnelConfig>
