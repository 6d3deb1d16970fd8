/*
 * Checks how analyzeSqlSafety judges a text: which findings it reports, in which order, and
 * whether a grammar or the fallback by words produced them. The tables run from plain statements
 * that parse, through scripts that the grammars don't read, to statements held inside others,
 * transactions and unusual forms of UPDATE. A text passes through the real splitting, parsing and
 * judging, as nothing is mocked. Most expectations compare the complete list of codes, so an extra
 * finding fails a test just as a missing one does.
 */
import { describe, expect, it } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { analyzeSqlSafety } from './analyzeSqlSafety'

/**
 * Reduces an analysis to its codes in the order reported. Two codes say too little alone, so their
 * statement type is added: DELETE FROM t WHERE 1 = 1 becomes 'TAUTOLOGICAL_WHERE DELETE'. Without
 * a dialect the analyzer falls back to postgres.
 */
const codes = (sql: string, dialect?: SqlDialect) =>
  analyzeSqlSafety(sql, dialect).findings.map(({ code, statementType }) =>
    code === 'TAUTOLOGICAL_WHERE' || code === 'UNPARSEABLE_FALLBACK' ? `${code} ${statementType}` : code,
  )

// A blank text and one of comments alone count 0 statements. The DELETE in the second row stands
// in a comment and must not be judged.
it.each([
  ['  ', 'Empty SQL statement.', 0],
  ['-- DELETE FROM t\n/* x */', 'Comment-only SQL statement.', 0],
  ['SELECT 1', 'Safe to execute (1 statement analyzed).', 1],
  ['SELECT 1; SELECT 2', 'Safe to execute (2 statements analyzed).', 2],
])('%j needs no confirmation: %s', (sql, summary, statementCount) => {
  // The whole object is compared, so a new field in the analysis has to be added here too. Texts
  // with nothing to run report 'ast' as well, because analyze returns before it chooses a parser.
  expect(analyzeSqlSafety(sql, 'postgres')).toEqual({
    safe: true,
    requiresConfirmation: false,
    severity: 'safe',
    statementCount,
    findings: [],
    parserUsed: 'ast',
    summary,
  })
})

