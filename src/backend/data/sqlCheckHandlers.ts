import type { RequestTable } from '@/bridge/requestTable'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'

/** A text is judged as the server of its connection reads it. */
export const registerSqlCheckHandlers = (
  requests: RequestTable,
  registry: Pick<ProviderRegistry, 'writeInUsualMode'>,
): void => {
  requests.handle('query', {
    analyzeSafety: async (sql, dialect, connectionId) =>
      analyzeSqlSafety(await registry.writeInUsualMode(connectionId, sql), dialect),
  })
  requests.handle('insights', {
    validateReadOnlySql: async (sql, dialect, connectionId) =>
      isReadOnlySelectSql(await registry.writeInUsualMode(connectionId, sql), dialect),
  })
}
