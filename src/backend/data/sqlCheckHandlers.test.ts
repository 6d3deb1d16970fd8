import { expect, it } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { registerSqlCheckHandlers } from './sqlCheckHandlers'

it('judges SQL for the page, in the dialect it names', async () => {
  const requests = new RequestTable()
  registerSqlCheckHandlers(requests, {
    writeInUsualMode: async (connectionId, sql) => (connectionId === 'ansi' ? sql.replaceAll('"', '`') : sql),
  })
  const sql = "SELECT '\\'; DROP TABLE t; -- '"
  expect(await requests.answer('query:analyzeSafety', [sql, 'mysql', 'usual'])).toMatchObject({ safe: true })
  expect(await requests.answer('query:analyzeSafety', [sql, 'sqlite', 'usual'])).toMatchObject({
    safe: false,
  })
  expect(await requests.answer('insights:validateReadOnlySql', [sql, 'mysql', 'usual'])).toEqual({ ok: true })
  expect(await requests.answer('insights:validateReadOnlySql', [sql, 'sqlite', 'usual'])).toMatchObject({
    ok: false,
  })
})