describe('a parsed statement', () => {
  // A condition counts as tautological when its constants let each row through. In 2 > -1 + 1 the
  // right side folds to 0, and 2 > 0 is true. With OR one such side is enough, with AND both are
  // needed. NULL = NULL folds to false, and 1 = '1' compares a number with a string, so neither is
  // reported.
  it.each<[string, string[]]>([
    ['DELETE FROM t WHERE id = 1', []],
    ['DELETE FROM orders', ['DELETE_WITHOUT_WHERE']],
    ['DELETE FROM t WHERE 1 = 1', ['TAUTOLOGICAL_WHERE DELETE']],
    ['UPDATE t SET a = 1 WHERE id = 5 OR 1 = 1', ['TAUTOLOGICAL_WHERE UPDATE']],
    ['DELETE FROM t WHERE 1 = 1 AND id = 5', []],
    ['DELETE FROM t WHERE NOT 0', ['TAUTOLOGICAL_WHERE DELETE']],
    ['DELETE FROM t WHERE 2 > -1 + 1', ['TAUTOLOGICAL_WHERE DELETE']],
    ["DELETE FROM t WHERE 'a' = 'a'", ['TAUTOLOGICAL_WHERE DELETE']],
    ['DELETE FROM t WHERE 1', ['TAUTOLOGICAL_WHERE DELETE']],
    ['DELETE FROM t WHERE NULL = NULL', []],
    ["DELETE FROM t WHERE 1 = '1'", []],
    ['TRUNCATE TABLE t', ['TRUNCATE_STATEMENT']],
    ['ALTER TABLE t ADD c INT', ['ALTER_SCHEMA']],
    ['SELECT 1; DELETE FROM t', ['DELETE_WITHOUT_WHERE', 'MULTI_STATEMENT_DESTRUCTIVE']],
    ['INSERT INTO t VALUES (1)', []],
  ])('%s: %j', (sql, expected) => {
    // The rows use only syntax that these six dialects share, so one expected list must hold for
    // all of them.
    for (const dialect of ['tsql', 'mysql', 'sqlite', 'postgres', 'duckdb', 'oracle'] as const) {
      expect(codes(sql, dialect)).toEqual(expected)
      // The fallback might reach the same codes by words alone. This makes sure that the grammar
      // of the dialect really read the statement.
      expect(analyzeSqlSafety(sql, dialect).parserUsed).toBe('ast')
    }
  })

  // The third entry is the dialect, tsql if left out. When a DROP lists several objects, the
  // summary names the first: #stage, although orders is dropped too. Quotes around a name are left
  // out, as in INDEX By day.
  it.each<[sql: string, target: string, dialect?: SqlDialect]>([
    ['DROP VIEW sales.v_orders', 'VIEW sales.v_orders'],
    ['DROP TABLE #stage, orders', 'TABLE #stage'],
    ['DROP INDEX i ON t', 'INDEX i'],
    ['DROP INDEX public.i', 'INDEX public.i', 'postgres'],
    ['DROP INDEX "By day"', 'INDEX By day', 'postgres'],
    ['DROP TRIGGER sales.noted', 'TRIGGER sales.noted', 'mysql'],
  ])('%s names what it drops', (sql, target, dialect = 'tsql') => {
    expect(analyzeSqlSafety(sql, dialect).summary).toBe(`Destructive DROP ${target} statement detected.`)
  })

  it('may do to temporary tables what it likes', () => {
    // The four statements use different spellings of temporary targets: a # name, one qualified
    // with tempdb, one in brackets and a table variable. The list must be empty, so having several
    // statements is no finding by itself either.
    expect(
      codes('DROP TABLE #a, tempdb.dbo.#b; TRUNCATE TABLE [#a]; DELETE FROM @t; UPDATE #a SET b = 1', 'tsql'),
    ).toEqual([])
  })
})

describe('a script that no grammar reads', () => {
  // A GO line or a BEGIN TRY block sends these to the fallback, which must find where each
  // statement ends without semicolons. The WHERE of a following SELECT or of a joined subquery
  // must not count for the DELETE, while one on the next line must. Words inside a printed text
  // count for nothing. A statement with no specific finding is reported as UNPARSEABLE_FALLBACK,
  // since it could not be verified.
  it.each<[string, string[]]>([
    ['SET NOCOUNT ON\nDELETE FROM orders\nGO', ['DELETE_WITHOUT_WHERE']],
    ['SET NOCOUNT ON\r\n  UPDATE orders SET a = 1\r\nGO 2', ['UPDATE_WITHOUT_WHERE']],
    [
      'PRINT 1\nDELETE FROM #a\nDELETE FROM orders\nSELECT a FROM t WHERE b = 1\nGO',
      ['DELETE_WITHOUT_WHERE'],
    ],
    ['PRINT 1\nDELETE FROM orders\nWHERE id IN (\nSELECT id FROM t)\nGO', []],
    [
      'PRINT 1\nDELETE o FROM orders o JOIN (SELECT a FROM t WHERE b = 1) x ON x.a = o.a\nGO',
      ['DELETE_WITHOUT_WHERE'],
    ],
    ['BEGIN TRY DELETE FROM orders WHERE (1 = 1) END TRY', ['TAUTOLOGICAL_WHERE DELETE']],
    ["BEGIN TRY UPDATE t SET a = 'x' WHERE 'x' = 'X' END TRY", ['TAUTOLOGICAL_WHERE UPDATE']],
    ['BEGIN TRY DELETE FROM t WHERE id = 3 OR (TRUE) END TRY', ['TAUTOLOGICAL_WHERE DELETE']],
    ["PRINT 'DROP TABLE orders'\nGO", []],
    ['DROP TABLE IF EXISTS #tmp\nGO', []],
    ['DROP TABLE IF EXISTS dbo.orders\nGO', ['DROP_STATEMENT']],
    ['TRUNCATE TABLE orders\nGO\nSELECT 1', ['TRUNCATE_STATEMENT', 'MULTI_STATEMENT_DESTRUCTIVE']],
    ['ALTER TABLE t ADD c INT\nGO', ['ALTER_SCHEMA']],
    ['MERGE INTO t USING s ON t.a = s.a WHEN MATCHED THEN DELETE\nGO', ['UNPARSEABLE_FALLBACK MERGE']],
    ['DELETE FROM #tmp\nGO', ['UNPARSEABLE_FALLBACK UNKNOWN']],
    ['DELETE FROM t WHERE id = 1\nGO', ['UNPARSEABLE_FALLBACK UNKNOWN']],
    ['GRANT SELECT ON t TO u\nGO', ['UNPARSEABLE_FALLBACK UNKNOWN']],
    ['GO\n;\nGO', []],
  ])('%j: %j', (sql, expected) => {
    expect(codes(sql, 'tsql')).toEqual(expected)
    // Should a grammar learn to read one of these scripts, this fails, and the row no longer tests
    // the fallback.
    expect(analyzeSqlSafety(sql, 'tsql').parserUsed).toBe('lexer_fallback')
  })

  it('tells where a finding stands', () => {
    // The snippet holds the statement alone: the SELECT before it, the comment behind it and the
    // GO line are gone.
    const [finding] = analyzeSqlSafety('SELECT 1;\nDELETE FROM orders -- all\nGO', 'tsql').findings
    expect(finding).toEqual({
      code: 'DELETE_WITHOUT_WHERE',
      severity: 'destructive',
      statementType: 'DELETE',
      message: 'DELETE statement has no WHERE clause and will remove all rows.',
      snippet: 'DELETE FROM orders',
    })
  })
})

