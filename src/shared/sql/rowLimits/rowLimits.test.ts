/*
 * Checks how a statement's own row limit is found, changed and removed, and what follows from it
 * for the rows fetched and the text run again. One table runs the same texts through detection,
 * change and removal; a second lists texts that must pass through untouched. The rest covers MySQL
 * strings, odd limit values and the choice between whole text and selection.
 */
import { describe, expect, it } from 'vitest'
import { applySqlRowLimit } from './applySqlRowLimit'
import { chooseRowLimit } from './chooseRowLimit'
import { detectSqlRowLimit, findTopLevelLimitClause } from './findTopLevelLimitClause'
import { formatRowLimitLabel, normalizeRowLimit } from './rowLimit'
import { rowLimitToSend } from './rowLimitToSend'

// Each text with its limit, what it becomes with 50 rows and with all of them.
it.each([
  ['SELECT TOP 10 * FROM t', 10, 'SELECT TOP 50 * FROM t', 'SELECT * FROM t'],
  [
    'select distinct top(5)name from t;',
    5,
    'select distinct top(50)name from t;',
    'select distinct name from t;',
  ],
  ['SELECT TOP (10) name FROM t', 10, 'SELECT TOP (50) name FROM t', 'SELECT name FROM t'],
  ['SELECT TOP 7\r\n a FROM t', 7, 'SELECT TOP 50\r\n a FROM t', 'SELECT\r\n a FROM t'],
  ['SELECT TOP 10 a FROM t LIMIT 5', 10, 'SELECT TOP 50 a FROM t LIMIT 5', 'SELECT a FROM t LIMIT 5'],
  [
    'WITH c AS (SELECT TOP 3 a FROM t) SELECT TOP 7 a FROM c',
    7,
    'WITH c AS (SELECT TOP 3 a FROM t) SELECT TOP 50 a FROM c',
    'WITH c AS (SELECT TOP 3 a FROM t) SELECT a FROM c',
  ],
  ['SELECT * FROM t LIMIT 100', 100, 'SELECT * FROM t LIMIT 50', 'SELECT * FROM t'],
  ['SELECT * FROM t\nLIMIT 100;\n', 100, 'SELECT * FROM t\nLIMIT 50;\n', 'SELECT * FROM t;\n'],
  [
    'SELECT * FROM t\r\n  LIMIT 0010 -- few',
    10,
    'SELECT * FROM t\r\n  LIMIT 50 -- few',
    'SELECT * FROM t\r\n -- few',
  ],
  ['SELECT * FROM t LIMIT 10 OFFSET 20', 10, 'SELECT * FROM t LIMIT 50 OFFSET 20', null],
  [
    'SELECT a FROM t FETCH FIRST 9 ROWS ONLY',
    9,
    'SELECT a FROM t FETCH FIRST 50 ROWS ONLY',
    'SELECT a FROM t',
  ],
  [
    'SELECT a FROM t OFFSET 5 ROWS FETCH NEXT 9 ROW ONLY',
    9,
    'SELECT a FROM t OFFSET 5 ROWS FETCH NEXT 50 ROW ONLY',
    null,
  ],
])('%j carries a limit of %d', (sql, limit, withFifty, withAll) => {
  expect(detectSqlRowLimit(sql)).toBe(limit)
  // The fraction is there to show that the limit is rounded down before it is written.
  expect(applySqlRowLimit(sql, 50.7)).toEqual({ sql: withFifty, modified: true })
  // A null in the table means that an OFFSET needs the clause, so asking for all rows must leave
  // the text alone.
  expect(applySqlRowLimit(sql, 0)).toEqual({ sql: withAll ?? sql, modified: withAll !== null })
  // A clause is found here too, but writing the same number changes nothing, and modified must say
  // so.
  expect(applySqlRowLimit(withFifty, 50)).toEqual({ sql: withFifty, modified: false })
})

