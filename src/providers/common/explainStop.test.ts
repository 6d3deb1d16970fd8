/*
 * Checks when the error of a stopped run also warns that a part of the change may have stayed.
 */
import { expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { explainStop } from './explainStop'
import { StoppedError } from './runningQueries'

/**
 * Anything added to the bare message counts as the warning.
 */
const isUnclear = (dialect: SqlDialect, sql: string, hasHit = true): boolean => {
  const failure = Object.assign(new StoppedError('Query cancelled.'), { hasHit })
  return explainStop(failure.message, failure, sql, dialect) !== 'Query cancelled.'
}

// PostgreSQL and MySQL need a match in their pattern. SQL Server and Oracle have none, so there a
// statement that does more than read is enough. Without a hit, the same texts give no warning.
test.each<[SqlDialect, string]>([
  ['postgres', 'CREATE UNIQUE INDEX CONCURRENTLY i ON t (a)'],
  ['postgres', 'SELECT 1; /* nightly */ CALL clean()'],
  ['mysql', 'BEGIN NOT ATOMIC DELETE FROM a; DELETE FROM b; END'],
  ['mysql', "EXECUTE IMMEDIATE 'CALL clean()'"],
  ['tsql', 'DELETE t'],
  ['tsql', 'USE master RESTORE DATABASE shop FROM DISK = 1'],
  ['tsql', 'SELECT 1\nGO\nclean_up'],
  ['oracle', 'DELETE FROM t'],
])('on %s, a part of “%s” may stay when it is stopped', (dialect, sql) => {
  expect(isUnclear(dialect, sql)).toBe(true)
  expect(isUnclear(dialect, sql, false)).toBe(false)
})

// Some of these hold the telling words where they don't count: CALL in a quoted text, END after a
// CASE, CONCURRENTLY after MATERIALIZED VIEW.
test.each<[SqlDialect, string]>([
  ['postgres', "INSERT INTO t VALUES ('CALL') ON CONFLICT DO NOTHING"],
  ['postgres', 'CREATE INDEX i ON t (a)'],
  ['postgres', 'REFRESH MATERIALIZED VIEW CONCURRENTLY sales'],
  ['mysql', 'BEGIN; UPDATE t SET a = CASE a WHEN 1 THEN 2 END; COMMIT'],
  ['mysql', 'ALTER TABLE t ADD late int'],
  ['tsql', "SET NOCOUNT ON DECLARE @a int = 1; SELECT ISNULL(a, '') FROM t WITH (NOLOCK) WHERE a = @a"],
  ['tsql', 'SELECT 1\nGO\nSELECT 2\nGO'],
  ['oracle', "(SELECT REPLACE(updated, 'x') FROM t) UNION SELECT 'delete' FROM dual;"],
])('on %s, nothing of “%s” stays when it is stopped', (dialect, sql) => {
  expect(isUnclear(dialect, sql)).toBe(false)
})
