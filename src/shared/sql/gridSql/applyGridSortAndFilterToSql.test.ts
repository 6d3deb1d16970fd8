/*
 * Checks how the sorting, filters and search of a grid are written into a SQL statement, by
 * comparing the resulting text. The cases go through rewrite, which builds the options from a
 * short notation and also checks the modified flag. The tables follow the possible outcomes:
 * clauses put into the statement itself, a statement wrapped as _q, one wrapped with a list of
 * column names, and one left as it is. Between them stand the conditions that a filter text
 * becomes for each dialect and column type.
 */
import { describe, expect, test } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { applyGridSortAndFilterToSql } from './applyGridSortAndFilterToSql'
import type { GridSqlOptions } from './gridClauses'

/** Columns are written as "name" or "name type", sort keys as "name" or "-name", filters as "name: text". */
interface Grid {
  columns?: string[]
  sort?: string[]
  filter?: string[]
  search?: string
  /**
   * The columns that a search covers. The Oracle case gives none, and there the search falls back
   * on the columns whose types it can read as text.
   */
  visible?: string[]
}

const rewrite = (dialect: SqlDialect, sql: string, grid: Grid) => {
  const options: GridSqlOptions = {
    dialect,
    sorting: (grid.sort ?? []).map((key) => ({ id: key.replace(/^-/, ''), desc: key.startsWith('-') })),
    columnFilters: (grid.filter ?? []).map((text) => {
      // Only the first ": " ends the name, because the rest is joined again. "id: is:null" gives
      // the value "is:null", whose own colon has no blank behind it.
      const [id = '', ...value] = text.split(': ')
      return { id, value: value.join(': ') }
    }),
    globalFilter: grid.search ?? '',
    columns: (grid.columns ?? []).map((text) => {
      // Takes the first two words, so a type written with a blank would be cut short.
      const [name = '', dataType = ''] = text.split(' ')
      return { name, dataType, nullable: true }
    }),
    visibleColumnNames: grid.visible ?? [],
  }
  const result = applyGridSortAndFilterToSql(sql, options)
  // Holds for every case, also for those that must leave the statement alone.
  expect(result.modified).toBe(result.sql !== sql)
  return result.sql
}

/**
 * A case that lists its own columns replaces all of these, since its grid is spread after them.
 */
const columns = ['id int', 'name text', 'total int']

