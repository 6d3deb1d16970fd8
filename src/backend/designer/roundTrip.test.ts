/*
 * Checks against real database engines that SQL survives the way through the designer: a statement
 * is parsed to a graph, written back as SQL, and both texts must return the same rows. One list
 * holds statements that the graph must draw, another holds valid statements that must pause it
 * instead. The same suite runs once per dialect, on a single engine whose tables are created while
 * the tests are being collected and are then only read. A separate group of SQLite tests opens an
 * engine for each case and covers the collation of join conditions.
 */
import { afterAll, describe, expect, onTestFinished, test } from 'vitest'
import { describeWithMariadb } from '@/providers/testing/describeWithMariadb'
import { type Engine, openEngine, openMysqlEngine } from '@/providers/testing/openEngine'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { addCanvasTable } from '@/shared/designer/addCanvasTable'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import { toggleColumn, toggleGroupBy } from '@/shared/designer/graphEdits'
import { type KnownTable, listTablesNamedIn } from '@/shared/designer/knownTables'
import { parseSqlToIr } from './parseSqlToIr'

/**
 * The rows are chosen so that a wrong rewrite shows. Customers 3 and 5 differ only in cid,
 * customers 4 and 5 have no order, and order 15 belongs to no customer, so inner and outer joins
 * differ. Some texts contain a quote, a backslash, a line break or a comment sign, and the names
 * in odd need quoting.
 */
const TABLES = [
  'CREATE TABLE customers (cid INTEGER, name VARCHAR(40), region VARCHAR(40))',
  "INSERT INTO customers VALUES (1, 'O''Brien', 'N'), (2, 'Łódź', 'S'), (3, 'bob', 'N'), (4, '50%', NULL), (5, 'bob', 'N')",
  'CREATE TABLE orders (oid INTEGER, cid INTEGER, total INTEGER, placed DATE, "Status" VARCHAR(40), note VARCHAR(40))',
  `INSERT INTO orders VALUES (11, 3, 5, '2025-02-28', 'Open', 'C:\\new'), (12, 1, 1200, '2026-03-01', 'Paid', 'a\nb'),
   (13, 1, 40, '2026-03-02', 'Paid', '-- no'), (14, 2, 40, '2025-03-02', 'Open', NULL), (15, 9, 8, '2026-12-02', 'Paid', 'x')`,
  'CREATE TABLE odd ("Price" INTEGER, "Price-Tax" INTEGER, "Unit Price" INTEGER, "Total (net)" INTEGER, "end" INTEGER, "a.b" INTEGER)',
  'INSERT INTO odd VALUES (1, 2, 3, 4, 5, 6), (1, 2, 3, 4, 5, 6), (7, 8, 9, 10, 11, 12)',
  'CREATE TABLE nothing_ (n INTEGER)',
]

/**
 * Matches orders 11 to 14. Order 15 and customers 4 and 5 drop out.
 */
const JOINED = 'FROM customers c JOIN orders o ON o.cid = c.cid'

/** A statement, and the engines that know it where not all do. */
type Case = string | [sql: string, ...dialects: SqlDialect[]]

/**
 * Many cases have a likely misreading that returns other rows. total = 5 OR total = 40 AND
 * "Status" = 'Paid' finds orders 11 and 13, but only 13 if the OR is grouped first. The LEFT JOIN
 * with o.total > 9 in its condition gives six rows, but three if that test moves to WHERE. total %
 * 5 AS total, grouped by total, gives four groups if the name means the column and two if it means
 * the output. A new case must return at least one row.
 */
