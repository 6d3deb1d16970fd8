import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { isNoAnswer } from '@/shared/connections/noAnswer'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { SavedConnections } from './savedConnections'

export interface ActiveConnectionEntry {
  /** As it was when the connection was opened. */
  readonly profile: ConnectionProfile
  readonly provider: DataSourceProvider
  catalog: SchemaCatalog
}

interface Opening {
  profile: ConnectionProfile
  entry: Promise<ActiveConnectionEntry>
}

/** The open connections. Each id is opened by one call at a time, and whoever else needs it waits for that. */
export class LiveConnections {
  private readonly activeConnections = new Map<string, ActiveConnectionEntry>()
  private readonly opening = new Map<string, Opening>()

  constructor(
    private readonly saved: SavedConnections,
    private readonly getProvider: (type: DataSourceType) => Promise<DataSourceProvider>,
  ) {}

  get(connectionId: string): ActiveConnectionEntry | undefined {
    return this.activeConnections.get(connectionId)
  }

  /** Replaces an open connection of the same id. */
  async connect(profile: ConnectionProfile, secrets?: ConnectionSecrets): Promise<ActiveConnectionEntry> {
    const earlier = this.opening.get(profile.id)
    if (earlier?.profile.updatedAt === profile.updatedAt) return earlier.entry

    const opening = { profile, entry: this.open(profile, secrets, earlier) }
    this.opening.set(profile.id, opening)
    try {
      return await opening.entry
    } finally {
      if (this.opening.get(profile.id) === opening) this.opening.delete(profile.id)
    }
  }

  async connectById(connectionId: string): Promise<ActiveConnectionEntry> {
    return this.connect(await this.findProfile(connectionId))
  }

  /** Connects a saved profile that isn't open. */
  async ensureActive(connectionId: string): Promise<ActiveConnectionEntry> {
    const entry = this.activeConnections.get(connectionId)
    if (entry) return entry
    const earlier = this.opening.get(connectionId)
    const profile = earlier?.profile ?? (await this.findProfile(connectionId))
    const signIn = `Sign in to "${profile.name}" to load its data.`
    // A project file may name any server, and merely looking at its insights must not call there.
    if (!earlier && !profile.lastConnectedAt && requiresServerCredentials(profile)) throw new Error(signIn)
    try {
      return this.activeConnections.get(connectionId) ?? (await (earlier?.entry ?? this.connect(profile)))
    } catch (cause) {
      if (isNoAnswer(extractErrorMessage(cause))) throw cause
      // Without a keychain, a saved password has ended with the last run of the program.
      const hasStoredPassword = (await this.saved.getSecrets(connectionId)).password !== undefined
      throw requiresServerCredentials({ ...profile, hasStoredPassword })
        ? new Error(signIn, { cause })
        : cause
    }
  }

  async disconnect(connectionId: string): Promise<void> {
    await settle(this.opening.get(connectionId))
    await this.close(connectionId)
  }

  async disconnectAll(): Promise<void> {
    await Promise.all(Array.from(this.activeConnections.keys(), (connectionId) => this.close(connectionId)))
  }

  private async open(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets | undefined,
    earlier: Opening | undefined,
  ): Promise<ActiveConnectionEntry> {
    await settle(earlier)
    await this.close(profile.id)
    const provider = await this.getProvider(profile.type)
    await provider.connect(profile, secrets ?? (await this.saved.getSecrets(profile.id)))
    try {
      const entry = { profile, provider, catalog: await provider.getCatalog(profile.id) }
      this.activeConnections.set(profile.id, entry)
      // Only the order of the saved connections depends on it: no reason to refuse the data.
      await this.saved.touchLastConnected(profile.id).catch(() => {})
      return entry
    } catch (error) {
      await provider.disconnect(profile.id)
      throw error
    }
  }

  /** The entry goes first, so that nothing new runs on a connection that is closing. */
  private async close(connectionId: string): Promise<void> {
    const entry = this.activeConnections.get(connectionId)
    this.activeConnections.delete(connectionId)
    await entry?.provider.disconnect(connectionId)
  }

  async findProfile(connectionId: string): Promise<ConnectionProfile> {
    const profile = await this.saved.get(connectionId)
    if (!profile) throw new Error(`Connection profile "${connectionId}" not found.`)
    return profile
  }
}

const settle = async (opening: Opening | undefined): Promise<void> => {
  await opening?.entry.catch(() => {})
}
