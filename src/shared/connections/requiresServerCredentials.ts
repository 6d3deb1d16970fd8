import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { ConnectionProfile, SshTunnelConfig } from './connectionProfile'

/**
 * An absent text counts as blank, through the default.
 */
const isBlank = (text = '') => text.trim() === ''

const canOpenTunnel = (tunnel: SshTunnelConfig) =>
  !isBlank(tunnel.username) && (tunnel.hasStoredPassword || !isBlank(tunnel.privateKeyPath))

/** Whether the user must sign in before the profile can connect. */
export const requiresServerCredentials = (profile: ConnectionProfile): boolean => {
  if (isFileBasedDataSource(profile.type)) return false
  // Must come before the look at `authMode`, because the tunnel has a sign-in of its own: under
  // 'os_integrated', a tunnel with neither password nor key still gives true.
  if (profile.sshTunnel && !canOpenTunnel(profile.sshTunnel)) return true
  if (profile.authMode === 'none' || profile.authMode === 'os_integrated') return false
  return isBlank(profile.username) || !profile.hasStoredPassword
}