const DRAWN: Case[] = [
  'SELECT * FROM orders',
  'SELECT Name, REGION AS Area FROM customers',
  `SELECT * ${JOINED} ORDER BY o.oid DESC LIMIT 3`,
  'SELECT DISTINCT region, name FROM customers',
  `SELECT oid FROM orders WHERE "Status" = 'Paid'`,
  `SELECT oid FROM orders WHERE total = 5 OR total = 40 AND "Status" = 'Paid'`,
  'SELECT oid FROM orders WHERE (cid = 1 OR cid = 2) AND (total BETWEEN 6 AND 50 AND NOT oid = 14)',
  'SELECT oid FROM orders WHERE total > 5 AND total < 1200 AND note IS NOT NULL AND oid NOT IN (1, 15)',
  "SELECT cid FROM customers WHERE name = 'O''Brien'",
  "SELECT oid FROM orders WHERE note IN ('C:\\new', '-- no') -- but this",
  "SELECT cid FROM customers WHERE name LIKE '%!%' ESCAPE '!'",
  "SELECT - -total, total - (cid - 1), 1.50, CASE WHEN total > 9 AND cid = 1 THEN 'big' ELSE NULL END FROM orders",
  "SELECT name, 'fixed', 'Sum (all)' FROM customers",
  'SELECT "Price-Tax", "Unit Price", "Total (net)", "end", "a.b" FROM odd WHERE "end" > 1 ORDER BY "a.b" DESC',
  'SELECT "Unit Price", "Price-Tax", name FROM odd, customers WHERE "Price" = cid',
  'SELECT c.name, o.oid FROM customers c CROSS JOIN orders o',
  'SELECT * FROM customers CROSS JOIN odd',
  'SELECT c.name, o.oid FROM customers c LEFT JOIN orders o ON o.total > 9 AND c.cid = o.cid',
  'SELECT c.name, o.oid FROM customers c RIGHT JOIN orders o ON c.cid = o.cid OR o.total = 8',
  'SELECT a.name, b.cid FROM customers a JOIN customers b ON a.region = b.region AND a.cid < b.cid',
  'SELECT c.name, o.oid FROM customers c JOIN orders o ON o.cid = c.cid AND o.total = (SELECT MAX(total) FROM orders)',
  "SELECT c.name, s.n FROM customers c JOIN (\n  SELECT cid, COUNT(*) n FROM orders\n  WHERE note <> 'a\nb' GROUP BY cid) s ON s.cid = c.cid",
  `SELECT c.region, COUNT(*), SUM(DISTINCT o.total), COUNT(DISTINCT o.cid) n ${JOINED} GROUP BY c.region HAVING SUM(o.total) > 40`,
  'SELECT region, COUNT(*) FROM customers GROUP BY 1 ORDER BY 2 DESC, 1',
  ["SELECT 'all' FROM customers GROUP BY 'all'", 'sqlite', 'duckdb', 'mysql'],
  'SELECT LOWER(region), COUNT(*) FROM customers GROUP BY region',
  'SELECT total / 100 AS band, COUNT(*) FROM orders GROUP BY band',
  'SELECT total % 5 AS total, COUNT(*) FROM orders GROUP BY total',
  'SELECT 1 AS one, COUNT(*) FROM orders GROUP BY one',
  'SELECT -3 AS low, cid, COUNT(*) FROM orders GROUP BY low, cid',
  'SELECT SUM(total) FROM orders GROUP BY total ORDER BY total DESC',
  'SELECT oid AS total, total AS oid FROM orders ORDER BY oid DESC, total',
  ['SELECT (total) AS n, oid AS total FROM orders ORDER BY (total) DESC', 'sqlite', 'postgres'],
  'SELECT total, 1 AS one FROM orders ORDER BY 1 DESC',
  `SELECT note AS remark, o.note ${JOINED} ORDER BY note`,
  'SELECT *, note AS "Status" FROM orders ORDER BY note DESC',
  `SELECT c.name AS total, total ${JOINED} ORDER BY o.total, o.oid`,
  'SELECT 0 - total AS total FROM orders ORDER BY orders.total',
  [
    'SELECT c.name, o.oid FROM customers c FULL JOIN orders o ON c.cid = o.cid',
    'sqlite',
    'duckdb',
    'postgres',
  ],
  ['SELECT COUNT(*) FILTER (WHERE total > 9) FROM orders', 'sqlite', 'duckdb', 'postgres'],
  ["SELECT STRING_AGG(name, ' | ' ORDER BY cid) FROM customers", 'sqlite', 'duckdb', 'postgres'],
  ['SELECT oid FROM orders WHERE note IS DISTINCT FROM NULL', 'sqlite', 'duckdb', 'postgres'],
  ["SELECT oid FROM orders WHERE placed >= DATE '2026-01-01'", 'duckdb', 'postgres', 'mysql'],
  [
    "SELECT EXTRACT(YEAR FROM placed), placed + INTERVAL '1' DAY, SUBSTRING(note FROM 2), CAST(total AS DECIMAL(9, 2)) FROM orders",
    'duckdb',
    'postgres',
    'mysql',
  ],
  [
    "SELECT total::double precision / 3, placed::text, $$it's$$, (ARRAY[oid, cid])[2] FROM orders",
    'duckdb',
    'postgres',
  ],
  ['SELECT total * 2 AS twice FROM orders WHERE twice > 20', 'sqlite', 'duckdb'],
  "SELECT 'it''s' AS label, COUNT(*) FROM orders GROUP BY label",
  ['SELECT SUM(total) AS sum, SUM(oid) FROM orders GROUP BY cid ORDER BY SUM(total)', 'sqlite', 'postgres'],
  [
    'SELECT c.cid AS buyer, o.cid FROM customers c, orders o ORDER BY cid DESC, oid, c.cid',
    'postgres',
    'mysql',
  ],
  ['SELECT c.cid, o.* FROM customers c JOIN orders o ON o.total > 9 ORDER BY cid DESC, oid, c.cid', 'sqlite'],
  ['SELECT c.name, o.oid FROM customers c CROSS JOIN orders o ON c.cid = o.cid', 'sqlite', 'mysql'],
  ['SELECT name FROM customers ORDER BY name COLLATE NOCASE, cid', 'sqlite', 'duckdb'],
  ["SELECT [Status], rowid FROM [orders] WHERE [Status] = 'Open'", 'sqlite'],
  [
    "SELECT strftime('%d', placed) FROM orders ORDER BY strftime('%m', placed), strftime('%Y', placed)",
    'sqlite',
  ],
  ['SELECT total * 2 AS twice, twice + 1, [1, 2][1] FROM orders', 'duckdb'],
  [
    'SELECT c.name, COUNT(o.*) FROM customers c LEFT JOIN orders o ON o.cid = c.cid GROUP BY c.name',
    'postgres',
  ],
  [
    "SELECT GROUP_CONCAT(name ORDER BY cid SEPARATOR ';'), CONVERT(MAX(cid), CHAR) FROM customers WHERE name <> N'Łódź'",
    'mysql',
  ],
  ["SELECT oid FROM orders WHERE (cid = 1 XOR total = 40) AND note <> 'it\\'s' # end", 'mysql'],
  ['SELECT oid FROM orders WHERE cid = 3 || cid = 1 AND total = 40', 'mysql'],
]