// The number with 400 zeros turns into Infinity and is refused, and LIMIT 0 is no limit because 0
// stands for all rows. In "LIMIT 5;;" the first semicolon is not the last token, so the text no
// longer counts as one statement. A top-level "go" rules a text out even as an alias.
it.each([
  '',
  '-- SELECT a FROM t LIMIT 5',
  'SELECT TOP 10 PERCENT a FROM t',
  'SELECT TOP 5 WITH TIES a FROM t ORDER BY a',
  'SELECT TOP (@n) a FROM t',
  'SELECT TOP 0 a FROM t',
  'SELECT a FROM t LIMIT 20, 10',
  'SELECT a FROM t LIMIT 0',
  'SELECT a FROM t LIMIT 1.5',
  'SELECT a FROM t LIMIT ALL',
  `SELECT a FROM t LIMIT 1${'0'.repeat(400)}`,
  'SELECT a FROM t LIMIT 5 OFFSET @n',
  'SELECT a FROM t LIMIT 5 FOR UPDATE',
  'SELECT a FROM t FETCH FIRST ROW ONLY',
  'SELECT a FROM t FETCH FIRST 5 ROWS WITH TIES',
  'WITH c AS (SELECT a FROM t LIMIT 5) SELECT a FROM c',
  'SELECT a FROM (SELECT TOP 5 a FROM t) x',
  'INSERT INTO u SELECT a FROM t LIMIT 5',
  'SELECT 1; SELECT a FROM t LIMIT 5',
  'SELECT a FROM t LIMIT 5;;',
  'SELECT a FROM t LIMIT 5\nGO',
  'SELECT a AS go FROM t LIMIT 5',
])('%j carries no limit and stays as it is', (sql) => {
  expect(findTopLevelLimitClause(sql)).toBeNull()
  expect(applySqlRowLimit(sql, 50)).toEqual({ sql, modified: false })
  expect(applySqlRowLimit(sql, 0)).toEqual({ sql, modified: false })
})

it("finds the limit behind a MySQL text's backslashes", () => {
  // MySQL reads \' as an escaped quote, so the next quote closes the string before LIMIT. In
  // Postgres the backslash is plain and the two quotes are a doubled one, so the string never
  // closes and swallows the LIMIT.
  const sql = "SELECT a FROM t WHERE b = '\\'' LIMIT 5"
  expect(detectSqlRowLimit(sql, 'mysql')).toBe(5)
  expect(detectSqlRowLimit(sql, 'postgres')).toBeNull()
})

it('makes a usable limit of any value', () => {
  const requested = [
    undefined,
    null,
    -1,
    Number.NaN,
    Number.POSITIVE_INFINITY,
    '7',
    100,
    500,
    1000,
    0,
    2500,
    10000.9,
  ]
  // The retired 100, 500 and 1000 give the default, while 2500 is no preset but stays.
  const used = [5000, 5000, 5000, 5000, 5000, 5000, 5000, 5000, 5000, 0, 2500, 10000]
  // map also passes the index, so a second parameter on either function would change these
  // results.
  expect(requested.map(normalizeRowLimit)).toEqual(used)
  expect([0, 5000, 100_000].map(formatRowLimitLabel)).toEqual(['All', '5,000', '100,000'])
})

// The larger of the two limits is sent, so a LIMIT 10 still sends the default 5000. A tab limit of
// 0 means all rows and overrides even TOP 20000.
it.each([
  ['SELECT TOP 20000 a FROM t', undefined, 20000],
  ['SELECT a FROM t LIMIT 10', undefined, 5000],
  ['SELECT a FROM t LIMIT 10', 10000, 10000],
  ['SELECT TOP 20000 a FROM t', 0, 0],
])('fetches for %j on a tab with the limit %s up to %d rows', (sql, tabLimit, sent) => {
  expect(rowLimitToSend(sql, tabLimit)).toBe(sent)
})

describe('another limit', () => {
  it('runs the whole text again, with the number in it changed', () => {
    const text = 'SELECT TOP 10 a FROM t'
    const changed = 'SELECT TOP 10000 a FROM t'
    expect(chooseRowLimit(text, undefined, 10000)).toEqual({
      text: changed,
      modified: true,
      run: { sql: changed, isSelection: false },
    })
  })

  it('runs only the selection again when a selection ran', () => {
    // As two statements, the whole text carries no limit and stays unmodified. The selection is a
    // single SELECT, so its number changes, and the INSERT does not run twice.
    const text = 'INSERT INTO log VALUES (1); SELECT * FROM log LIMIT 5;'
    expect(chooseRowLimit(text, 'SELECT * FROM log LIMIT 5', 10000)).toEqual({
      text,
      modified: false,
      run: { sql: 'SELECT * FROM log LIMIT 10000', isSelection: true },
    })
  })
})
