import { useFederationStore } from '@/frontend/federation/federationStore'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

/** What a SQL text is written for: the names it can use, and the dialect. */
export interface SqlScope {
  isFederation: boolean
  catalog: SchemaCatalog | null
  dialect: SqlDialect
}

/** The scope of a text itself, if it differs from that of the active connection. */
export interface OwnScope {
  connectionId?: string | null
  dialect?: SqlDialect
}

export const sqlScopeOf = (
  { connectionId, dialect }: OwnScope,
  activeCatalog: SchemaCatalog | null,
  federationCatalog: SchemaCatalog | null,
): SqlScope =>
  isFederationConnectionId(connectionId)
    ? {
        isFederation: true, // Another sandbox may be the current one by now.
        catalog: federationCatalog?.connectionId === connectionId ? federationCatalog : null,
        dialect: 'duckdb',
      }
    : { isFederation: false, catalog: activeCatalog, dialect: dialect ?? activeCatalog?.dialect ?? 'sqlite' }

export const findSqlScope = (own: OwnScope, { catalog }: Pick<WorkbenchState, 'catalog'>): SqlScope =>
  sqlScopeOf(own, catalog, useFederationStore.getState().catalog)
