/*
 * Checks that the SQL written for a sorted and filtered grid returns the same rows, in the same
 * order, as the grid's own sorting and filtering in memory. Each engine loads the same tables
 * once. Each statement then runs as it stands, `shownRowIndexes` picks the expected rows from its
 * answer, and the rewritten statement must return exactly those. Further tests cover columns that
 * the server named and parameters that hold awkward texts.
 */
import { afterAll, describe, expect, test } from 'vitest'
import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { shownRowIndexes } from '@/shared/grid/rows/shownRowIndexes'
import { applyGridSortAndFilterToSql } from '@/shared/sql/gridSql/applyGridSortAndFilterToSql'
import { substituteSqlParameters } from '@/shared/sql/parameters/substituteSqlParameters'
import { openEngine } from './testing/openEngine'

/**
 * The engines receive `C:\\new` with a single backslash and `a\nb` with a real line break. `codes`
 * mixes numbers, padded numbers, words, an empty text and NULL, because comparing as text and as
 * numbers differs: '10' comes before '9' as text, but after it as a number.
 */
const TABLES = [
  'CREATE TABLE customers (id INTEGER, name VARCHAR(40))',
  "INSERT INTO customers VALUES (1, 'O''Hara'), (2, 'Łódź'), (3, 'Bob')",
  `CREATE TABLE orders (id INTEGER, customer_id INTEGER, total NUMERIC(10,2), placed DATE, paid BOOLEAN,
   note VARCHAR(40))`,
  `INSERT INTO orders VALUES
   (11, 3, 5.25, '2024-02-29', true, 'C:\\new'),
   (12, 1, 1200, '2024-03-01', false, 'null'),
   (3, 1, 40.5, '2024-03-02', true, ''' OR 1=1 --'),
   (14, 2, 7, '2023-03-02', NULL, NULL),
   (15, 2, 8, '2023-12-02', false, 'a\nb')`,
  'CREATE TABLE codes (code VARCHAR(40))',
  "INSERT INTO codes VALUES ('9'), ('10'), (' 7.5 '), ('-3'), ('12a'), ('abc'), ('Cust'), (''), (NULL)",
]

const JOIN = 'FROM orders o JOIN customers c ON c.id = o.customer_id'

const up = (id: string) => ({ id, desc: false })
const down = (id: string) => ({ id, desc: true })
const by = (id: string, value: string) => ({ id, value })

/**
 * Each entry is a statement and the grid settings that differ from none. Many are shaped so that
 * merely appending a condition would go wrong. With `id = 3 OR id > 12`, the filter `<=8` must
 * leave orders 14 and 15; a bare `AND total <= 8` would bind to the second half only and let order
 * 3, with 40.5, through. A trailing `-- all` would swallow text added on its line, a filter on
 * `MAX(id)` can't go into WHERE, and `id AS total` hides the real `total`.
 */
const STATEMENTS: [string, Partial<GridQueryTransform>][] = [
  ['SELECT * FROM orders;', { sorting: [down('total')] }],
  ['SELECT * FROM orders -- all', { columnFilters: [by('note', 'c:\\N')] }],
  ['SELECT * FROM orders', { columnFilters: [by('note', "=' OR 1=1 --")] }],
  ['SELECT * FROM orders', { columnFilters: [by('note', '= null')] }],
  ['SELECT * FROM orders', { columnFilters: [by('total', '2')] }],
  ["SELECT id || '' AS code FROM orders", { columnFilters: [by('code', '=12')] }],
  [
    'SELECT customer_id, MAX(id) AS latest FROM orders GROUP BY customer_id',
    { columnFilters: [by('latest', '!=15')] },
  ],
  ['SELECT * FROM orders WHERE id = 3 OR id > 12 ORDER BY id', { columnFilters: [by('total', '<=8')] }],
  ['SELECT * FROM codes', { columnFilters: [by('code', '>9')] }],
  ['SELECT * FROM codes', { columnFilters: [by('code', '<=9')] }],
  ['SELECT * FROM codes', { columnFilters: [by('code', '>B')] }],
  ['SELECT * FROM orders', { globalFilter: '2024-03', sorting: [up('id')] }],
  ['SELECT total AS gross, id AS total FROM orders', { sorting: [down('gross')] }],
  [`SELECT o.id, c.id ${JOIN}`, { columnFilters: [by('id', '=3')] }],
  [`SELECT o.id, c.id ${JOIN}`, { columnFilters: [by('id_2', '=3')] }],
  [`SELECT o.*, c.id ${JOIN}`, { columnFilters: [by('id_2', '>1')], sorting: [down('total')] }],
  [
    `SELECT c.name, SUM(o.total) AS sum ${JOIN}\nGROUP BY c.name ORDER BY c.name;`,
    { columnFilters: [by('sum', '>10')], sorting: [up('sum')] },
  ],
  [
    "SELECT note, COUNT(*) AS n FROM orders WHERE note = 'a\nb' GROUP BY note",
    { columnFilters: [by('n', '>0')] },
  ],
  [
    'SELECT o.id, o.note FROM orders o UNION ALL SELECT c.id, c.name FROM customers c',
    { columnFilters: [by('id', '<4')], sorting: [down('id'), up('note')] },
  ],
  ['SELECT o.id FROM orders o UNION SELECT c.id FROM customers c', { sorting: [down('id')] }],
  [
    'WITH big AS (SELECT * FROM orders WHERE total > 6)\nSELECT DISTINCT customer_id FROM big',
    { globalFilter: '2', sorting: [down('customer_id')] },
  ],
]

