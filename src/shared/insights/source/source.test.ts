/*
 * Pins how a source turns into a statement, a cache key and a dataset. The first tests compare the
 * SQL for tables, typed statements and drawn queries under a row limit; the next ones check which
 * sources share a key and when rows count as cut. After that, handmade result sets go through
 * `datasetFromResultSet` to show how texts become numbers and ISO days by the evidence of their
 * whole column.
 */
import { expect, test } from 'vitest'
import type { ResultSet } from '@/shared/data/queryResult'
import { DEFAULT_WIZARD_IR } from '@/shared/designer/defaultWizardIr'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import type { FilterOperator } from '@/shared/insights/insightFilter'
import type { InsightSource, TableSource } from '@/shared/insights/insightSource'
import { classifyFields } from '@/shared/insights/recognition/classifyFields'
import { getInsightDialect } from './getInsightDialect'
import { getSourceCacheKey } from './getSourceCacheKey'
import { datasetFromResultSet } from './insightDataset'
import { buildDialectSelectTableSql, resolveSourceSql } from './resolveSourceSql'

/**
 * Has no `maxRows`, so the preferred limit applies unless a case spreads in its own.
 */
const TABLE: TableSource = {
  kind: 'table',
  schema: 'dbo',
  tableName: 'Order Details',
  fullName: 'dbo.Order Details',
}

test.each([
  ['tsql', '[dbo].[Order Details]', 'SELECT TOP 2500 * FROM [dbo].[Order Details]'],
  ['mysql', '`dbo`.`Order Details`', 'SELECT * FROM `dbo`.`Order Details` LIMIT 2500'],
  ['postgres', '"dbo"."Order Details"', 'SELECT * FROM "dbo"."Order Details" LIMIT 2500'],
  ['oracle', '"dbo"."Order Details"', 'SELECT * FROM "dbo"."Order Details" FETCH FIRST 2500 ROWS ONLY'],
] as const)('a table is read in %s', (dialect, name, sql) => {
  // The source's own limit wins over the preferred 0, and 2500.7 is cut to 2500, not rounded up.
  expect(resolveSourceSql({ ...TABLE, maxRows: 2500.7 }, dialect, 0)).toBe(sql)
  expect(resolveSourceSql(TABLE, dialect, 0)).toBe(`SELECT * FROM ${name}`)
})

test('a name from a database can not end the statement', () => {
  const table = { schema: 'main', tableName: 'a"; DROP TABLE b; --' }
  expect(buildDialectSelectTableSql(table, 'sqlite')).toBe('SELECT * FROM "a""; DROP TABLE b; --" LIMIT 5000')
})

// A limit in typed SQL can only go down: 100000 falls to 50000, 5 stays, and a statement without
// one gains none. A 0 lowers nothing. With `maxRows` undefined the SQL runs as written, whatever
// the preferred 10000 says.
test.each([
  ['SELECT 1 LIMIT 100', undefined, 'SELECT 1 LIMIT 100'],
  ['SELECT 1 LIMIT 5', 50_000, 'SELECT 1 LIMIT 5'],
  ['SELECT 1 LIMIT 5', 0, 'SELECT 1 LIMIT 5'],
  ['SELECT 1 LIMIT 100000', 50_000, 'SELECT 1 LIMIT 50000'],
  ['SELECT 1', 50_000, 'SELECT 1'],
])('%s with the limit %s runs as %s', (sql, maxRows, statement) => {
  expect(resolveSourceSql({ kind: 'sql', sql, maxRows }, 'sqlite', 10_000)).toBe(statement)
})

test('a drawn query follows the limit, unless its own is a "top ten"', () => {
  // `queryGraphIr` marks the query as drawn; without it the limit could only be lowered, as in
  // typed SQL.
  const read = (sql: string, maxRows: number) =>
    resolveSourceSql({ kind: 'wizard', sql, queryGraphIr: DEFAULT_WIZARD_IR, maxRows }, 'sqlite', 10_000)
  expect(read('SELECT 1\nLIMIT 5000;', 0)).toBe('SELECT 1;')
  expect(read('SELECT 1 LIMIT 5000', 50_000)).toBe('SELECT 1 LIMIT 50000')
  expect(read('SELECT 1 LIMIT 10', 0)).toBe('SELECT 1 LIMIT 10')
})

