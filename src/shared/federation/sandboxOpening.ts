import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { FederationSessionSummary } from './federationSession'
import type { SavedSandbox } from './savedSandbox'

/** A source of a saved sandbox that could not be staged again. */
export interface SandboxOpenWarning {
  alias: string
  connectionId: string
  connectionName?: string
  error: string
}

export interface SandboxOpenResult {
  sandbox: SavedSandbox
  session: FederationSessionSummary
  catalog: SchemaCatalog
  warnings: SandboxOpenWarning[]
}
