/*
 * Checks when a query can be read again in any session, and when only the user's own session gives
 * the same rows because earlier texts left settings, variables or temporary tables there. Each
 * case replays its texts through `runAll` and then asks `needsSession` about the query that came
 * last.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { SessionTexts } from './sessionTexts'

const SQL = 'SELECT temp FROM t LIMIT 10;'

const runAll = (dialect: SqlDialect, texts: string[]): SessionTexts => {
  const session = new SessionTexts(dialect, 'live')
  // The query is added last, so it counts as run under whatever the texts before it left behind.
  for (const text of [...texts, SQL]) session.add(text)
  return session
}

test.each<[SqlDialect, string]>([
  ['postgres', 'SET search_path TO test'],
  ['postgres', 'BEGIN; SET SESSION my.tenant = 5'],
  ['postgres', 'create local temp table own as select 1'],
  ['postgres', 'SELECT 1 AS one INTO TEMPORARY own'],
  ['postgres', "SELECT set_config('search_path', 'test', false)"],
  ['mysql', 'SET @a = 1'],
  ['mysql', 'SELECT @a:=1'],
  ['mysql', 'USE `test`; SELECT 1'],
  ['tsql', 'SELECT 1 USE test SELECT 2'],
  ['tsql', 'SELECT 1 AS a INTO #own'],
  ['oracle', 'ALTER SESSION SET CURRENT_SCHEMA = test'],
])('%s: rows read after %s are only the user’s session’s', (dialect, text) => {
  const session = runAll(dialect, [text])
  // The text with LIMIT 500 was not added itself, but is matched with the one that has LIMIT 10.
  // `SELECT id FROM t` was not added in either form and needs no session.
  expect(session.needsSession('SELECT temp FROM t LIMIT 500', true)).toBe(true)
  expect(() => session.needsSession(SQL)).toThrow('Run it in the SQL editor')
  expect(session.needsSession('SELECT id FROM t')).toBe(false)
  session.reset()
  // After the reset, what the query relied on is gone, so even a caller that could use the user's
  // session is refused.
  expect(() => session.needsSession(SQL, true)).toThrow('Run it in the SQL editor')
})

// These texts either take their change back, as `USE Live` returns to `live` in spite of the
// capital, or hold a SET or USE that doesn't alter what the query reads.
test.each<[SqlDialect, string[]]>([
  ['postgres', ['SET search_path = test', 'RESET search_path']],
  ['postgres', ['SET search_path = test; SET search_path TO DEFAULT']],
  ['postgres', ['CREATE TEMP TABLE own (id int)', 'DISCARD ALL']],
  ['postgres', ['SET statement_timeout = 0', 'SET LOCAL search_path = test', 'UPDATE t SET schema = 1']],
  ['mysql', ['USE test;', 'USE Live;', 'SET autocommit = 0']],
  ['tsql', ['SET NOCOUNT ON', 'USE test', 'USE [live]', 'UPDATE t SET a.b = 1']],
  ['tsql', ['DECLARE @a int; SET @a = 1; SELECT @a', "SELECT 1 AS a OPTION (USE HINT('FORCE_LEGACY'))"]],
  ['oracle', ['DECLARE a NUMBER; BEGIN a := 1; END;']],
])('%s: after %s any session gives the same rows', (dialect, texts) => {
  expect(runAll(dialect, texts).needsSession(SQL)).toBe(false)
})

test('a long script is looked through in a moment', () => {
  // About 1.25 million characters without a semicolon, so statements can't be told apart by
  // cutting at semicolons. The USE at the very end is found only if the whole text is looked
  // through.
  const script = `SET NOCOUNT ON ${'INSERT INTO t VALUES (1) '.repeat(50_000)}`
  const start = process.cpuUsage()
  expect(runAll('tsql', [`${script} USE test`]).needsSession(SQL, true)).toBe(true)
  expect(runAll('tsql', [script]).needsSession(SQL)).toBe(false)
  // CPU time in microseconds, so 5 seconds for both runs; unlike elapsed time, it doesn't grow
  // while other processes keep the machine busy.
  expect(process.cpuUsage(start).user).toBeLessThan(5_000_000)
})