// The retired 500 comes out as 5000, so that source shares its run with one that asks for 5000.
// SQL is trimmed before it enters the key.
test.each<[string, InsightSource, string]>([
  ['the limit the user prefers', TABLE, 'table:dbo.Order Details:50000'],
  ['a limit of its own', { ...TABLE, maxRows: 5000 }, 'table:dbo.Order Details:5000'],
  ['a retired limit', { ...TABLE, maxRows: 500 }, 'table:dbo.Order Details:5000'],
  ['blanks around SQL', { kind: 'sql', sql: ' SELECT 1\n', maxRows: 0 }, 'sql:SELECT 1:0'],
])('sources share a run when they read the same rows: %s', (_, source, key) => {
  expect(getSourceCacheKey(source, 50_000)).toBe(key)
})

const rows = (rowCount: number, truncated?: boolean): ResultSet => ({
  columns: [],
  rows: Array.from({ length: rowCount }, () => ({})),
  rowCount,
  truncated,
})

// Ten rows under a limit of 10 count as cut, since an eleventh may exist; under 11 they are
// complete. A limit of 0 overrules the result's own flag, and without a limit that flag decides.
test.each([
  ['complete without a limit', undefined, rows(12_000), false],
  ['cut by the limit of the run', undefined, rows(10, true), true],
  ['as many as the limit', 10, rows(10), true],
  ['fewer than the limit', 11, rows(10), false],
  ['all rows', 0, rows(10, true), false],
])('rows at hand: %s', (_, maxRows, resultSet, truncated) => {
  const dataset = datasetFromResultSet({ kind: 'sql', sql: 'SELECT 1', maxRows }, resultSet, 7)
  expect(dataset).toMatchObject({ truncated, executionTimeMs: 7, resolvedSql: 'SELECT 1' })
})

// The source's 10000 is out of reach, so only the statement's own limit can cut. It must equal the
// row count and be at least 5000: LIMIT 10 with 10 rows is intended.
test.each([
  ['SELECT * FROM t LIMIT 5000', 5000, true],
  ['SELECT TOP 5000 * FROM t', 5000, true],
  ['SELECT * FROM t LIMIT 5000', 4999, false],
  ['SELECT * FROM t ORDER BY a DESC LIMIT 10', 10, false],
])('%s with %i rows is cut: %s', (sql, rowCount, truncated) => {
  expect(datasetFromResultSet({ kind: 'sql', sql, maxRows: 10_000 }, rows(rowCount)).truncated).toBe(
    truncated,
  )
})

test('amounts that come as texts can be added up', () => {
  const columns = ['money', 'text'].map((dataType) => ({ name: dataType, dataType, nullable: true }))
  const row = { money: '-$1,234.50', text: '$5.00' }
  const resultSet = { columns, rows: [row, { money: null, text: '' }], rowCount: 2 }
  const dataset = datasetFromResultSet({ kind: 'sql', sql: '' }, resultSet)
  expect(dataset.rows).toEqual([
    { money: -1234.5, text: 5 },
    { money: null, text: '' },
  ])
  // The rows now hold bare numbers, so the currency has to come from the `sign` that `keepSigns`
  // found in the raw texts.
  const writings = classifyFields(dataset.columns, dataset.rows).map(({ meaning }) => meaning.writing)
  expect(writings).toEqual(Array(2).fill({ as: 'money', currency: 'USD' }))
  expect(row.money).toBe('-$1,234.50')
})

// Null expects the cells unchanged. 12.500 beside 950 could be 12500 or 12.5, so both stay texts.
// Seventeen digits exceed what a JavaScript number holds exactly, so such a cell stays text while
// its neighbour becomes 1.
test.each([
  ['text', ['1.250,00 €', '12,5 €'], [1250, 12.5]],
  ['text', ['1,234.50', '950', '-'], [1234.5, 950, '-']],
  ['text', ['12.500', '950'], null],
  ['text', ['02134', '10001'], null],
  ['text', ['12345678901234567', '1'], ['12345678901234567', 1]],
  ['numeric', ['1.250', '12345678901234567.89'], [1.25, '12345678901234567.89']],
])('a %s column of %j is read as a whole', (dataType, cells, figures) => {
  const rows = cells.map((amount) => ({ amount }))
  const columns = [{ name: 'amount', dataType, nullable: true }]
  const dataset = datasetFromResultSet({ kind: 'sql', sql: '' }, { columns, rows, rowCount: rows.length })
  expect(dataset.rows.map(({ amount }) => amount)).toEqual(figures ?? cells)
})

