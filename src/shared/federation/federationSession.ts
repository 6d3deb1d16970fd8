import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { StagedSource } from './stagedSource'

export interface FederationSessionSummary {
  sessionId: string
  /** "federation:" and `sessionId`: so the rest of the program reaches the session like any connection. */
  connectionId: string
  name: string
  createdAt: string
  lastUsedAt: string
  sources: StagedSource[]
}

/** A session as it stands after a change. */
export interface FederationSessionUpdate {
  session: FederationSessionSummary
  catalog: SchemaCatalog
}
