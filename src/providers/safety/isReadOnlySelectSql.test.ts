/*
 * Checks which texts isReadOnlySelectSql lets through, and with which reason it refuses the
 * others. The first table guards against refusing honest queries, the second fixes the exact
 * wording of the refusals. The third holds texts that seem to be one query but change data or run
 * other code on the given server. There only the refusal counts, not its reason.
 */
import { describe, expect, it } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isReadOnlySelectSql } from './isReadOnlySelectSql'

/**
 * Turns the result into one string, so that a failing test shows the reason for a refusal instead
 * of a bare false.
 */
const reasonFor = (sql: string, dialect?: SqlDialect): string => {
  const check = isReadOnlySelectSql(sql, dialect)
  return check.ok ? 'accepted' : check.reason
}
const notPermitted = (type: string) =>
  `${type} statements are not permitted in Vuzuveru (read-only queries only).`
/**
 * The word is the one that leads the statement after any EXPLAIN: EXPLAIN ANALYZE DELETE names
 * DELETE. A statement whose leading word is not recognised is named UNKNOWN.
 */
const leader = (word: string) =>
  `${word} statements are not permitted in Vuzuveru. Only read-only SELECT, WITH, VALUES, SHOW, or EXPLAIN queries are allowed.`
const keyword = (word: string) =>
  `Query contains non-read-only keyword ${word}, which is not permitted in Vuzuveru.`
const INTO =
  'SELECT ... INTO creates tables or files and is not permitted in Vuzuveru (read-only queries only).'
const MANY =
  'Multi-statement SQL could not be verified as read-only; Vuzuveru permits single read-only queries.'
const UNSURE = 'Unable to verify SQL query as read-only; execution blocked for safety.'

it.each<[SqlDialect, string]>([
  ['postgres', 'SELECT a FROM t;'],
  ['postgres', 'WITH c AS (SELECT 1 AS a) SELECT * FROM c'],
  ['postgres', 'VALUES (1), (2)'],
  ['postgres', 'SELECT 1; SELECT 2'],
  ['postgres', "SELECT 'DELETE FROM t; --', $$ DROP TABLE t; $$, E'it\\'s', $q$ it's $q$ FROM t"],
  ['postgres', 'EXPLAIN (ANALYZE, BUFFERS) SELECT a FROM t'],
  ['postgres', 'SELECT "delete" FROM t'],
  ['postgres', "SELECT REPLACE(a, 'x', 'y') FROM t WHERE b > now() - interval '1 day'"],
  ['duckdb', "SELECT [1, 2] AS a, {'b': 'it''s'} AS c FROM read_csv('x.csv')"],
  ['sqlite', 'SELECT [a b], `c`, "d""e" FROM t'],
  ['sqlite', 'EXPLAIN QUERY PLAN SELECT a FROM t'],
  ['sqlite', 'PRAGMA table_info(orders)'],
  ['sqlite', "PRAGMA table_info('a=b')"],
  ['sqlite', 'PRAGMA journal_mode'],
  ['sqlite', 'PRAGMA main.integrity_check'],
  ['mysql', 'SELECT a # the key\n, 5--1 AS b, "it\\"s; DELETE" FROM 2024_orders -- all'],
  ['mysql', 'SHOW CREATE TABLE t'],
  ['mysql', 'EXPLAIN t'],
  ['tsql', 'SELECT TOP 5 [set], "use" FROM t WITH (NOLOCK) OPTION (USE HINT (\'x\'), MAXDOP 1)'],
  ['tsql', 'SELECT 1\nGO'],
  ['tsql', "SELECT a.c FROM OPENROWSET(BULK 'x.txt', SINGLE_CLOB) AS a"],
  ['tsql', 'SELECT a FROM t WHERE a = 0x1F'],
  ['oracle', "SELECT q'[it's]' FROM dual"],
  ['oracle', 'SELECT nextval FROM counters'],
])('%s may run %s', (dialect, sql) => {
  expect(reasonFor(sql, dialect)).toBe('accepted')
})

