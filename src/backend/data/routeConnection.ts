import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

/** Whatever answers SQL under a connection id. */
export interface QuerySource {
  /** Known without opening the connection. */
  getDialect(connectionId: string): Promise<SqlDialect>
  getCatalog(connectionId: string, forceRefresh?: boolean): Promise<SchemaCatalog>
  executeQuery(request: QueryRequest): Promise<QueryResult>
  /** Whether a running query was told to stop. */
  cancelQuery(connectionId: string, queryId: string): Promise<boolean>
}

export type RouteConnection = (connectionId: string) => QuerySource

interface QuerySources {
  providers: QuerySource
  federation: QuerySource
}

/** The one place that tells a federation session from a saved connection. */
export const createConnectionRouter =
  ({ providers, federation }: QuerySources): RouteConnection =>
  (connectionId) =>
    isFederationConnectionId(connectionId) ? federation : providers
