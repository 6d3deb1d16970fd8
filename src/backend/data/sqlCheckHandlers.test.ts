import { expect, it } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { registerSqlCheckHandlers } from './sqlCheckHandlers'

it('judges SQL for the page, in the dialect it names', async () => {
  const requests = new RequestTable()
  registerSqlCheckHandlers(requests)
  const sql = "SELECT '\\'; DROP TABLE t; -- '"
  expect(await requests.answer('query:analyzeSafety', [sql, 'mysql'])).toMatchObject({ safe: true })
  expect(await requests.answer('query:analyzeSafety', [sql, 'sqlite'])).toMatchObject({ safe: false })
  expect(await requests.answer('insights:validateReadOnlySql', [sql, 'mysql'])).toEqual({ ok: true })
  expect(await requests.answer('insights:validateReadOnlySql', [sql, 'sqlite'])).toMatchObject({ ok: false })
})