/**
 * Each of these runs on the engines named, but a graph would lose or change something. SELECT
 * region, name with GROUP BY region gives three rows, one per region, while a graph makes the
 * plain column a key too, which gives four.
 */
const PAUSED: Case[] = [
  'SELECT * FROM customers JOIN orders USING (cid)',
  'SELECT * FROM customers NATURAL JOIN orders',
  'SELECT *, cid FROM customers ORDER BY 2',
  "SELECT 'all', COUNT(*) FROM customers GROUP BY 1",
  'SELECT oid FROM orders ORDER BY oid LIMIT 2 OFFSET 1',
  'SELECT * FROM odd, customers c RIGHT JOIN orders o ON o.cid = c.cid',
  ['SELECT oid FROM orders LIMIT 2, 1', 'sqlite', 'mysql'],
  ['SELECT name, MAX(cid) FROM customers', 'sqlite', 'mysql'],
  ['SELECT name, COUNT(*) FROM customers GROUP BY region', 'sqlite', 'mysql'],
  ['SELECT cid AS region FROM customers GROUP BY region', 'sqlite'],
  ['SELECT region, name FROM customers GROUP BY region', 'sqlite', 'mysql'],
  ['SELECT name AS region, COUNT(*) FROM customers GROUP BY region', 'sqlite', 'mysql'],
  ['SELECT name AS region, COUNT(*) FROM (SELECT * FROM customers) c, odd GROUP BY region', 'sqlite'],
  ['SELECT region FROM customers ORDER BY region NULLS LAST', 'sqlite', 'duckdb', 'postgres'],
  ['SELECT DISTINCT ON (region) name FROM customers', 'duckdb', 'postgres'],
  ['SELECT region, COUNT(*) FROM customers GROUP BY ROLLUP (region)', 'duckdb', 'postgres'],
  ['SELECT region, COUNT(*) FROM customers GROUP BY region WITH ROLLUP', 'mysql'],
  ['SELECT * FROM customers LEFT JOIN nothing_', 'sqlite'],
  ['SELECT name, MAX(cid, 3) FROM customers', 'sqlite'],
  ['SELECT * FROM customers c, odd JOIN orders o ON o.cid = c.cid', 'sqlite'],
  ['SELECT region, COUNT(*) FROM customers GROUP BY ALL', 'duckdb'],
  ['SELECT * EXCLUDE (name) FROM customers', 'duckdb'],
  ['SELECT c.name FROM customers c SEMI JOIN orders o ON o.cid = c.cid', 'duckdb'],
]

