import type { QueryRequest, ReadRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

/** All that the program needs to read by itself. */
export interface ReadableSource {
  /** Known without opening the connection. */
  getDialect(connectionId: string): Promise<SqlDialect>
  readQuery(request: ReadRequest): Promise<QueryResult>
}

/** Whatever answers SQL under a connection id. */
export interface QuerySource extends ReadableSource {
  getCatalog(connectionId: string, forceRefresh?: boolean): Promise<SchemaCatalog>
  /** Only for what the user runs. */
  executeQuery(request: QueryRequest): Promise<QueryResult>
  /** Whether this was the end of the query. */
  cancelQuery(connectionId: string, queryId: string): Promise<boolean>
}

export type RouteConnection<Source = QuerySource> = (connectionId: string) => Source

interface QuerySources {
  providers: QuerySource
  federation: QuerySource
}

/** The one place that tells a federation session from a saved connection. */
export const createConnectionRouter =
  ({ providers, federation }: QuerySources): RouteConnection =>
  (connectionId) =>
    isFederationConnectionId(connectionId) ? federation : providers