// One cell settles the order for its column: 13/03/2024 makes 05/03/2024 the fifth of March. Cells
// that demand opposite orders leave the column as it is. An impossible day, such as 31-02-2024,
// stays text without spoiling the others.
test.each([
  ['a day above 12', ['05/03/2024', null, '13/03/2024'], ['2024-03-05', null, '2024-03-13']],
  ['a month above 12', ['3/5/2024 2:30 PM', '3/13/2024'], ['2024-03-05T14:30:00.000Z', '2024-03-13']],
  ['a month above 12, with short years', ['6/9/17', '5/31/17'], ['2017-06-09', '2017-05-31']],
  ['full stops', ['05.03.2024', '01.12.2023 24:00'], ['2024-03-05', '01.12.2023 24:00']],
  [
    'a few other texts',
    ['13-03-2024', '1-2-2024', '31-02-2024', '4-2-2024', 'soon'],
    ['2024-03-13', '2024-02-01', '31-02-2024', '2024-02-04', 'soon'],
  ],
  ['nothing decides', ['05/03/2024', '01/12/2023'], null],
  ['both orders are the same', ['05/05/2024', null], ['2024-05-05', null]],
  [
    'others are ISO already',
    ['2024-03-05', '13/03/2024', '2024-03-14'],
    ['2024-03-05', '2024-03-13', '2024-03-14'],
  ],
  ['two disagree', ['13/03/2024', '03/13/2024'], null],
  ['mostly other texts', ['13/03/2024', 'soon', 'later'], null],
  ['no year', ['13/03/24', '1.5.10.2000'], null],
])('days written as text are read by the order of their column: %s', (_, cells, days) => {
  const columns = [{ name: 'day', dataType: 'text', nullable: true }]
  const rows = cells.map((day) => ({ day }))
  const dataset = datasetFromResultSet({ kind: 'sql', sql: '' }, { columns, rows, rowCount: rows.length })
  expect(dataset.rows.map(({ day }) => day)).toEqual(days ?? cells)
})

test('a stored filter finds the days that it names as they are written at the source', () => {
  const rows = ['05/03/2024', '03/05/2024', '13/03/2024'].map((day) => ({ day }))
  const resultSet = { columns: [{ name: 'day', dataType: 'text', nullable: true }], rows, rowCount: 3 }
  const dataset = datasetFromResultSet({ kind: 'sql', sql: '' }, resultSet)
  const keep = (operator: FilterOperator, values: string[]) => {
    const filter = { id: 'f', field: 'day', operator, values, enabled: true }
    return filterRows(dataset.rows, [filter]).map(({ day }) => day)
  }
  expect(keep('in', ['05/03/2024', '2024-03-13'])).toEqual(['2024-03-05', '2024-03-13'])
  // Read month first, 05/03/2024 would be 3 May, and the wrong row would go.
  expect(keep('neq', ['05/03/2024'])).toEqual(['2024-05-03', '2024-03-13'])
  const filter = { id: 'f', field: 'day', operator: 'between', min: '05/03/2024', max: '13/03/2024' } as const
  // These rows are ISO from the start, so only the 13 in `max` shows that the bounds put the day
  // first. They run from 5 to 13 March, which leaves out 3 May.
  const days = ['2024-03-04', '2024-03-05', '2024-05-03'].map((day) => ({ day }))
  expect(filterRows(days, [{ ...filter, enabled: true }])).toEqual([{ day: '2024-03-05' }])
})

// A federation connection speaks duckdb whatever the catalog does; sqlite is the fallback where no
// dialect is active.
test.each([
  ['federation:1', 'tsql', 'duckdb'],
  ['c', 'tsql', 'tsql'],
  ['c', undefined, 'sqlite'],
] as const)('an insight of %s beside a %s catalog speaks %s', (connectionId, active, dialect) => {
  expect(getInsightDialect(connectionId, active)).toBe(dialect)
})
