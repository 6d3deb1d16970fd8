/*
 * Checks that SQL is judged by its dialect, and that a long script is judged without holding up
 * the program. The second needs the built worker in `dist`.
 */
import { expect, it } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { registerSqlCheckHandlers } from './sqlCheckHandlers'

it('judges SQL for the page, in the dialect it names', async () => {
  const requests = new RequestTable()
  registerSqlCheckHandlers(requests, {
    writeInUsualMode: async (connectionId, sql) => (connectionId === 'ansi' ? sql.replaceAll('"', '`') : sql),
  })
  // In MySQL the backslash escapes the quote, so all of it is one string. In SQLite the string
  // ends there, and DROP TABLE is a statement.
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

it.each([
  ['query:analyzeSafety', { severity: 'destructive', statementCount: 15_001 }],
  ['insights:validateReadOnlySql', { ok: false }],
])('%s judges a long script beside the program, which goes on answering', async (channel, verdict) => {
  const requests = new RequestTable()
  registerSqlCheckHandlers(requests, { writeInUsualMode: async (_, sql) => sql })
  // 15,000 lines of 32 characters make 480,000, more than the 300,000 that are judged in place, so
  // a worker thread takes over.
  const sql = `${"INSERT INTO t (a) VALUES ('x');\n".repeat(15_000)}DROP TABLE t`
  // The clock ticks only while this thread is free. A check in place would leave it at 0.
  let beats = 0
  const clock = setInterval(() => beats++, 5)
  expect(await requests.answer(channel, [sql, 'postgres', 'any'])).toMatchObject(verdict)
  clearInterval(clock)
  expect(beats).toBeGreaterThan(5)
})
