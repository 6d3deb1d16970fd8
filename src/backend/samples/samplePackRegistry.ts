import type { ConnectionStore } from '@/backend/connections/connectionStore'
import type { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SampleLibraryListing } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackOpenResult } from '@/shared/samples/samplePackOpenResult'
import { findQuickFile, QUICK_FILES, type QuickFile } from './quickFiles'
import type { SamplePack } from './samplePack'
import { findSamplePack, getAllSamplePacks } from './samplePacks'
import { describePackConnection, describeQuickFileConnection } from './sampleProfiles'
import { buildPackSummary, buildQuickFiles } from './sampleSummaries'
import { deleteSampleSalesArtifacts, seedSampleSalesArtifacts } from './zozorUd/factoryItems'
import { SALES_DB_SAMPLE_PACK } from './zozorUd/salesPack'

/** Makes, opens and resets the samples. What became of a pack is read from disk each time. */
export class SamplePackRegistry {
  constructor(
    private readonly connections: ConnectionStore,
    private readonly queries: SavedQueryStore,
    private readonly providers: ProviderRegistry,
  ) {}

  async listSamplePacks(activeConnectionId?: string): Promise<SampleLibraryListing> {
    const connections = { saved: await this.connections.list(), activeConnectionId }
    return {
      packs: getAllSamplePacks().map((pack) => buildPackSummary(pack, connections)),
      quickFiles: buildQuickFiles(connections),
    }
  }

  /** Takes a pack's id, slug or connection id, or a quick file's connection id or alias. */
  async openSamplePack(packId: string): Promise<SamplePackOpenResult> {
    const quickFile = findQuickFile(packId)
    const pack = quickFile ? SALES_DB_SAMPLE_PACK : getSamplePack(packId)
    const started = performance.now()
    const profile = quickFile
      ? await this.prepareQuickFile(quickFile)
      : await this.preparePack(pack, pack.slug)
    return this.connect(profile, pack, started)
  }

  /** The home view's way in. Its connections name no pack. */
  async openSampleZozorUd(): Promise<{ profile: ConnectionProfile; catalog: SchemaCatalog }> {
    const profile = await this.preparePack(SALES_DB_SAMPLE_PACK, undefined)
    return { profile, catalog: await this.providers.connect(profile) }
  }

  /** The user's other connections and items stay, and so do tables of his own in the pack's database. */
  async resetSamplePack(packId: string): Promise<SamplePackOpenResult> {
    const pack = getSamplePack(packId)
    const started = performance.now()
    await this.providers.disconnect(pack.connectionId)
    pack.ensureCustomFiles({ force: true })
    const profile = await this.connections.save(describePackConnection(pack))
    deleteSampleSalesArtifacts(this.queries)
    seedSampleSalesArtifacts(this.queries, pack.connectionId)
    return this.connect(profile, pack, started)
  }

  /** Does nothing for a connection that is no pack's. */
  ensureSamplePackReadyByConnectionId(connectionId: string): void {
    const pack = findSamplePack(connectionId)
    if (!pack) return
    pack.ensureCustomFiles({ force: false })
    seedSampleSalesArtifacts(this.queries, pack.connectionId)
  }

  private async preparePack(pack: SamplePack, samplePackId: string | undefined): Promise<ConnectionProfile> {
    pack.ensureCustomFiles({ force: false })
    const profile = await this.connections.save({ ...describePackConnection(pack), samplePackId })
    seedSampleSalesArtifacts(this.queries, pack.connectionId)
    for (const file of QUICK_FILES) {
      await this.connections.save({ ...describeQuickFileConnection(file), samplePackId })
    }
    return profile
  }

  private prepareQuickFile(file: QuickFile): Promise<ConnectionProfile> {
    SALES_DB_SAMPLE_PACK.ensureCustomFiles({ force: false })
    return this.connections.save(describeQuickFileConnection(file))
  }

  private async connect(
    profile: ConnectionProfile,
    pack: SamplePack,
    started: number,
  ): Promise<SamplePackOpenResult> {
    const catalog = await this.providers.connect(profile)
    const connections = { saved: await this.connections.list(), activeConnectionId: profile.id }
    const summary = buildPackSummary(pack, connections)
    return { profile, catalog, summary, elapsedMs: Number((performance.now() - started).toFixed(1)) }
  }
}

const getSamplePack = (packId: string): SamplePack => {
  const pack = findSamplePack(packId)
  if (!pack) throw new Error(`Unknown sample pack "${packId}".`)
  return pack
}