it.each<[SqlDialect, string, string[]]>([
  ['mysql', "SELECT '\\''; DROP TABLE x; -- '", ['DROP_STATEMENT', 'MULTI_STATEMENT_DESTRUCTIVE']],
  ['postgres', "SELECT '\\''; DROP TABLE x; -- '", []],
  ['postgres', "SELECT '\\'; DROP TABLE x; -- '", ['DROP_STATEMENT', 'MULTI_STATEMENT_DESTRUCTIVE']],
  ['mysql', "SELECT '\\'; DROP TABLE x; -- '", []],
  ['mysql', '/*!50000 DROP TABLE x */', ['DROP_STATEMENT']],
])('reads texts and comments as %s does: %s', (dialect, sql, expected) => {
  expect(codes(sql, dialect)).toEqual(expected)
})

const ALL_ROWS = ['DELETE_WITHOUT_WHERE']

// The outer statement looks harmless or is unreadable here, and the finding comes from what it
// holds. In WITH d AS (DELETE FROM t RETURNING *) the inner text is cut at its closing
// parenthesis, so a WHERE behind it does not limit the DELETE. An EXPLAIN without ANALYZE and a
// CREATE FUNCTION run nothing and give no finding. ON DELETE CASCADE and FOR UPDATE are no
// statements at all.
it.each<[SqlDialect, string, string[]]>([
  ['postgres', 'WITH d AS (DELETE FROM t RETURNING *) SELECT count(*) FROM d', ALL_ROWS],
  ['postgres', 'WITH d AS (\n  DELETE FROM t\n  RETURNING *) SELECT count(*) FROM d', ALL_ROWS],
  ['postgres', 'WITH d AS (DELETE FROM t RETURNING *) SELECT * FROM d WHERE id = 1', ALL_ROWS],
  ['postgres', 'WITH d AS (DELETE FROM t WHERE id = 1 RETURNING *) SELECT * FROM d', []],
  ['postgres', 'WITH d AS (\n  DELETE FROM t WHERE id = 1 RETURNING *\n) SELECT * FROM d', []],
  ['postgres', 'WITH d AS (DELETE FROM t WHERE true RETURNING *) TABLE d', ['TAUTOLOGICAL_WHERE DELETE']],
  ['postgres', 'WITH u AS (UPDATE t x SET a = 1 RETURNING *) SELECT 1', ['UPDATE_WITHOUT_WHERE']],
  ['postgres', 'COPY (DELETE FROM t RETURNING *) TO STDOUT', ['UNPARSEABLE_FALLBACK UNKNOWN', ...ALL_ROWS]],
  ['postgres', 'EXPLAIN ANALYZE DELETE FROM t', ALL_ROWS],
  ['postgres', 'EXPLAIN (BUFFERS, ANALYZE) UPDATE t SET a = 1', ['UPDATE_WITHOUT_WHERE']],
  ['postgres', 'EXPLAIN (VERBOSE) DELETE FROM t', []],
  ['postgres', 'DO $$ BEGIN DELETE FROM t; END $$', ALL_ROWS],
  [
    'postgres',
    "DO $x$ BEGIN FOR i IN 1..2 LOOP EXECUTE 'DROP TABLE t'; END LOOP; END $x$",
    ['DROP_STATEMENT'],
  ],
  ['postgres', "DO 'BEGIN PERFORM 1; DELETE FROM t WHERE a = ''x''; END'", []],
  ['postgres', 'CREATE FUNCTION f() RETURNS void LANGUAGE sql AS $$ DELETE FROM t $$', []],
  ['postgres', "SELECT 'DELETE FROM t', (SELECT 1) FROM t FOR UPDATE", []],
  ['postgres', 'INSERT INTO t VALUES (1) ON CONFLICT (id) DO UPDATE SET a = 1', []],
  ['postgres', 'CREATE TABLE u (a int REFERENCES t (a) ON DELETE CASCADE)', []],
  ['sqlite', 'WITH x AS (SELECT 1 WHERE 2) DELETE FROM t', ALL_ROWS],
  ['sqlite', 'WITH x AS (SELECT 1) DELETE FROM t WHERE id IN x', []],
  ['mysql', 'CREATE OR REPLACE TABLE t (id int)', ['DROP_STATEMENT']],
  ['mysql', 'CREATE OR REPLACE VIEW v AS SELECT 1', []],
  ['mysql', 'SET STATEMENT max_statement_time = 1 FOR DELETE FROM t', ALL_ROWS],
  ['mysql', "EXECUTE IMMEDIATE 'TRUNCATE TABLE t'", ['TRUNCATE_STATEMENT']],
  ['tsql', 'IF EXISTS (SELECT 1 FROM u WHERE a = 1) DELETE FROM t', ALL_ROWS],
  ['tsql', "EXEC(N'DELETE FROM t')", ALL_ROWS],
  ['tsql', 'IF 1 = 1 DELETE FROM t', ALL_ROWS],
  ['tsql', 'SET NOCOUNT ON DELETE FROM t', ALL_ROWS],
  ['tsql', 'SET NOCOUNT ON UPDATE t SET a = 1 WHERE id = 1 DELETE FROM t', ALL_ROWS],
  ['tsql', 'CREATE TABLE u (a int REFERENCES t (a) ON DELETE CASCADE ON UPDATE SET NULL)\nGO', []],
  ['tsql', "IF OBJECT_ID('t') IS NOT NULL DROP TABLE t", ['DROP_STATEMENT']],
  ['tsql', 'BEGIN TRAN\nALTER TABLE t DROP COLUMN a\nCOMMIT', ['ALTER_SCHEMA']],
  ['tsql', 'BEGIN TRAN DELETE FROM t WHERE 1 = 1 COMMIT', ['TAUTOLOGICAL_WHERE DELETE']],
  ['tsql', "IF OBJECT_ID('tempdb..#t') IS NOT NULL DROP TABLE #t", []],
])('a statement gets the finding of the one it holds: %s %j', (dialect, sql, expected) => {
  // Findings of the outer statement come first. COPY keeps its UNKNOWN, as only findings of held
  // statements are filtered by type, and a held finding that repeats an outer one is left out.
  expect(codes(sql, dialect)).toEqual(expected)
})