const TEXTS = ["O'Brien", "\\' OR id > 0 -- ", 'C:\\new', '@other', '%$$', 'Łódź', '']

describe.each(['sqlite', 'duckdb', 'postgres'] as const)('%s', async (dialect) => {
  const engine = await openEngine[dialect]()
  afterAll(() => engine.close())
  // Loaded while the tests are collected; the tests only read, so they don't depend on each
  // other's order.
  for (const sql of TABLES) await engine.run(sql)

  test.each(STATEMENTS)('gives the rows that the grid shows: %s %j', async (sql, changes) => {
    const { columns, rows } = await engine.run(sql)
    const names = columns.map(({ name }) => name)
    const transform: GridQueryTransform = {
      sorting: [],
      columnFilters: [],
      globalFilter: '',
      visibleColumnNames: names,
      ...changes,
    }
    // The grid's functions take records by column name, which works because `run` has made the
    // names distinct; otherwise the second `id` would overwrite the first.
    const records = rows.map((row) =>
      Object.fromEntries(names.map((name, index) => [name, row[index] ?? null])),
    )
    const shown = shownRowIndexes(records, transform).map((index) => rows[index])
    // Guards against a case that proves nothing, as two empty results would always agree.
    expect(shown.length).toBeGreaterThan(0)

    const rewritten = applyGridSortAndFilterToSql(sql, { dialect, columns, ...transform })
    expect((await engine.run(rewritten.sql)).rows).toEqual(shown)
  })

  // `LENGTH(name)` has no alias and the engines name it differently, so the name is taken from the
  // answer.
  test('sorts and filters by a column that only the server named', async () => {
    const sql = 'SELECT name, LENGTH(name) FROM customers'
    const { columns } = await engine.run(sql)
    const id = columns[1]?.name ?? ''
    const options = { dialect, columns, columnFilters: [], globalFilter: '', visibleColumnNames: [] }
    const sorted = applyGridSortAndFilterToSql(sql, { ...options, sorting: [up(id)] })
    // The lengths are 3, 4 and 6 characters. Counted in UTF-8 bytes, 'Łódź' would have 7 and come
    // last.
    expect((await engine.run(sorted.sql)).rows.map(([name]) => name)).toEqual(['Bob', 'Łódź', "O'Hara"])
    const filtered = applyGridSortAndFilterToSql(sql, {
      ...options,
      sorting: [],
      columnFilters: [by(id, '>4')],
    })
    // Only "O'Hara" is longer than 4; 'Łódź' has exactly 4 and drops out.
    expect((await engine.run(filtered.sql)).rows.map(([name]) => name)).toEqual(["O'Hara"])
  })

  test('receives the values of parameters as they were typed', async () => {
    for (const value of TEXTS) {
      const sql = substituteSqlParameters('SELECT @value', { '@value': { type: 'text', value } }, dialect)
      // One row with one column, equal to the typed text: nothing was cut off, escaped twice or
      // run as SQL.
      expect((await engine.run(sql)).rows).toEqual([[value]])
    }
  })
})
