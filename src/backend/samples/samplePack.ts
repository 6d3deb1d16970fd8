import { join } from 'node:path'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { getSamplesDir } from './samplesDir'

/** What the Sample Library shows of a pack, whatever became of it on this machine. */
type SamplePackCard = Omit<SamplePackSummary, 'status' | 'fileSizeBytes' | 'lastConnectedAt'>

export interface SamplePack extends SamplePackCard {
  /** Shown as the name of the database. */
  databaseName: string
  /** Writes the pack's files where they are missing or outdated, or with `force` anew. */
  ensureCustomFiles: (options: { force: boolean }) => void
}

export const getSamplePackSqlitePath = ({ dbFileName }: SamplePackCard): string =>
  join(getSamplesDir(), dbFileName)
