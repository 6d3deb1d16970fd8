import type { ConnectionProfile, SshTunnelConfig } from './connectionProfile'
import type { ConnectionSecrets } from './connectionSecrets'

/** What a save or a test receives. An absent secret keeps the stored one, an empty one clears it. */
export type ConnectionProfileInput = Pick<ConnectionProfile, 'name' | 'type'> &
  Partial<Omit<ConnectionProfile, 'sshTunnel' | 'createdAt' | 'updatedAt'>> &
  ConnectionSecrets & { sshTunnel?: SshTunnelInput }

export interface SshTunnelInput
  extends Omit<SshTunnelConfig, 'enabled' | 'hasStoredPassword' | 'hasStoredPassphrase'> {
  /** False is the same as no tunnel. */
  enabled: boolean
  hasStoredPassword?: boolean
  hasStoredPassphrase?: boolean
}