/**
 * Registers the whole suite for one engine. It has to be awaited inside a describe callback,
 * because the tables and the known columns must be ready before the tests run.
 */
const checkEngine = async (dialect: SqlDialect, engine: Engine) => {
  afterAll(() => engine.close())
  // MySQL reads double quotes as text by default, so names get backticks. A case shared with MySQL
  // therefore can't use a double quote for anything but a name.
  const inDialect = (sql: string) => (dialect === 'mysql' ? sql.replaceAll('"', '`') : sql)
  const statementsOf = (cases: Case[]) =>
    cases.flatMap((entry) => {
      // A bare string gets the current dialect as its only one and so runs everywhere. A tuple
      // runs only on the dialects it lists, and elsewhere the empty array makes flatMap drop it.
      const [sql, ...dialects] = typeof entry === 'string' ? [entry, dialect] : entry
      return dialects.includes(dialect) ? inDialect(sql) : []
    })
  for (const sql of TABLES) await engine.run(inDialect(sql))
  const known: KnownTable[] = []
  // The parser is told the columns of these three tables only. The table nothing_ exists in the
  // engine but stays unknown to it.
  for (const name of ['customers', 'orders', 'odd']) {
    // The names come from the engine's own result, so they have the spelling that it reports.
    const { columns } = await engine.run(`SELECT * FROM ${name}`)
    known.push({ schema: '', name, columns: columns.map((column) => column.name) })
  }

  test.each(statementsOf(DRAWN))('returns the same rows: %s', async (sql) => {
    const read = async (text: string) => {
      const rows = (await engine.run(text)).rows.map((row) => JSON.stringify(row))
      // Row order counts only if the statement itself sorts. An ORDER BY in front of FROM, as
      // inside STRING_AGG, orders the values of one aggregate, so there the rows are sorted before
      // comparing. The test looks at the original sql for both texts, so both are treated alike.
      return /FROM .*ORDER BY/.test(sql) ? rows : rows.sort()
    }
    const ir = parseSqlToIr(sql, dialect, known)
    // A paused graph would make the comparison below meaningless, so this is checked first.
    expect(ir.syncPausedReason).toBeUndefined()
    const before = await read(sql)
    // Two empty results would be equal whatever the rewrite did.
    expect(before).not.toEqual([])
    const written = emitSqlFromIr(ir)
    expect(await read(written)).toEqual(before)
    // Writing must settle after one pass: parsing the written text and writing it again gives the
    // same characters. Otherwise the SQL would drift with every change between text and graph.
    expect(emitSqlFromIr(parseSqlToIr(written, dialect, known))).toBe(written)
  })

  // Positions such as ORDER BY 2 must follow their column when another one goes. Without name, cid
  // is the first column in the first case, and a 2 left in the text would point past the end.
  test.each([
    ['SELECT name, cid FROM customers ORDER BY 2 DESC', 'name', '5,4,3,2,1'],
    ['SELECT name, region, cid FROM customers GROUP BY 1, 2, 3 ORDER BY 3', 'name', '1,2,3,4,5'],
  ])('a column less leaves the others as they were: %s without %s', async (sql, column, ids) => {
    const ir = parseSqlToIr(sql, dialect, known)
    const { rows } = await engine.run(emitSqlFromIr(toggleColumn(ir, ir.tables[0]?.id ?? '', column)))
    // cid is the last column in both cases, so the last value of each row shows the order.
    expect(rows.map((row) => row.at(-1)).join()).toBe(ids)
  })

  test.each(statementsOf(PAUSED))('runs, but pauses the graph: %s', async (sql) => {
    // Only then does the server return plain columns beside totals.
    if (dialect === 'mysql') await engine.run("SET sql_mode = ''")
    // Proves that the statement is valid here, so that the pause can't be put down to bad SQL.
    await engine.run(sql)
    // The engine is shared, so the session gets its usual mode back before the next test.
    if (dialect === 'mysql') await engine.run('SET sql_mode = DEFAULT')
    // The wording tells SQL that is too complex for the graph from SQL that couldn't be read.
    expect(parseSqlToIr(sql, dialect, known).syncPausedReason).toMatch(/^Complex SQL syntax/)
  })

  test('a new card returns its columns, whatever they are called', async () => {
    const { columns, rows } = await engine.run('SELECT * FROM odd')
    const table = {
      schema: '',
      name: 'odd',
      fullName: 'odd',
      kind: 'table' as const,
      columns: columns.map((column) => ({
        ...column,
        isPrimaryKey: false,
        isForeignKey: false,
        ordinalPosition: 0,
      })),
      indexes: [],
      foreignKeys: [],
    }
    const ir = addCanvasTable(blankWizardIr(dialect), table, '', { x: 0, y: 0 })
    // A new card is expected to select the first four of the six columns, which include names with
    // a hyphen, a space and parentheses.
    expect((await engine.run(emitSqlFromIr(ir))).rows).toEqual(rows.map((row) => row.slice(0, 4)))
    const grouped = addCanvasTable(toggleGroupBy(ir), table, '2', { x: 0, y: 0 })
    expect((await engine.run(emitSqlFromIr(grouped))).rows).toHaveLength(2)
  })

  test('a plain column beside a key is one too, and no row is lost', async () => {
    const { columns, ...ir } = parseSqlToIr('SELECT region, name FROM customers', dialect, known)
    // Only region becomes a key, and name is left without an aggregate.
    const grouped = columns.map((row, index) => ({
      ...row,
      ...(index === 0 && { aggregate: 'GROUP_BY' as const }),
    }))
    // The five customers form four pairs of region and name, because both rows of bob in N fall
    // together. Grouping by region alone would give three.
    expect((await engine.run(emitSqlFromIr({ ...ir, columns: grouped }))).rows).toHaveLength(4)
  })
}