// New clauses must land where the grammar wants them: before LIMIT, OPTION, FOR XML and a trailing
// comment, but behind FOR SYSTEM_TIME, which belongs to the table. An old ORDER BY gives way to
// the new one. The old condition gets parentheses, because AND binds tighter than OR: without
// them, rows with a = 1 would pass whatever their total.
describe('the statement is sorted and filtered in place', () => {
  // A WHERE can't use an alias of the select list, so a filter on amount is written with o.total.
  // PostgreSQL can't order json, hence the cast to TEXT. In the Oracle rows the search leaves out
  // BLOB, LONG and the geometry, and a CLOB is compared and sorted by its first 1000 characters.
  test.each<[SqlDialect, string, Grid, string]>([
    [
      'postgres',
      'SELECT * FROM orders;',
      { sort: ['-total'] },
      'SELECT * FROM orders\nORDER BY "total" DESC;',
    ],
    [
      'postgres',
      'SELECT * FROM orders',
      { filter: ['name: bob'] },
      `SELECT * FROM orders\nWHERE "name" ILIKE '%bob%'`,
    ],
    [
      'postgres',
      'SELECT * FROM orders WHERE a = 1 OR b = 2 ORDER BY id LIMIT 10;',
      { sort: ['name'], filter: ['total: >= 5'] },
      'SELECT * FROM orders WHERE (a = 1 OR b = 2)\n  AND "total" >= 5 ORDER BY "name" ASC LIMIT 10;',
    ],
    [
      'postgres',
      'SELECT o.id, o.total AS amount FROM orders o LIMIT 10',
      { columns: ['id int', 'amount int'], sort: ['amount'], filter: ['amount: =5'] },
      'SELECT o.id, o.total AS amount FROM orders o\nWHERE o.total = 5\nORDER BY o.total ASC\nLIMIT 10',
    ],
    [
      'tsql',
      'SELECT TOP (5) WITH TIES c.name, o.id FROM orders o JOIN customers c ON c.id = o.id ORDER BY o.id',
      { filter: ['name: [Łódź]'] },
      "SELECT TOP (5) WITH TIES c.name, o.id FROM orders o JOIN customers c ON c.id = o.id\nWHERE c.name LIKE N'%[[]Łódź]%'\nORDER BY o.id",
    ],
    [
      'oracle',
      'SELECT * FROM t',
      { columns: ['PICTURE BLOB', 'OLD LONG', 'SHAPE MDSYS.SDO_GEOMETRY', 'NOTE CLOB'], search: 'x' },
      `SELECT * FROM t\nWHERE (LOWER("NOTE") LIKE LOWER('%x%'))`,
    ],
    [
      'oracle',
      'SELECT * FROM t',
      { columns: ['NOTE CLOB'], sort: ['NOTE'], filter: ['NOTE: =x'] },
      `SELECT * FROM t\nWHERE DBMS_LOB.SUBSTR("NOTE", 1000, 1) = 'x'\nORDER BY DBMS_LOB.SUBSTR("NOTE", 1000, 1) ASC`,
    ],
    ['sqlite', 'SELECT * FROM a -- note', { sort: ['x'] }, 'SELECT * FROM a\nORDER BY "x" ASC -- note'],
    [
      'sqlite',
      "SELECT COUNT(*) cnt, x AS 'y' FROM a GROUP BY x",
      { sort: ['cnt', '-x'] },
      `SELECT COUNT(*) cnt, x AS 'y' FROM a GROUP BY x\nORDER BY "cnt" ASC, "x" DESC`,
    ],
    [
      'duckdb',
      'SELECT name, COUNT(*) FROM a GROUP BY name',
      { columns: ['name text', 'count_star() bigint'], sort: ['-count_star()'] },
      'SELECT name, COUNT(*) FROM a GROUP BY name\nORDER BY COUNT(*) DESC',
    ],
    [
      'postgres',
      'SELECT name, COUNT(*) FROM a GROUP BY name',
      { columns: ['name text', 'count 20'], sort: ['count'] },
      'SELECT name, COUNT(*) FROM a GROUP BY name\nORDER BY "count" ASC',
    ],
    [
      'postgres',
      'SELECT o.data AS d FROM orders o',
      { columns: ['d json'], sort: ['-d'] },
      'SELECT o.data AS d FROM orders o\nORDER BY CAST(o.data AS TEXT) DESC',
    ],
    [
      'mysql',
      'SELECT t.limit FROM t WHERE t.limit > 5',
      { sort: ['limit'] },
      'SELECT t.limit FROM t WHERE t.limit > 5\nORDER BY t.limit ASC',
    ],
    [
      'tsql',
      'SELECT * FROM prices FOR SYSTEM_TIME ALL FOR XML AUTO',
      { sort: ['id'], filter: ['id: is:null'] },
      'SELECT * FROM prices FOR SYSTEM_TIME ALL\nWHERE [id] IS NULL\nORDER BY [id] ASC\nFOR XML AUTO',
    ],
    [
      'tsql',
      'SELECT * FROM t OPTION (RECOMPILE);',
      { sort: ['id'], filter: ['id: is:null'] },
      'SELECT * FROM t\nWHERE [id] IS NULL\nORDER BY [id] ASC OPTION (RECOMPILE);',
    ],
    ['sqlite', 'SELECT * FROM t WHERE;', { filter: ['a: !null'] }, 'SELECT * FROM t WHERE "a" IS NOT NULL;'],
    [
      'postgres',
      'SELECT id FROM a UNION ALL SELECT b.id FROM b WHERE b.id > 1',
      { sort: ['id'] },
      'SELECT id FROM a UNION ALL SELECT b.id FROM b WHERE b.id > 1\nORDER BY "id" ASC',
    ],
  ])('%s: %s %j', (dialect, sql, grid, expected) => {
    expect(rewrite(dialect, sql, { columns, ...grid })).toBe(expected)
  })
})

