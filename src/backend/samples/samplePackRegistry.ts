/*
 * Turns the definition of a sample pack into files on disk, a saved connection, seeded items and
 * an open database. Opening ensures the files first, then saves the profile and seeds the items,
 * and connects last, because the provider needs the file behind the profile. A reset closes the
 * connection, then rebuilds by force. No state is kept here between calls; it lies in the stores
 * and on disk.
 */
import type { ConnectionStore } from '@/backend/connections/connectionStore'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { prepareEngineProgram } from '@/providers/sqlite/enginePrograms'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { isSameData } from '@/shared/isSameData'
import type { SampleLibraryListing } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackOpenResult } from '@/shared/samples/samplePackOpenResult'
import type { FactoryItemStores } from './factoryItems'
import type { QuickFile, SamplePack } from './samplePack'
import { findQuickFile, findSamplePack, getAllSamplePacks } from './samplePacks'
import {
  describePackConnection,
  describeQuickFileConnection,
  type SampleProfileInput,
} from './sampleProfiles'
import { buildPackSummary, buildQuickFiles } from './sampleSummaries'

/** Makes, opens and resets the samples. What became of a pack is read from disk each time. */
export class SamplePackRegistry {
  constructor(
    private readonly connections: ConnectionStore,
    private readonly items: FactoryItemStores,
    private readonly providers: ProviderRegistry,
  ) {}

  /**
   * The saved connections are read once, so all summaries and quick files of one listing are
   * judged against the same list.
   */
  async listSamplePacks(activeConnectionId?: string): Promise<SampleLibraryListing> {
    const connections = { saved: await this.connections.list(), activeConnectionId }
    const packs = getAllSamplePacks()
    return {
      packs: packs.map((pack) => buildPackSummary(pack, connections)),
      quickFiles: packs.flatMap((pack) => buildQuickFiles(pack, connections)),
    }
  }

  /** Takes a pack's id, slug or connection id, or a quick file's connection id or alias. */
  async openSamplePack(packId: string): Promise<SamplePackOpenResult> {
    // Quick files are tried first, so an id that matched both a quick file and a pack would open
    // the quick file.
    const quickFile = findQuickFile(packId)
    if (quickFile) return this.openQuickFileSample(quickFile.pack, quickFile.file)
    const pack = getSamplePack(packId)
    const started = performance.now()
    return this.connect(await this.preparePack(pack, pack.slug), pack, started)
  }

  /** Used by the home view. These connections don't name their pack. */
  async openQuickStart(packId: string): Promise<{ profile: ConnectionProfile; catalog: SchemaCatalog }> {
    const profile = await this.preparePack(getSamplePack(packId), undefined)
    return { profile, catalog: await this.providers.connect(profile) }
  }

  /** The user's other connections and items stay. */
  async resetSamplePack(packId: string): Promise<SamplePackOpenResult> {
    // A quick file's id isn't resolved here: unless it also names a pack, it throws before
    // anything is closed or rewritten.
    const pack = getSamplePack(packId)
    const started = performance.now()
    // The connection is closed before its database file is replaced, so that no open handle still
    // points at the old file.
    await this.providers.disconnect(pack.connectionId)
    await pack.ensureFiles({ force: true })
    // Saves even when nothing changed, unlike saveConnection. The connection is already closed
    // here, so there is no open one to lose.
    const profile = await this.connections.save(describePackConnection(pack))
    await pack.seedFactoryItems(this.items, { resetFactoryItems: true })
    return this.connect(profile, pack, started)
  }

  /** Does nothing for a connection that is no pack's. */
  async ensureSamplePackReadyByConnectionId(connectionId: string): Promise<void> {
    const pack = findSamplePack(connectionId)
    if (!pack) return
    await pack.ensureFiles({ force: false })
    await pack.seedFactoryItems(this.items, { resetFactoryItems: false })
  }

  /**
   * An undefined samplePackId overrides the slug from the description, which is how a quick start
   * leaves its pack unnamed. The quick files' profiles are saved too, but not connected.
   */
  private async preparePack(pack: SamplePack, samplePackId: string | undefined): Promise<ConnectionProfile> {
    if (!this.providers.isConnected(pack.connectionId)) prepareEngineProgram()
    await pack.ensureFiles({ force: false })
    const profile = await this.saveConnection({ ...describePackConnection(pack), samplePackId })
    await pack.seedFactoryItems(this.items, { resetFactoryItems: false })
    for (const file of pack.quickFiles) {
      await this.saveConnection({ ...describeQuickFileConnection(pack, file), samplePackId })
    }
    return profile
  }

  /**
   * Makes the files of the whole pack but seeds no items. The summary returned is the pack's,
   * while the active connection is the quick file's.
   */
  private async openQuickFileSample(pack: SamplePack, file: QuickFile): Promise<SamplePackOpenResult> {
    const started = performance.now()
    await pack.ensureFiles({ force: false })
    const profile = await this.saveConnection(describeQuickFileConnection(pack, file))
    return this.connect(profile, pack, started)
  }

  /** Doesn't save a profile that hasn't changed: that would replace the open connection. */
  private async saveConnection(input: SampleProfileInput): Promise<ConnectionProfile> {
    const stored = await this.connections.get(input.id)
    // Falls back to the stored pack id, so a quick start of a pack that was opened by name before
    // doesn't count as a change.
    const samplePackId = input.samplePackId ?? stored?.samplePackId
    // The input is laid over the stored profile, so fields that only the store knows, such as
    // lastConnectedAt, make no difference.
    return stored && isSameData({ ...stored, ...input, samplePackId }, stored)
      ? stored
      : this.connections.save(input)
  }

  private async connect(
    profile: ConnectionProfile,
    pack: SamplePack,
    started: number,
  ): Promise<SamplePackOpenResult> {
    const catalog = await this.providers.connect(profile)
    // Listed after connecting, so the summary shows the connections as they are saved by then.
    const connections = { saved: await this.connections.list(), activeConnectionId: profile.id }
    const summary = buildPackSummary(pack, connections)
    // The time includes the preparation, as the callers take the start before it. It is rounded to
    // a tenth: 12.34 ms becomes 12.3.
    return { profile, catalog, summary, elapsedMs: Number((performance.now() - started).toFixed(1)) }
  }
}

const getSamplePack = (packId: string): SamplePack => {
  const pack = findSamplePack(packId)
  if (!pack) throw new Error(`Unknown sample pack "${packId}".`)
  return pack
}