// The engine is opened while tests are collected, and checkEngine closes it after its own group.
// The const assertion keeps the dialects as literals, so each can index openEngine.
describe.each(['sqlite', 'duckdb', 'postgres'] as const)('through the canvas on %s', async (dialect) =>
  checkEngine(dialect, await openEngine[dialect]()),
)

// SQLite compares two plain columns with the collation of the left one. With l.code = e.code that
// is NOCASE, so 'A' matches 'a'. With e.code = l.code it is the binary default and nothing
// matches. Swapping the sides while writing the join would therefore change the rows. The last two
// cases get the collation through a view and through a derived table.
test.each([
  'SELECT * FROM exact e JOIN loose l ON l.code = e.code',
  'SELECT * FROM exact e LEFT JOIN loose l ON l.code = e.code',
  'SELECT * FROM exact e LEFT JOIN loose l ON e.code = l.code',
  'SELECT * FROM exact e JOIN seen s ON s.code = e.code',
  'SELECT * FROM exact e JOIN (SELECT UPPER(code) COLLATE NOCASE AS code FROM exact) s ON s.code = e.code',
])('on SQLite the left column of a join lends its collation, and stays on the left: %s', async (sql) => {
  const engine = await openEngine.sqlite()
  // Registered right after opening, so the engine is closed even if a later step fails.
  onTestFinished(async () => void (await engine.close()))
  const objects = [
    { name: 'exact', kind: 'table', ddl: 'CREATE TABLE exact (code TEXT)' },
    { name: 'loose', kind: 'table', ddl: 'CREATE TABLE loose (code TEXT COLLATE NOCASE)' },
    { name: 'seen', kind: 'view', ddl: 'CREATE VIEW seen AS SELECT * FROM loose' },
  ] as const
  for (const { ddl } of objects) await engine.run(ddl)
  await engine.run("INSERT INTO exact VALUES ('a'), ('b')")
  await engine.run("INSERT INTO loose VALUES ('A'), ('C')")
  // The columns are left empty, so in these entries only the ddl text tells of NOCASE.
  const tables = objects.map((object) => ({
    ...object,
    schema: 'main',
    fullName: object.name,
    columns: [],
    indexes: [],
    foreignKeys: [],
  }))
  const ir = parseSqlToIr(sql, 'sqlite', listTablesNamedIn(sql, catalogWith({ tables })))
  // Nothing is sorted here, so the rows must also come back in the same order.
  expect((await engine.run(emitSqlFromIr(ir))).rows).toEqual((await engine.run(sql)).rows)
})

// The mysql dialect is tested on a MariaDB server, which the helper hands to the callback.
describeWithMariadb('through the canvas on mysql', async (server) =>
  checkEngine('mysql', await openMysqlEngine(server)),
)