// An aggregate can't stand in WHERE, and a filter inside a statement with an offset would change
// which rows are skipped. The statement therefore becomes a subquery, and the filter uses its
// output names.
describe('the statement is wrapped where a filter cannot reach its column', () => {
  // SQL Server refuses ORDER BY in a subquery without TOP or an offset, so it is dropped there but
  // kept with TOP 5, where it decides which rows are taken. WITH, OPTION and the last comment stay
  // outside. The column n has no known type here, so its 1 is written as '1'. Oracle needs quotes
  // around _q, as a plain name can't begin with an underscore.
  test.each<[SqlDialect, string, Grid, string]>([
    [
      'tsql',
      'SELECT region, SUM(amount) AS total FROM sales GROUP BY region ORDER BY total DESC;',
      { filter: ['total: >1000'] },
      'SELECT *\nFROM (\n  SELECT region, SUM(amount) AS total FROM sales GROUP BY region\n) AS _q\nWHERE [total] > 1000;',
    ],
    [
      'tsql',
      'SELECT TOP 5 region, SUM(amount) AS total\nFROM sales GROUP BY region ORDER BY total DESC',
      { filter: ['total: >1000'], sort: ['region'] },
      'SELECT *\nFROM (\n  SELECT TOP 5 region, SUM(amount) AS total\n  FROM sales GROUP BY region ORDER BY total DESC\n) AS _q\nWHERE [total] > 1000\nORDER BY [region] ASC',
    ],
    [
      'tsql',
      'SELECT id, COUNT(*) AS n FROM t GROUP BY id ORDER BY id OPTION (MAXDOP 1) -- why',
      { filter: ['n: =1'] },
      "SELECT *\nFROM (\n  SELECT id, COUNT(*) AS n FROM t GROUP BY id\n) AS _q\nWHERE [n] = '1' OPTION (MAXDOP 1) -- why",
    ],
    [
      'tsql',
      'WITH c AS (\nSELECT 1 AS id)\nSELECT id, COUNT(*) AS n FROM c GROUP BY id',
      { filter: ['n: =1'] },
      "WITH c AS (\nSELECT 1 AS id)\nSELECT *\nFROM (\n  SELECT id, COUNT(*) AS n FROM c GROUP BY id\n) AS _q\nWHERE [n] = '1'",
    ],
    [
      'oracle',
      'SELECT id FROM a MINUS SELECT id FROM b',
      { filter: ['total: 12', 'id: =5'] },
      `SELECT *\nFROM (\n  SELECT id FROM a MINUS SELECT id FROM b\n) "_q"\nWHERE LOWER(TO_CHAR("total")) LIKE LOWER('%12%')\n  AND "id" = 5`,
    ],
    [
      'sqlite',
      'SELECT a.name FROM a, b',
      { search: ' is:null ', visible: ['id', 'name'] },
      `SELECT *\nFROM (\n  SELECT a.name FROM a, b\n) AS _q\nWHERE ("id" LIKE '%is:null%' OR "name" LIKE '%is:null%')`,
    ],
    [
      'mysql',
      'SELECT id FROM a ORDER BY id LIMIT 20, 10',
      { filter: ['id: =5'] },
      'SELECT *\nFROM (\n  SELECT id FROM a ORDER BY id LIMIT 20, 10\n) AS _q\nWHERE `id` = 5',
    ],
    [
      'postgres',
      'SELECT to_json(a) AS j FROM a OFFSET 2',
      { columns: ['j json'], sort: ['j'] },
      'SELECT *\nFROM (\n  SELECT to_json(a) AS j FROM a OFFSET 2\n) AS _q\nORDER BY CAST("j" AS TEXT) ASC',
    ],
  ])('%s: %s %j', (dialect, sql, grid, expected) => {
    expect(rewrite(dialect, sql, { columns, ...grid })).toBe(expected)
  })

  // Wrapping indents the statement by two blanks, but a line that begins inside a quoted text must
  // stay put, or the blanks would become part of the value. So b' and d$$ keep their place while
  // COUNT(*) moves in.
  test('a text that spans lines keeps its value', () => {
    const sql = "SELECT 'a\nb' AS x,\nCOUNT(*) FROM t GROUP BY $$c\nd$$"
    expect(rewrite('postgres', sql, { filter: ['x: is:null'] })).toContain(
      "  SELECT 'a\nb' AS x,\n  COUNT(*) FROM t GROUP BY $$c\nd$$\n)",
    )
  })
})

