import type { FederationSessionUpdate } from './federationSession'
import type { FederationSourceSpec } from './federationSource'
import type { StagedSource } from './stagedSource'

export interface FederationSourceRequest {
  sessionId: string
  /** Made from the source's name when absent. */
  alias?: string
  /** 50,000 when absent. */
  rowBudget?: number
  source: FederationSourceSpec
}

export interface FederationStagingResult extends FederationSessionUpdate {
  /** The one that was added or staged again. */
  source: StagedSource
}
