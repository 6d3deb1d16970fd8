/*
 * Describes a saved connection and its optional SSH tunnel. Secrets appear only as flags that tell
 * whether one is stored. The tag and sign-in types are derived from the constant lists, so a value
 * added to a list joins its type as well.
 */
import type { DataSourceType } from '@/shared/data/dataSourceType'

export const VALID_ENVIRONMENT_TAGS = ['local', 'staging', 'production'] as const
export type EnvironmentTag = (typeof VALID_ENVIRONMENT_TAGS)[number]

export const VALID_AUTH_MODES = ['sql', 'entra_mfa', 'os_integrated', 'none'] as const
export type AuthMode = (typeof VALID_AUTH_MODES)[number]

/** A saved connection without its secrets. */
export interface ConnectionProfile {
  id: string
  name: string
  type: DataSourceType
  environment?: EnvironmentTag
  host?: string
  port?: number
  /** On a file profile, a display name. */
  database?: string
  filePath?: string
  authMode?: AuthMode
  username?: string
  hasStoredPassword: boolean
  /** When absent, each provider applies its own default. */
  encryptTls?: boolean
  trustServerCertificate?: boolean
  sshTunnel?: SshTunnelConfig
  readOnly?: boolean
  isSample?: boolean
  samplePackId?: string
  createdAt: string
  updatedAt: string
  lastConnectedAt?: string
}

export interface SshTunnelConfig {
  /**
   * Can't be false: a tunnel that is off is an absent `sshTunnel`, so its presence alone tells.
   */
  enabled: true
  host: string
  port: number
  username: string
  privateKeyPath?: string
  hasStoredPassword: boolean
  hasStoredPassphrase: boolean
}