// A join can return two columns called id, which the grid tells apart as id and id_2. The filter
// must reach the right one: id_2 is c.id, the second in the select list. COUNT(*) OVER () takes
// the name count, so o.count becomes count_2.
describe('each grid column finds its own expression', () => {
  const join = 'FROM orders o JOIN customers c ON c.id = o.customer_id'
  test.each<[string, string[], string, string]>([
    [`SELECT o.id, c.id ${join}`, ['id', 'id_2'], 'id', 'o.id'],
    [`SELECT o.id, c.id ${join}`, ['id', 'id_2'], 'id_2', 'c.id'],
    [`SELECT o.id, c.id ${join}`, [], 'id_2', 'c.id'],
    [`SELECT o.id, c.ID ${join}`, ['id', 'ID'], 'ID', 'c.ID'],
    [`SELECT COUNT(*) OVER (), o.count ${join}`, ['count', 'count_2'], 'count_2', 'o.count'],
    [`SELECT o.*, c.id ${join}`, ['id', 'customer_id', 'id_2'], 'id_2', 'c.id'],
    [`SELECT o.id, c.id, CASE WHEN a THEN b ELSE c END ${join}`, ['id', 'id_2', 'case'], 'id', 'o.id'],
    [`SELECT c.total * 2 twice, c.id ${join}`, ['twice', 'id'], 'id', 'c.id'],
    [`SELECT c."my ""id""" x, o.id ${join}`, ['x', 'id'], 'x', 'c."my ""id"""'],
  ])('%s with %j: %s is %s', (sql, names, id, expression) => {
    expect(rewrite('postgres', sql, { columns: names, filter: [`${id}: is:null`] })).toBe(
      `${sql}\nWHERE ${expression} IS NULL`,
    )
  })

  // Nothing in the statement spells out a column that comes from o.*, and a bare id would be
  // ambiguous in the join. The list behind _q names the columns as the grid does, so the filter
  // can use the grid's name.
  test.each([
    ['id', 'customer_id', 'id_2'],
    ['id', 'customer_id', 'ID'],
  ])('a column that comes out of a star is looked for around the statement', (...columns) => {
    const sql = rewrite('postgres', `SELECT o.*, c.id ${join}`, { columns, filter: ['id: is:null'] })
    expect(sql).toBe(
      `WITH _q (${columns.map((name) => `"${name}"`).join(', ')}) AS (\n  SELECT o.*, c.id ${join}\n)\nSELECT *\nFROM _q\nWHERE "id" IS NULL`,
    )
  })

  // With a single table phone_2 can only be a real column, so its name is written. With a join it
  // may be the second phone, a name the database doesn't know, so its place is written: third in
  // the grid, hence 3.
  test('a column whose name may be another’s too is sorted by its place', () => {
    const sort = (sql: string, id: string) =>
      rewrite('postgres', sql, { columns: ['id', 'phone', 'phone_2'], sort: [id] }).split('ORDER BY ')[1]
    expect(sort('SELECT * FROM people', 'phone_2')).toBe('"phone_2" ASC')
    expect(sort('SELECT * FROM people JOIN firms ON true', 'phone_2')).toBe('3 ASC')
    expect(sort('SELECT * FROM people JOIN firms ON true', 'id')).toBe('"id" ASC')
  })

  // COUNT(*) has no name on SQL Server, which refuses a subquery with a nameless column. The list
  // of names is thus needed even when the filter is on region.
  test('on SQL Server a column without a name gets the one that the grid shows', () => {
    const sql = 'SELECT region, COUNT(*) FROM sales GROUP BY region'
    const columns = ['region varchar', 'column_2 int']
    for (const [filter, condition] of [
      ['column_2: >5', '[column_2] > 5'],
      ['region: =x', "[region] = 'x'"],
    ] as const)
      expect(rewrite('tsql', sql, { columns, filter: [filter] })).toBe(
        `WITH _q ([region], [column_2]) AS (\n  ${sql}\n)\nSELECT *\nFROM _q\nWHERE ${condition}`,
      )
  })

  // Sorting needs no wrapping: ORDER BY accepts the place of a column, also behind a UNION.
  test.each([
    'SELECT region, COUNT(*) FROM sales GROUP BY region',
    'SELECT region, 1 FROM sales UNION ALL SELECT region, 2 FROM archive',
    "SELECT 'north', 1 UNION SELECT 'south', 2",
  ])('on SQL Server a column without a name is sorted by its place: %s', (sql) => {
    expect(rewrite('tsql', sql, { columns: ['region varchar', 'column_2 int'], sort: ['-column_2'] })).toBe(
      `${sql}\nORDER BY 2 DESC`,
    )
  })

  // A WITH can't stand inside another one's parentheses, so _q joins the existing list after a
  // comma, behind c, which it reads.
  test('on SQL Server the names come behind the WITH that is there', () => {
    const sql = rewrite('tsql', 'WITH c AS (SELECT 1 AS id)\nSELECT * FROM c, c AS d', {
      columns: ['id', 'id_2'],
      filter: ['id_2: is:null'],
    })
    expect(sql).toBe(
      'WITH c AS (SELECT 1 AS id), _q ([id], [id_2]) AS (\n  SELECT * FROM c, c AS d\n)\nSELECT *\nFROM _q\nWHERE [id_2] IS NULL',
    )
  })
})

