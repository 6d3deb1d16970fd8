import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { CatalogColumn, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { FederationSource, FederationSourceSpec } from './federationSource'
import { FEDERATION_DEFAULTS } from './limits'
import type { SandboxOpenWarning } from './savedSandbox'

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

type StagedColumn = Pick<CatalogColumn, 'name' | 'dataType' | 'nullable' | 'isPrimaryKey'>

/** Rows of another connection, copied into a federation session under a short SQL name. */
export type StagedSource = FederationSource & {
  id: string
  /** The table's name in the session's SQL. */
  alias: string
  connectionName: string
  engineType: DataSourceType
  environment: EnvironmentTag
  rowCount: number
  columnCount: number
  /** The most rows that were to be copied. */
  rowBudget: number
  /** The source held more rows than the budget. */
  truncated: boolean
  loadedAt: string
  columns: StagedColumn[]
}

export interface FederationSessionSummary {
  sessionId: string
  /** "federation:" and `sessionId`: so the rest of the program reaches the session like any connection. */
  connectionId: string
  name: string
  createdAt: string
  lastUsedAt: string
  sources: StagedSource[]
  /** The sources of its recipe that could not be staged. */
  unreached: SandboxOpenWarning[]
}

/** A session as it stands after a change. */
export interface FederationSessionUpdate {
  session: FederationSessionSummary
  catalog: SchemaCatalog
}

export interface FederationQueryRequest extends Omit<QueryRequest, 'connectionId'> {
  sessionId: string
}

/** The session that has to go before the wanted one can open; none while there is room. */
export const findSessionToClose = (
  sessions: readonly FederationSessionSummary[],
  wantedId: string | undefined,
): FederationSessionSummary | undefined =>
  sessions.length < FEDERATION_DEFAULTS.MAX_SESSIONS ||
  sessions.some(({ sessionId }) => sessionId === wantedId)
    ? undefined
    : sessions.reduce((oldest, session) => (session.lastUsedAt < oldest.lastUsedAt ? session : oldest))
