/*
 * Checks the overview's figures, rankings and health findings on small catalogs made by hand. Each
 * test lays its own tables, views or dialect over the catalog from `catalogOf`, so only the fields
 * it names matter. The small builders below make columns, foreign keys and indexes, and
 * `findingsOf` reduces the findings to table names for easy comparison.
 */
import { expect, test } from 'vitest'
import { catalogOf, tableOf } from '@/frontend/state/testing/testWorkbench'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { computeDatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { developerFigures } from './overviewFigures'

/**
 * Deliberately out of order, with a table of unknown size beside one known to be empty, as the
 * ranking must tell the two apart.
 */
const tables: CatalogTable[] = [
  tableOf('unknown'),
  { ...tableOf('empty'), rowCountEstimate: 0 },
  { ...tableOf('half'), rowCountEstimate: 50 },
  { ...tableOf('full'), rowCountEstimate: 100, storageSizeBytes: 1536 },
]

// The bars are measured against 100 rows: 50 gives 0.5, while 0 and the unknown table are both
// lifted to the minimum of 0.04. Unknown rows add nothing to the total of 150.
test('the largest tables come first, those of unknown size last', () => {
  const { largestTables, totalEstimatedRows } = computeDatabaseOverviewStats({ ...catalogOf('a'), tables })
  expect(largestTables.map(({ table, rows, ratio }) => [table.name, rows, ratio])).toEqual([
    ['full', 100, 1],
    ['half', 50, 0.5],
    ['empty', 0, 0.04],
    ['unknown', null, 0.04],
  ])
  expect(totalEstimatedRows).toBe(150)
})

// The cases step down the order of choice: a view wins over the size, the size wins over the
// indexes, and with no tables only the index count is left. The 1536 bytes of 'full' make 1.5 KB.
test.each([
  ['views and routines', { tables, views: [tableOf('v')] }, 'Programmability', '1', '1 view'],
  ['else the size', { tables }, 'Storage', '1.5 KB', 'Estimated footprint'],
  ['else the indexes', { tables: [] }, 'Indexes', '0', 'Defined indexes'],
])('the fourth figure tells of %s', (_, part, label, value, subLabel) => {
  const stats = computeDatabaseOverviewStats({ ...catalogOf('a'), ...part })
  expect(developerFigures(stats)[3]).toEqual({ label, value, subLabel })
})

// For the two file engines, each table's figure is taken as the size of the whole file, so the
// larger one counts and not the sum.
test.each([
  ['sqlite', 500],
  ['duckdb', 500],
  ['postgres', 1000],
] as const)('two %s tables that report 500 bytes each take %i', (dialect, bytes) => {
  const tables = ['a', 'b'].map((name) => ({ ...tableOf(name), storageSizeBytes: 500 }))
  expect(computeDatabaseOverviewStats({ ...catalogOf('a'), dialect, tables }).totalStorageBytes).toBe(bytes)
})

/**
 * The first column is the primary key unless `hasKey` is false.
 */
const columnsOf = (length: number, hasKey = true): CatalogTable['columns'] =>
  Array.from({ length }, (_, index) => ({
    name: `c${index}`,
    dataType: 'int',
    nullable: false,
    isPrimaryKey: hasKey && index === 0,
    isForeignKey: false,
    ordinalPosition: index + 1,
  }))

/**
 * The schema is empty by default, which makes the lookup fall back to the bare table name. The
 * capital in 'Parent' lets a test check that case is ignored when matching index columns.
 */
const keyTo = (referencedTable: string, referencedSchema = '') => ({
  name: 'fk',
  column: 'Parent',
  referencedSchema,
  referencedTable,
  referencedColumn: 'id',
})

const indexOn = (...columns: string[]) => ({ name: 'idx', columns, isUnique: false, isPrimary: false })

/**
 * Findings without tables are missing from the result altogether, so `toEqual` also proves that no
 * other finding was raised.
 */
const findingsOf = (tables: CatalogTable[], { dialect } = catalogOf('a')) =>
  Object.fromEntries(
    computeDatabaseOverviewStats({ ...catalogOf('a'), dialect, tables }).healthFindings.map(
      ({ id, tables }) => [id, tables.map(({ name }) => name)],
    ),
  )

// 24 and 25 columns sit on either side of the limit for wide tables. An index covers the key only
// if it leads with that column: 'covered' passes despite the different case, while 'second place'
// doesn't.
test('each finding lists the tables that meet its rule, and no others', () => {
  expect(
    findingsOf([
      tableOf('nothing known'),
      { ...tableOf('keyless'), columns: columnsOf(24, false), rowCountEstimate: 0 },
      { ...tableOf('wide'), columns: columnsOf(25) },
      { ...tableOf('covered'), foreignKeys: [keyTo('wide')], indexes: [indexOn('parent', 'c0')] },
      { ...tableOf('second place'), foreignKeys: [keyTo('wide')], indexes: [indexOn('c0', 'Parent')] },
    ]),
  ).toEqual({
    missing_pk: ['keyless'],
    unindexed_fk: ['second place'],
    empty_tables: ['keyless'],
    wide_tables: ['wide'],
  })
})

test('a source that reports no index at all is not said to lack one', () => {
  expect(findingsOf([{ ...tableOf('a'), foreignKeys: [keyTo('b')] }])).toEqual({})
})

// The same table is checked under both dialects, to show that only the dialect silences the
// finding.
test('a file, whose keys nobody reads, is not said to lack one', () => {
  const tables = [{ ...tableOf('a'), columns: columnsOf(2, false) }]
  expect(findingsOf(tables, { ...catalogOf('a'), dialect: 'duckdb' })).toEqual({})
  expect(findingsOf(tables)).toEqual({ missing_pk: ['a'] })
})

test('hubs rank by their keys both ways, then by those that lead to them', () => {
  const inSchema = (schema: string, name: string) => ({
    ...tableOf(name),
    schema,
    fullName: `${schema}.${name}`,
  })
  // 'ORDERS' in 'Old' finds old.orders whatever the case, and 'gone' finds nothing. The reference
  // without a schema goes to the last table of that name, dbo.orders, which also refers to itself
  // and so ends with 2 in and 1 out.
  const tables = [
    { ...inSchema('dbo', 'lines'), foreignKeys: [keyTo('ORDERS', 'Old'), keyTo('gone')] },
    { ...inSchema('old', 'orders'), foreignKeys: [keyTo('orders')] },
    { ...inSchema('dbo', 'orders'), foreignKeys: [keyTo('orders', 'dbo')] },
    inSchema('dbo', 'alone'),
  ]
  // old.orders and dbo.lines both have two keys; the incoming one puts old.orders ahead. 'alone'
  // has none and is left out.
  const { entityHubs } = computeDatabaseOverviewStats({ ...catalogOf('a'), tables })
  expect(entityHubs.map(({ table, incoming, outgoing }) => [table.fullName, incoming, outgoing])).toEqual([
    ['dbo.orders', 2, 1],
    ['old.orders', 1, 1],
    ['dbo.lines', 0, 2],
  ])
})
