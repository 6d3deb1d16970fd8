import type { StagedSource } from './stagedSource'

export interface FederationSessionSummary {
  sessionId: string
  /** The id under which the rest of the program reaches the session, like any connection. */
  connectionId: string
  name: string
  createdAt: string
  lastUsedAt: string
  sources: StagedSource[]
}
