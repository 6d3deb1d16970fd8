import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { RequestTable } from '@/bridge/requestTable'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlSafetyAnalysis } from '@/shared/data/sqlSafetyAnalysis'

/** The built program, even in tests. It's three folders up, both from the source and from the build. */
const PROGRAM = new URL('../../../dist/backend/sqlCheckWorker.js', import.meta.url)

/** A script of 5 MB takes a second, in which nothing else could run, so a thread judges it. */
const LONGEST_QUICK_TEXT = 300_000

const judge = async (sql: string, dialect: SqlDialect): Promise<SqlSafetyAnalysis> => {
  if (sql.length <= LONGEST_QUICK_TEXT) return analyzeSqlSafety(sql, dialect)
  const [analysis] = await once(new Worker(PROGRAM, { workerData: [sql, dialect] }), 'message')
  return analysis
}

/** A text is judged as the server of its connection reads it. */
export const registerSqlCheckHandlers = (
  requests: RequestTable,
  registry: Pick<ProviderRegistry, 'writeInUsualMode'>,
): void => {
  requests.handle('query', {
    analyzeSafety: async (sql, dialect, connectionId) =>
      judge(await registry.writeInUsualMode(connectionId, sql), dialect),
  })
  requests.handle('insights', {
    validateReadOnlySql: async (sql, dialect, connectionId) =>
      isReadOnlySelectSql(await registry.writeInUsualMode(connectionId, sql), dialect),
  })
}
