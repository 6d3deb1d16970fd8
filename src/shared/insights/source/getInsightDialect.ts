import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'

/** The dialect of an insight's own connection, which isn't the active catalog's for a sandbox. */
export const getInsightDialect = (
  connectionId: string | null | undefined,
  activeDialect: SqlDialect | undefined,
): SqlDialect => (isFederationConnectionId(connectionId) ? 'duckdb' : (activeDialect ?? 'sqlite'))
