/*
 * Turns the input for a connection into the record to store, with its secrets reduced to flags
 * that say whether each is stored. Fields such as the host come from the input alone, so one left
 * out is lost. The creation time, the last connection and the flags can fall back on the stored
 * record.
 */
import type { ConnectionProfile, SshTunnelConfig } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'

/** The record that replaces the stored one. The secrets are saved separately. */
export const buildProfile = (
  id: string,
  input: ConnectionProfileInput,
  stored: ConnectionProfile | undefined,
): ConnectionProfile => {
  // One reading of the clock, so a new profile gets equal creation and update times.
  const now = new Date().toISOString()
  return {
    id,
    name: input.name.trim() || 'Untitled Connection',
    type: input.type,
    environment: input.environment,
    host: input.host,
    port: input.port,
    database: input.database,
    filePath: input.filePath,
    authMode: input.authMode,
    username: input.username,
    hasStoredPassword:
      input.authMode !== 'none' &&
      isSecretStored(input.password, stored?.hasStoredPassword, input.hasStoredPassword),
    encryptTls: input.encryptTls,
    trustServerCertificate: input.trustServerCertificate,
    sshTunnel: buildTunnel(input, stored?.sshTunnel),
    readOnly: input.readOnly,
    isSample: input.isSample,
    samplePackId: input.samplePackId,
    createdAt: stored?.createdAt ?? now,
    updatedAt: now,
    lastConnectedAt: input.lastConnectedAt ?? stored?.lastConnectedAt,
  }
}

const buildTunnel = (
  { sshTunnel, sshPassword, sshPassphrase }: ConnectionProfileInput,
  stored: SshTunnelConfig | undefined,
): SshTunnelConfig | undefined => {
  // Switching the tunnel off drops its settings, not just the flag.
  if (!sshTunnel?.enabled) return undefined
  return {
    ...sshTunnel,
    enabled: true,
    hasStoredPassword: isSecretStored(sshPassword, stored?.hasStoredPassword, sshTunnel.hasStoredPassword),
    hasStoredPassphrase: isSecretStored(
      sshPassphrase,
      stored?.hasStoredPassphrase,
      sshTunnel.hasStoredPassphrase,
    ),
  }
}

/**
 * Must agree with what `saveSecrets` does. Undefined leaves the secret as it was, so the stored
 * flag counts, and the input's claim only if there is none. Empty text clears the secret and gives
 * false; other text gives true.
 */
const isSecretStored = (
  given: string | undefined,
  stored: boolean | undefined,
  claimed: boolean | undefined,
) => (given === undefined ? (stored ?? Boolean(claimed)) : given !== '')