// SQLite may hold a number or a text in the same column, so 7 is looked for as both; 07 is only a
// text. On MySQL '\\' is one backslash or two, depending on the session's mode, and the REPLACE
// with LEFT brings both to one. Without an operator even an int column is searched with LIKE.
test.each<[SqlDialect, string, string, string]>([
  ['postgres', 'int', '= 7', '= 7'],
  ['postgres', 'text', '= 7', "= '7'"],
  ['tsql', 'bit', '= true', "= 'true'"],
  ['sqlite', 'text', '= 7', "IN (7, '7')"],
  ['sqlite', 'text', '!= 7', "NOT IN (7, '7')"],
  ['sqlite', 'text', '= 07', "= '07'"],
  ['sqlite', 'text', '= NaN', "= 'NaN'"],
  ['mysql', 'time', '> 7', '> 7'],
  ['postgres', 'text', '!= 7', "<> '7'"],
  ['postgres', 'text', "O'Hara", "ILIKE '%O''Hara%'"],
  ['postgres', 'text', '50%_off', "ILIKE '%50%_off%'"],
  ['postgres', 'text', 'C:\\new', "ILIKE '%C:\\\\new%'"],
  ['mysql', 'text', 'C:\\new', String.raw`LIKE REPLACE('%C:\\new%', '\\', LEFT('\\', 1)) ESCAPE '|'`],
  ['mysql', 'text', "=\\' OR 1=1 -- ", String.raw`= REPLACE('\\'' OR 1=1 --', '\\', LEFT('\\', 1))`],
  ['duckdb', 'text', 'C:\\new', "ILIKE '%C:\\new%'"],
  ['sqlite', 'int', '-3.5', "LIKE '%-3.5%'"],
])('%s, %s column, filter %s: %s', (dialect, type, filter, condition) => {
  const sql = rewrite(dialect, 'SELECT * FROM t', { columns: [`x ${type}`], filter: [`x: ${filter}`] })
  // Cuts off everything up to the column, whatever quotes the dialect puts around x, and leaves
  // the bare condition.
  expect(sql.replace(/^.*\n?WHERE .x. /s, '')).toBe(condition)
})

// The column stores 1 and 0 while the grid shows true and false, so "tru" can only match after the
// CASE.
test('a yes or no of SQL Server is searched as the grid shows it', () => {
  const sql = rewrite('tsql', 'SELECT * FROM t', { columns: ['x bit'], filter: ['x: tru'] })
  expect(sql).toContain("WHERE CASE [x] WHEN 1 THEN 'true' WHEN 0 THEN 'false' END LIKE '%tru%'")
})

test('numbers in a column of texts are compared as numbers', () => {
  const sql = rewrite('tsql', 'SELECT * FROM t', { columns: ['x nvarchar(20)'], filter: ['x: >9'] })
  // As texts '10' comes before '9', as numbers it passes > 9. TRY_CAST gives NULL for what is no
  // number, and such values are compared as texts instead. NULLIF is needed because SQL Server
  // casts an empty text to 0.
  const number = "TRY_CAST(NULLIF([x], '') AS FLOAT)"
  expect(sql).toBe(`SELECT * FROM t\nWHERE (${number} > 9 OR ${number} IS NULL AND [x] > '9')`)
})

// More than one statement, a GO line, a DELETE, an empty text, or a filter and search of mere
// blanks: in each case the very same text must come back.
test.each<[string, Grid]>([
  ['SELECT * FROM a; SELECT 1', { sort: ['id'] }],
  ['SELECT * FROM a\nGO', { sort: ['id'] }],
  ['DELETE FROM a', { filter: ['id: 1'] }],
  ['  ', { sort: ['id'] }],
  ['SELECT * FROM a', { filter: ['id:  '], search: ' ' }],
])('%s stays as it is for %j', (sql, grid) => {
  expect(rewrite('tsql', sql, grid)).toBe(sql)
})
