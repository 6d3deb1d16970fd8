/*
 * Describes what opening a sample pack yields: connection profile, schema catalog, pack summary
 * and the time taken.
 */
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SamplePackSummary } from './samplePackSummary'

export interface SamplePackOpenResult {
  profile: ConnectionProfile
  catalog: SchemaCatalog
  summary: SamplePackSummary
  /** Milliseconds, rounded to one decimal. */
  elapsedMs: number
}