// The same fault can get different reasons, depending on which check meets it. SELECT INTO has a
// message of its own, but with a GO line behind it the keyword INTO is named instead. Two SELECTs
// parted by a semicolon are accepted above, while two parted by GO can't be verified. For Oracle
// ids.nextval is refused, because it advances a sequence.
it.each<[SqlDialect, string, string]>([
  ['postgres', ' ', 'SQL query is empty.'],
  ['postgres', '-- a\n/* b */', 'SQL query contains only comments.'],
  ['postgres', 'DELETE FROM t', notPermitted('DELETE')],
  ['postgres', 'SELECT 1; DELETE FROM t', notPermitted('DELETE')],
  ['postgres', 'SELECT * INTO new_t FROM t', INTO],
  ['tsql', 'SELECT * INTO new_t FROM t\nGO', keyword('INTO')],
  ['mysql', "SELECT 1 UNION SELECT a FROM t INTO OUTFILE '/tmp/c.csv'", INTO],
  [
    'postgres',
    'WITH x AS (INSERT INTO t VALUES (1) RETURNING *) SELECT * FROM x',
    'Statement contains non-read-only INSERT operation, which is not permitted in Vuzuveru.',
  ],
  ['postgres', 'SELECT * FROM t FOR UPDATE', keyword('UPDATE')],
  ['postgres', 'EXPLAIN ANALYZE DELETE FROM t', leader('DELETE')],
  ['duckdb', "EXPLAIN ANALYZE COPY t TO 'x.csv'", leader('COPY')],
  ['tsql', 'SELECT 1\nGO\nSELECT 2', MANY],
  ['postgres', '(SELECT 1) ~ 2', leader('UNKNOWN')],
  [
    'sqlite',
    'PRAGMA journal_mode = WAL',
    'Write PRAGMA assignments are not permitted in Vuzuveru (read-only queries only).',
  ],
  [
    'sqlite',
    'PRAGMA journal_mode(WAL)',
    'PRAGMA journal_mode(...) may modify database settings and is not permitted in Vuzuveru.',
  ],
  ['sqlite', 'PRAGMA optimize', 'PRAGMA optimize mutates database state and is not permitted in Vuzuveru.'],
  [
    'sqlite',
    'PRAGMA table_info(t) x',
    'Unsupported or mutating PRAGMA statement is not permitted in Vuzuveru.',
  ],
  ['sqlite', 'PRAGMA drop', 'PRAGMA contains forbidden keyword DROP and is not permitted in Vuzuveru.'],
  ['postgres', "SELECT setval('ids', 1)", keyword('SETVAL')],
  ['tsql', 'SELECT NEXT VALUE FOR dbo.ids', keyword('NEXT VALUE FOR')],
  ['mysql', 'SELECT NEXT VALUE FOR ids', keyword('NEXT VALUE FOR')],
  ['oracle', 'SELECT ids.nextval FROM dual', keyword('NEXTVAL')],
])('%s may not run %s', (dialect, sql, reason) => {
  expect(reasonFor(sql, dialect)).toBe(reason)
})

describe('what only looks like a query', () => {
  it.each<[SqlDialect, string]>([
    ['mysql', "SELECT * FROM t /*! INTO OUTFILE '/tmp/c.csv' */"],
    ['mysql', "SELECT * FROM t /*M!100100 INTO OUTFILE '/tmp/c.csv' */"],
    ['mysql', "SELECT '\\''; HANDLER t OPEN; DELETE FROM t; -- '"],
    ['mysql', 'SELECT 1 /* /* */; DELETE FROM t; -- */'],
    ['mysql', 'SELECT 1 --1; DELETE FROM t'],
    ['mysql', "SELECT 1 # '\n; DELETE FROM t; -- '"],
    ['mysql', "SELECT /*+ QB_NAME(`*/ ' `) */ 1; DELETE FROM t; -- '"],
    ['mysql', "SELECT a, 1.5INTO OUTFILE '/tmp/c.csv' FROM t"],
    ['sqlite', 'SELECT 1 /* /* */; DELETE FROM t; -- */'],
    ['sqlite', "SELECT 1 AS [it's]; DELETE FROM t; SELECT 1 AS [it's]"],
    ['postgres', "SELECT '\\'; DELETE FROM t; --'"],
    ['postgres', "SELECT E'\\''; DELETE FROM t; --'"],
    ['postgres', "SELECT E'a'\n'\\''; DELETE FROM t; --'"],
    ['postgres', "SELECT $é$ ' $é$; DELETE FROM t; --'"],
    ['postgres', 'SELECT 1 AS a$x$; DELETE FROM t; SELECT 1 AS b$x$'],
    ['postgres', 'SELECT 1 -- x\r; DELETE FROM t'],
    ['postgres', 'SELECT 1 AS "it\'s"; DELETE FROM t; SELECT 1 AS "it\'s"'],
    ['postgres', 'SELECT U&"lo\\005fcreate"(7)'],
    ['postgres', "SELECT query_to_xml('SELECT next' || 'val(''ids'')', true, false, '')"],
    ['postgres', "SELECT * FROM ts_stat('SELECT next' || 'val(''ids'')::text::tsvector')"],
    ['sqlite', 'SELECT * FROM pragma_optimize(65535)'],
    ['duckdb', "SELECT 1 AS `it's`; DELETE FROM t; SELECT 1 AS `it's`"],
    ['tsql', 'SELECT a FROM t SHUTDOWN'],
    ['tsql', 'SELECT 1DELETE FROM t'],
    ['tsql', 'SELECT 1eEXEC sp_x'],
    ['tsql', 'SELECT 1 a KILL 55'],
    ['tsql', "SELECT * FROM OPENQUERY(other, 'DELETE FROM t; SELECT 1 AS a')"],
    ['tsql', "SELECT 1 AS [a]]'b]; DELETE FROM t; --'"],
    ['tsql', 'SELECT 1 -- x\rDELETE FROM t'],
    ['oracle', "SELECT q'[ ' ]' FROM dual; DELETE FROM t; --'"],
    ['oracle', "SELECT dbms_xmlquery.newcontext('begin delete from t; end;') FROM dual"],
  ])('%s: %j is refused', (dialect, sql) => {
    // Only the refusal is compared, so a change in which check catches a text first does not break
    // these rows.
    expect(isReadOnlySelectSql(sql, dialect).ok).toBe(false)
  })
})

it('refuses what is too deep to look into', () => {
  // With 20,000 nested parentheses a recursive walk may run out of stack. The guard must then
  // answer with a refusal rather than throw or accept.
  const deep = `SELECT ${'('.repeat(20_000)}1${')'.repeat(20_000)} INTO x`
  expect(isReadOnlySelectSql(deep, 'postgres').ok).toBe(false)
  // Even an empty comment of this kind blocks the query, with the reason for what can't be
  // verified.
  expect(reasonFor('SELECT 1 /*! */', 'mysql')).toBe(UNSURE)
})
