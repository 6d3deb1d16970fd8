import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { FederationSessionSummary } from './federationSession'
import type { FederationSourceSpec } from './federationSource'
import type { StagedSource } from './stagedSource'

export interface FederationSourceRequest {
  sessionId: string
  /** Made from the source's name when absent. */
  alias?: string
  rowBudget?: number
  source: FederationSourceSpec
}

/** The session after a source was added or refreshed. */
export interface FederationStagingResult {
  session: FederationSessionSummary
  source: StagedSource
  catalog: SchemaCatalog
}

export interface FederationRemovalResult {
  session: FederationSessionSummary
  catalog: SchemaCatalog
}
