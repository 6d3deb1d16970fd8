/*
 * Checks what a table's page passes on to the SQL tab, the export and the worksheet. Each test
 * varies one shared page, calls a hand-off and then looks at the store or at a mocked store
 * action. The SQL is compared as full text, so quoting and line breaks count too.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { chosenRows, everyRow } from '@/frontend/grids/body/rowPlaces'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { startWorkbench, tableOf } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { QueryResult } from '@/shared/data/queryResult'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { tableHandOffs } from './tableHandOffs'

const { getState: get, setState: set } = useWorkbenchStore

/**
 * The space in the name forces brackets in the expected SQL, while the schema goes without them.
 */
const table = { ...tableOf('Order Details'), schema: 'dbo', fullName: 'dbo.Order Details' }
const rows = [{ id: 1 }, { id: 2 }]
const result: QueryResult = {
  queryId: '',
  connectionId: 'a',
  sql: 'SELECT TOP (5001) * FROM [dbo].[Order Details]',
  dialect: 'tsql',
  resultSets: [{ columns: [{ name: 'id', dataType: 'int', nullable: false }], rows, rowCount: 2 }],
  executionTimeMs: 1,
  executedAt: '',
}
const page = {
  result,
  places: everyRow(2),
  limit: 5000,
  sortBy: [],
  total: 2,
  isUncounted: false,
  filter: '',
}

beforeEach(() => {
  stubLocalStorage()
  startWorkbench()
  // With no result loaded, the dialect comes from this catalog, hence TOP and brackets in the
  // first test.
  set({ activeConnectionId: 'a', catalog: catalogWith({ dialect: 'tsql' }) })
})

test.each([
  [0, 'SELECT *\nFROM dbo.[Order Details];'],
  [5000, 'SELECT TOP 5000 *\nFROM dbo.[Order Details];'],
])('without a loaded page and with the limit %i, the SQL is one that the server runs', (limit, sql) => {
  tableHandOffs(table, { ...page, result: null, limit }).handleOpenSql()
  expect(get().sqlTabs.at(-1)).toMatchObject({ title: 'Order Details', sql })
})

test.each([
  ['tsql', 'SELECT TOP (5001) * FROM [t]'],
  ['tsql', 'SELECT * FROM [t] ORDER BY [a] ASC OFFSET 10000 ROWS FETCH NEXT 5001 ROWS ONLY'],
  ['sqlite', 'SELECT * FROM "t" LIMIT 5001 OFFSET 10000'],
] as const)('the SQL of a loaded page gives the rows of that page and no more: %s, %s', (dialect, sql) => {
  tableHandOffs(table, { ...page, result: { ...result, dialect, sql } }).handleOpenSql()
  // Only the first 5001 is replaced, which is the row limit; the offset of 10000 has to come
  // through unchanged.
  expect(get().sqlTabs.at(-1)?.sql).toBe(sql.replace('5001', '5000'))
})

test('a full export reads the whole table in the order of the grid', () => {
  // A column named like a keyword shows that sort columns are quoted, and the page's limit of 5000
  // must leave no trace in the SQL.
  tableHandOffs(table, { ...page, sortBy: [{ column: 'Order', direction: 'DESC' }] }).handleExport()
  expect(get().exportModal.sql).toBe('SELECT *\nFROM dbo.[Order Details]\nORDER BY [Order] DESC;')
})

test.each([
  [everyRow(2), { rows, truncated: false }],
  [chosenRows([1]), { rows: [{ id: 2 }], truncated: true }],
])('a worksheet gets the rows that the filter shows, and knows when there are more', (places, snapshot) => {
  const openGridInWorksheet = vi.fn()
  set({ openGridInWorksheet })
  tableHandOffs(table, { ...page, places }).handleOpenCurrentInWorksheet()
  // Index 1 is the second row, so the filter shows one row of two and the worksheet is marked as
  // truncated.
  expect(openGridInWorksheet.mock.calls).toMatchObject([[{ ...snapshot, totalAvailableRows: 2 }]])
})

test('a worksheet is refreshed with the filter of its grid, and a single row with one that finds it', () => {
  const openGridInWorksheet = vi.fn()
  set({ openGridInWorksheet })
  const handOffs = tableHandOffs(table, { ...page, places: chosenRows([1]), filter: '2' })
  handOffs.handleOpenCurrentInWorksheet()
  handOffs.handleOpenSelectedRowInWorksheet({ id: 1 })
  // The single row is found by its own key, '=1', although the grid's filter is '2'.
  expect(openGridInWorksheet.mock.calls).toMatchObject([
    [{ shown: { globalFilter: '2', visibleColumnNames: ['id'] } }],
    [{ shown: { columnFilters: [{ id: 'id', value: '=1' }] } }],
  ])
})
