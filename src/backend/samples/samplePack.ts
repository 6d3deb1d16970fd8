import { join } from 'node:path'
import type { SampleQuickFile } from '@/shared/samples/sampleLibraryListing'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import type { FactoryItemStores } from './factoryItems'
import { getSamplesDir } from './samplesDir'

/** What the Sample Library shows of a pack, apart from its state on this machine. */
export type SamplePackCard = Omit<SamplePackSummary, 'status' | 'fileSizeBytes' | 'lastConnectedAt'>

/** A file that a pack writes beside its database, and that opens as a connection of its own. */
export interface QuickFile extends Pick<SampleQuickFile, 'connectionId' | 'name' | 'type' | 'description'> {
  /** A short id, by which it can be opened too. */
  alias: string
}

export interface SamplePack extends SamplePackCard {
  /** Shown as the name of the database. */
  databaseName: string
  quickFiles: readonly QuickFile[]
  /** Writes the pack's files where they are missing or outdated, or with `force` anew. */
  ensureFiles: (options: { force: boolean }) => Promise<void>
  /** Saves the items that the pack's connection lacks, or with `resetFactoryItems` all of them anew. */
  seedFactoryItems: (stores: FactoryItemStores, options: { resetFactoryItems: boolean }) => Promise<void>
}

export const getSamplePackSqlitePath = ({ dbFileName }: SamplePackCard): string =>
  join(getSamplesDir(), dbFileName)

export const getQuickFilePath = ({ name }: QuickFile): string => join(getSamplesDir(), name)

/** Where a pack's saved work belongs, and where its rows are. */
export const locateSample = (card: SamplePackCard) => ({
  connectionId: card.connectionId,
  name: card.name,
  sqlitePath: getSamplePackSqlitePath(card),
})

export type SampleConnection = ReturnType<typeof locateSample>
