import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import type { RequestTable } from '@/bridge/requestTable'
import type { ProviderRegistry } from '@/providers/registry/providerRegistry'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { sqlChecks, type Verdicts } from './sqlChecks'

/** The built program, even in tests. It's three folders up, both from the source and from the build. */
const PROGRAM = new URL('../../../dist/backend/sqlCheckWorker.js', import.meta.url)

/** A script of 5 MB takes a second, in which nothing else could run, so a thread judges it. */
const LONGEST_QUICK_TEXT = 300_000

const judge = async <Name extends keyof Verdicts>(
  name: Name,
  sql: string,
  dialect: SqlDialect,
): Promise<Verdicts[Name]> => {
  if (sql.length <= LONGEST_QUICK_TEXT) return sqlChecks[name](sql, dialect)
  const [verdict] = await once(new Worker(PROGRAM, { workerData: [name, sql, dialect] }), 'message')
  return verdict
}

/** A text is judged as the server of its connection reads it. */
export const registerSqlCheckHandlers = (
  requests: RequestTable,
  registry: Pick<ProviderRegistry, 'writeInUsualMode'>,
): void => {
  requests.handle('query', {
    analyzeSafety: async (sql, dialect, connectionId) =>
      judge('safety', await registry.writeInUsualMode(connectionId, sql), dialect),
  })
  requests.handle('insights', {
    validateReadOnlySql: async (sql, dialect, connectionId) =>
      judge('readOnly', await registry.writeInUsualMode(connectionId, sql), dialect),
  })
}
