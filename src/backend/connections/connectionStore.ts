/*
 * Keeps connection profiles in `connections.json` and their secrets apart in the `SecretStore`,
 * joined by keys made from the connection's id. Saving settles the secrets first and then the
 * profile, whose flags come from `buildProfile`; copying goes through the same path. Deleting
 * works the other way round, profile first. Listing checks the flags against the secret store,
 * since a stored flag can outlive its secret.
 */
import { randomUUID } from 'node:crypto'
import type { UndoLog } from '@/backend/stores/jsonFile'
import { entriesWith, JsonList } from '@/backend/stores/jsonList'
import { newestFirst } from '@/backend/stores/newestFirst'
import type { SecretStore } from '@/backend/stores/secretStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { buildProfile } from './buildProfile'
import { findCopyName } from './copyName'

/**
 * Also the names of the input's fields, so one loop can read each secret and form its key.
 */
const SECRETS = ['password', 'sshPassword', 'sshPassphrase'] as const

/**
 * Stored secrets are found by this text alone; a changed form would lose those already saved.
 */
const keyOf = (connectionId: string, secret: (typeof SECRETS)[number]) => `conn:${connectionId}:${secret}`

/** The saved connections. Their passwords and passphrases lie in the secret store. */
export class ConnectionStore {
  private readonly profiles = new JsonList(
    'connections.json',
    entriesWith<ConnectionProfile>('id', 'name', 'type'),
  )

  constructor(private readonly secrets: SecretStore) {}

  /** The most recently used first. */
  async list(): Promise<ConnectionProfile[]> {
    const profiles = this.profiles.read().map((profile) => this.withoutLostSecrets(profile))
    return newestFirst(profiles, (profile) => profile.lastConnectedAt ?? profile.updatedAt)
  }

  /**
   * The record as stored; `list` alone corrects the flags of lost secrets.
   */
  async get(connectionId: string): Promise<ConnectionProfile | null> {
    return this.profiles.get(connectionId)
  }

  /** Creates a profile, under the given id if there is one, or replaces the one with that id. */
  async save(input: ConnectionProfileInput): Promise<ConnectionProfile> {
    // Comes before any writing, so a refused save leaves the secrets as they were.
    if (typeof input.name !== 'string') throw new Error('A connection needs a name.')
    const id = input.id || randomUUID()
    await this.saveSecrets(id, input)
    // The stored record is taken only now, after the wait, so a change made meanwhile isn't
    // overwritten from an older copy.
    return this.profiles.put(id, (stored) => buildProfile(id, input, stored))
  }

  async duplicate(connectionId: string): Promise<ConnectionProfile | null> {
    const source = this.profiles.get(connectionId)
    if (!source) return null
    const secrets = await this.getSecrets(connectionId)
    const takenNames = this.profiles.read().map(({ name }) => name)
    // The overrides must follow the spreads. Without an id, `save` makes a new one, and the copied
    // secrets are stored under it.
    return this.save({
      ...source,
      ...secrets,
      id: undefined,
      name: findCopyName(source.name, takenNames),
      isSample: false,
      samplePackId: undefined,
      lastConnectedAt: undefined,
    })
  }

  async delete(connectionId: string): Promise<boolean> {
    if (this.profiles.remove([connectionId]) === 0) return false
    await this.forgetSecrets([connectionId])
    return true
  }

  /** Stores the profiles as they are, and leaves their secrets alone. */
  importAll(profiles: readonly ConnectionProfile[], undoLog: UndoLog): void {
    this.profiles.putAll(profiles, (profile) => profile, undoLog)
  }

  /**
   * Three keys for each connection, whether or not it has them all: two ids give six.
   */
  forgetSecrets(connectionIds: readonly string[]): Promise<void> {
    return this.secrets.deleteSecrets(connectionIds.flatMap((id) => SECRETS.map((name) => keyOf(id, name))))
  }

  async touchLastConnected(connectionId: string): Promise<void> {
    const lastConnectedAt = new Date().toISOString()
    // `updatedAt` stays, as using a connection doesn't count as editing it.
    this.profiles.change(connectionId, (profile) => ({ ...profile, lastConnectedAt }))
  }

  /** A secret that isn't stored, or can't be decrypted, is absent. */
  async getSecrets(connectionId: string): Promise<ConnectionSecrets> {
    const secrets: ConnectionSecrets = {}
    for (const name of SECRETS)
      secrets[name] = (await this.secrets.getSecret(keyOf(connectionId, name))) ?? undefined
    return secrets
  }

  /** Without a keychain a secret ends with the program, and the page must ask for it again. */
  private withoutLostSecrets(profile: ConnectionProfile): ConnectionProfile {
    const { id, hasStoredPassword, sshTunnel } = profile
    // Both must hold: the profile says so, and the secret store still has it.
    const isKept = (wasStored: boolean, key: string) => wasStored && this.secrets.isKept(key)
    return {
      ...profile,
      hasStoredPassword: isKept(hasStoredPassword, keyOf(id, 'password')),
      ...(sshTunnel && {
        sshTunnel: {
          ...sshTunnel,
          hasStoredPassword: isKept(sshTunnel.hasStoredPassword, keyOf(id, 'sshPassword')),
          hasStoredPassphrase: isKept(sshTunnel.hasStoredPassphrase, keyOf(id, 'sshPassphrase')),
        },
      }),
    }
  }

  /**
   * A secret that the sign-in or the tunnel doesn't need is deleted, even if a new one was sent.
   * Otherwise undefined leaves the stored one alone, so a profile can be saved without sending its
   * secrets again.
   */
  private async saveSecrets(id: string, input: ConnectionProfileInput): Promise<void> {
    for (const name of SECRETS) {
      const isNeeded = name === 'password' ? input.authMode !== 'none' : input.sshTunnel?.enabled
      const given = input[name]
      if (!isNeeded) await this.secrets.deleteSecret(keyOf(id, name))
      else if (given !== undefined) await this.secrets.setSecret(keyOf(id, name), given)
    }
  }
}
