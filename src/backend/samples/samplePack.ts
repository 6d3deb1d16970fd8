import { join } from 'node:path'
import type { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import type { SampleQuickFile } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { getSamplesDir } from './samplesDir'

/** What the Sample Library shows of a pack, whatever became of it on this machine. */
type SamplePackCard = Omit<SamplePackSummary, 'status' | 'fileSizeBytes' | 'lastConnectedAt'>

/** A file that a pack writes beside its database, and that opens as a connection of its own. */
export interface QuickFile extends Pick<SampleQuickFile, 'connectionId' | 'name' | 'type' | 'description'> {
  /** A short id, by which it can be opened too. */
  alias: string
}

/** Where a pack's factory items are kept. */
export interface FactoryItemStores {
  queries: SavedQueryStore
}

export interface SamplePack extends SamplePackCard {
  /** Shown as the name of the database. */
  databaseName: string
  quickFiles: readonly QuickFile[]
  /** Writes the pack's files where they are missing or outdated, or with `force` anew. */
  ensureCustomFiles: (options: { force: boolean }) => void
  /** Saves the items that the pack's connection lacks, or with `reset` all of them anew. */
  seedFactoryItems: (stores: FactoryItemStores, options: { reset: boolean }) => void
}

export const getSamplePackSqlitePath = ({ dbFileName }: SamplePackCard): string =>
  join(getSamplesDir(), dbFileName)

export const getQuickFilePath = ({ name }: QuickFile): string => join(getSamplesDir(), name)
