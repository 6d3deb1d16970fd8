import { CONNECTION_CLOSED } from '@/providers/common/turns'
import { untilAborted } from '@/providers/common/untilAborted'
import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { lacksDataFile } from '@/shared/connections/lacksDataFile'
import { describeLostServer, isNoAnswer } from '@/shared/connections/noAnswer'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'
import type { SessionState } from '@/shared/connections/sessionState'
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
  readonly profile: ConnectionProfile
  readonly entry: Promise<ActiveConnectionEntry>
  readonly stop: AbortController
}

const isSameProfile = (a: ConnectionProfile, b: ConnectionProfile): boolean => a.updatedAt === b.updatedAt

/**
 * The open connections. Whoever needs a saved profile shares its open connection, with its session and its
 * transaction. If the profile was saved again since, a new connection replaces the old one.
 */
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

  /** Reads the catalog of an open connection again. */
  async connect(profile: ConnectionProfile, secrets?: ConnectionSecrets): Promise<ActiveConnectionEntry> {
    const entry = await this.findCurrent(profile)
    return entry && (await this.refresh(entry)) ? entry : this.open(profile, secrets)
  }

  async connectById(connectionId: string): Promise<ActiveConnectionEntry> {
    return this.connect(await this.findProfile(connectionId))
  }

  /** Connects a saved profile that isn't open, or whose file is another by now. */
  async ensureActive(connectionId: string): Promise<ActiveConnectionEntry> {
    const profile = await this.findProfile(connectionId)
    const entry = await this.findCurrent(profile)
    if (entry) return entry
    if (lacksDataFile(profile)) throw new Error(`Locate the data file of "${profile.name}" to load its data.`)
    const signIn = `Sign in to "${profile.name}" to load its data.`
    // A project file may name any server, and merely looking at its insights must not call there.
    const isAskedFor = profile.lastConnectedAt || this.opening.has(connectionId)
    if (!isAskedFor && requiresServerCredentials(profile)) throw new Error(signIn)
    try {
      return await this.open(profile)
    } catch (cause) {
      const message = extractErrorMessage(cause)
      if (isNoAnswer(message)) throw new Error(describeLostServer(message, profile.name), { cause })
      // Without a keychain, saved passwords are gone after the program's last run.
      const hasStoredPassword = (await this.saved.getSecrets(connectionId)).password !== undefined
      throw requiresServerCredentials({ ...profile, hasStoredPassword })
        ? new Error(signIn, { cause })
        : cause
    }
  }

  listSessions(): SessionState[] {
    return [...this.activeConnections].flatMap(([connectionId, { provider }]) => {
      const { userSession, queries } = provider.connections.get(connectionId) ?? {}
      const { isInTransaction = false, place } = userSession ?? {}
      return { connectionId, isInTransaction, place, waiting: queries?.waiting ?? [] }
    })
  }

  async disconnect(connectionId: string): Promise<void> {
    const opening = this.opening.get(connectionId)
    opening?.stop.abort(new Error(CONNECTION_CLOSED))
    await settle(opening)
    await this.close(connectionId)
  }

  async disconnectAll(): Promise<void> {
    await Promise.all(Array.from(this.activeConnections.keys(), (connectionId) => this.close(connectionId)))
  }

  /** If the saved profile can't be read, the open connection keeps its own. */
  async findProfile(connectionId: string): Promise<ConnectionProfile> {
    const profile = (await this.saved.get(connectionId)) ?? this.activeConnections.get(connectionId)?.profile
    if (!profile) throw new Error(`Connection profile "${connectionId}" not found.`)
    return profile
  }

  private findOpen(profile: ConnectionProfile): ActiveConnectionEntry | undefined {
    const entry = this.activeConnections.get(profile.id)
    return entry && isSameProfile(entry.profile, profile) ? entry : undefined
  }

  /** The open connection, unless its file was changed or replaced since. */
  private async findCurrent(profile: ConnectionProfile): Promise<ActiveConnectionEntry | undefined> {
    const state = await this.findOpen(profile)?.provider.checkFile?.(profile.id)
    return state === 'changed' ? undefined : this.findOpen(profile)
  }

  /** Returns whether the connection still works. One with an open transaction is never replaced. */
  private async refresh(entry: ActiveConnectionEntry): Promise<boolean> {
    const { profile, provider } = entry
    try {
      entry.catalog = await provider.getCatalog(profile.id)
    } catch (error) {
      if (provider.connections.get(profile.id)?.userSession?.isInTransaction) throw error
      return false
    }
    await this.noteUse(profile)
    return true
  }

  private async open(
    profile: ConnectionProfile,
    secrets?: ConnectionSecrets,
  ): Promise<ActiveConnectionEntry> {
    const earlier = this.opening.get(profile.id)
    if (earlier && isSameProfile(earlier.profile, profile)) return earlier.entry
    earlier?.stop.abort(new Error('The connection was changed while it was being opened.'))
    const stop = new AbortController()
    const opening = { profile, stop, entry: this.replace(profile, secrets, earlier, stop.signal) }
    this.opening.set(profile.id, opening)
    try {
      return await opening.entry
    } finally {
      if (this.opening.get(profile.id) === opening) this.opening.delete(profile.id)
    }
  }

  private async replace(
    profile: ConnectionProfile,
    secrets: ConnectionSecrets | undefined,
    earlier: Opening | undefined,
    signal: AbortSignal,
  ): Promise<ActiveConnectionEntry> {
    await settle(earlier)
    await this.close(profile.id)
    const provider = await this.getProvider(profile.type)
    signal.throwIfAborted()
    await provider.connect(profile, secrets ?? (await this.saved.getSecrets(profile.id)), signal)
    try {
      const catalog = await untilAborted(provider.getCatalog(profile.id), signal)
      const entry = { profile, provider, catalog }
      this.activeConnections.set(profile.id, entry)
      await this.noteUse(profile)
      return entry
    } catch (error) {
      await provider.disconnect(profile.id)
      throw error
    }
  }

  /** The time of use only sorts the saved connections, so a failure is no reason to refuse the data. */
  private async noteUse({ id }: ConnectionProfile): Promise<void> {
    await this.saved.touchLastConnected(id).catch(() => {})
  }

  /** The entry goes first, so that nothing new runs on a connection that is closing. */
  private async close(connectionId: string): Promise<void> {
    const entry = this.activeConnections.get(connectionId)
    this.activeConnections.delete(connectionId)
    await entry?.provider.disconnect(connectionId)
  }
}

const settle = async (opening: Opening | undefined): Promise<void> => {
  await opening?.entry.catch(() => {})
}
