import type { FederationSessionUpdate } from './federationSession'
import type { SavedSandbox } from './savedSandbox'

/** A source of a saved sandbox that could not be staged again. */
export interface SandboxOpenWarning {
  alias: string
  connectionId: string
  connectionName?: string
  error: string
}

export interface SandboxOpenResult extends FederationSessionUpdate {
  sandbox: SavedSandbox
  warnings: SandboxOpenWarning[]
}