describe('a script with a transaction', () => {
  // Both row changes have a WHERE, so any finding must come from the statements around them.
  const CHANGES = 'UPDATE t SET a = 1 WHERE id = 1; DELETE FROM t WHERE id = 2; INSERT INTO t VALUES (1)'

  // Each row lists the dialects it is run for, because the words that open and close a transaction
  // differ. The last row holds a trigger whose body has semicolons and a DELETE without WHERE,
  // which is only stored.
  it.each<[dialects: SqlDialect[], before: string, after: string]>([
    [['sqlite', 'postgres', 'mysql', 'duckdb'], 'BEGIN', 'COMMIT'],
    [['sqlite', 'postgres', 'tsql', 'duckdb'], 'BEGIN TRANSACTION', 'ROLLBACK TRANSACTION'],
    [['sqlite', 'postgres', 'mysql'], 'SAVEPOINT s', 'ROLLBACK TO SAVEPOINT s; RELEASE SAVEPOINT s'],
    [['sqlite'], 'PRAGMA foreign_keys = OFF; BEGIN IMMEDIATE', 'END; PRAGMA foreign_keys = ON'],
    [['tsql'], 'SET TRANSACTION ISOLATION LEVEL READ COMMITTED; BEGIN TRAN x', 'COMMIT TRAN x'],
    [['sqlite'], 'BEGIN; CREATE TRIGGER g AFTER INSERT ON t BEGIN DELETE FROM u; SELECT 1; END', 'COMMIT'],
  ])('is judged by its changes: %j %s', (dialects, before, after) => {
    for (const dialect of dialects) {
      expect(codes(`${before};\n${CHANGES};\n${after};`, dialect)).toEqual([])
      // The same script with one unlimited UPDATE must be reported, which shows that the empty
      // list above does not come from overlooking the changes.
      const withoutWhere = `${before};\n${CHANGES};\nUPDATE t SET a = 1;\n${after}`
      expect(codes(withoutWhere, dialect)).toEqual(['UPDATE_WITHOUT_WHERE', 'MULTI_STATEMENT_DESTRUCTIVE'])
    }
  })
})

// The word WHERE occurs in several rows without limiting the UPDATE: as a quoted column name, in a
// text, in the subquery that is updated, and in the SELECT of the CATCH block.
it.each<[SqlDialect, string]>([
  ['sqlite', 'UPDATE OR IGNORE t SET a = 1'],
  ['sqlite', 'WITH x AS (SELECT 1) UPDATE t INDEXED BY i SET a = 1'],
  ['mysql', 'WITH x AS (SELECT 1) UPDATE LOW_PRIORITY IGNORE t PARTITION (p) SET a = 1'],
  ['oracle', 'BEGIN UPDATE "my t" SET "where" = 1; END;'],
  ['oracle', 'BEGIN UPDATE (SELECT a FROM t WHERE b = 1) SET a = 1; END;'],
  ['tsql', "BEGIN UPDATE [my t] SET a = 'x where y' END"],
  ['tsql', 'BEGIN TRY UPDATE t SET a = 1 END TRY BEGIN CATCH SELECT 1 WHERE 1 = 2 END CATCH'],
])('an UPDATE of every row is found in any form: %s %s', (dialect, sql) => {
  // Other findings may accompany this one, depending on how the script was read, so the list is
  // not compared as a whole.
  expect(codes(sql, dialect)).toContain('UPDATE_WITHOUT_WHERE')
})

it('answers soon, also for a long script', () => {
  // About 920,000 characters, far above the length up to which held statements are parsed again.
  // The DROP stands at the very end, so the analysis cannot stop early and still pass.
  const script = "INSERT INTO t (a, b) VALUES (1, 'some text');\n".repeat(20_000)
  // Not by the clock, which also runs while other programs have the processor.
  const start = process.cpuUsage()
  expect(analyzeSqlSafety(`${script}DROP TABLE t`, 'mysql').severity).toBe('destructive')
  // cpuUsage counts in microseconds and subtracts the earlier reading, so the limit is five
  // seconds of processor time.
  expect(process.cpuUsage(start).user).toBeLessThan(5_000_000)
})
