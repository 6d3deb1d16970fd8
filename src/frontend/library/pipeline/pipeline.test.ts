/*
 * Checks the steps from records to visible rows, along with a few texts and figures shown beside
 * them. The helpers build records, send them through `buildLibraryItems` and reduce the outcome to
 * short strings of item keys, so that an expectation shows membership and order at once. Grouping
 * tests pass sections on to `buildSectionRows` where row keys or collapsing matter.
 */
import { expect, test } from 'vitest'
import { buildStarterSql } from '@/frontend/library/header/headerTexts'
import { formatLibraryRelativeTime, getSizeShare } from '@/frontend/library/items/itemFigures'
import { groupOf } from '@/frontend/library/testing/testGroup'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { queryOf, routineOf } from '@/frontend/state/testing/testItems'
import { tableOf } from '@/frontend/state/testing/testWorkbench'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { buildLibraryItems, type LibraryItem } from './libraryItem'
import { buildSectionRows } from './rows'
import { createSearch, sortItems } from './searchAndSort'
import { type Grouping, groupCustom, groupFavorites, groupSmart } from './sections'
import { computeSmartBuckets } from './smartBuckets'

/**
 * The estimate is spread last, so leaving it out makes it undefined whatever `tableOf` sets.
 */
const table = (name: string, rowCountEstimate?: number): ExplorerItem => ({
  kind: 'table',
  table: { ...tableOf(name), rowCountEstimate },
})
const query = (id: string, sql: string, updatedAt = ''): ExplorerItem => ({
  kind: 'savedQuery',
  query: { ...queryOf(id), sql, updatedAt },
})
/**
 * With no catalog the dialect falls back to sqlite and the largest row count is 0.
 */
const itemsOf = (...records: ExplorerItem[]) => buildLibraryItems(records, null)
const keys = (items: LibraryItem[]) => items.map(({ itemKey }) => itemKey).join(' ')
const outline = ({ sections }: Grouping) => sections.map(({ label, items }) => `${label}: ${keys(items)}`)

test('a search finds every word anywhere: in the text, the badge or the name of the group', () => {
  const items = itemsOf(query('wipe', 'DELETE FROM Orders'), query('list', 'SELECT * FROM Orders, Customers'))
  const search = createSearch(new Map([['wipe', { name: 'Admin' }]]))
  // Blank text has no words and so keeps everything. "CUST ord" finds Customers and Orders despite
  // case and order, "destructive" is in the badge of the DELETE, and "admin cust" fails because no
  // single item holds both words.
  const found = ['  ', 'CUST ord', 'destructive', 'admin', 'admin cust'].map((text) =>
    keys(search(items, text)),
  )
  expect(found).toEqual(['wipe list', 'list', 'wipe', 'wipe', ''])
})

test('the larger, newer or last used comes first, and names decide the rest', () => {
  const tables = itemsOf(table('b'), table('Zero', 0), table('Big', 9), table('A'))
  // Big has 9 and Zero a known 0. A and b have no estimate, count as -1 and so follow Zero, in
  // order of name.
  expect(keys(sortItems(tables, 'rows_desc', 'tables', new Map()))).toBe('Big Zero A b')
  // Tables that were never used tie at 0 and go by name, so Big falls behind b despite its rows.
  expect(keys(sortItems(tables, 'mru', 'tables', new Map([['Zero', 5]])))).toBe('Zero A b Big')
  const queries = itemsOf(query('old', '', '2025-01-01'), query('new', '', '2026-01-01'), query('used', ''))
  // For saved queries the date of change breaks the tie between those never used, which puts new
  // before old.
  expect(keys(sortItems(queries, 'mru', 'savedQueries', new Map([['used', 1]])))).toBe('used new old')
})

test('overloads of one function each keep their own row and body', () => {
  const items = itemsOf(
    ...['RETURNS int', 'RETURNS text'].map(
      (definition): ExplorerItem => ({
        kind: 'function',
        routine: { ...routineOf('function', 'area'), definition, signature: `(${definition})` },
      }),
    ),
  )
  const { sections } = groupSmart(computeSmartBuckets('functions', items, 'kind', 'postgres'), '__all__')
  expect(sections[0]?.items).toEqual(items)
  // One header and two rows make three keys. Were the overloads to share a row key, the set would
  // hold two.
  expect(new Set(buildSectionRows(sections, new Set(), 'compact').map(({ key }) => key)).size).toBe(3)
})

test('an empty group keeps its pill in a search, and a filter without a pill shows everything', () => {
  const [sales, empty] = [groupOf('a', 'tables', 'Sales'), groupOf('a', 'tables', 'Empty')]
  const group = (filter: string, isSearching: boolean) =>
    groupCustom(itemsOf(table('A'), table('B')), [sales, empty], new Map([['A', sales]]), filter, isSearching)
  expect(outline(group('deleted', false))).toEqual(['Sales: A', 'Empty: ', 'Ungrouped: B'])
  expect(outline(group('__all__', true))).toEqual(['Sales: A', 'Ungrouped: B'])
  expect(outline(group('__ungrouped__', false))).toEqual(['Ungrouped: B'])
  // The chosen pill stays selected although the search has removed its section, so nothing is
  // listed. The three pills are Sales, Empty and Ungrouped.
  expect(group('Empty', true)).toMatchObject({
    sections: [],
    pills: { length: 3 },
    selectedGroupFilter: 'Empty',
  })
})

test('favourites stand by kind, cards in rows, and a collapsed section is its header alone', () => {
  const { sections } = groupFavorites(itemsOf(...[...'ABCDEFG'].map((name) => table(name)), query('q', '')))
  // Seven tables at three to a row give rows of 3, 3 and 1. The query was passed last, yet its
  // section leads, because sections follow a fixed order of kinds.
  const rows = buildSectionRows(sections, new Set(['fav:savedQueries']), 3)
  expect(rows.map((row) => (row.kind === 'card-row' ? keys(row.items) : row.section?.label))).toEqual([
    'Saved Queries',
    'Tables',
    'A B C',
    'D E F',
    'G',
  ])
})

test('the starter query quotes its table, and no database name leaves its comment', () => {
  // A line break in the name would end the `--` comment and turn the rest into SQL, so the text
  // expected below has a space in its place.
  const catalog = catalogWith({
    dialect: 'sqlite',
    databaseName: 'shop\nDROP TABLE x',
    tables: [tableOf('Order Details')],
  })
  expect(buildStarterSql(catalog)).toBe('-- shop DROP TABLE x\nSELECT *\nFROM "Order Details";')
})

test('ages and sizes', () => {
  const [then, day] = ['2020-01-01T00:00:00Z', 86_400]
  // Ages round down: a minute short of a day is 23h, 359 days are 11 months and 719 days 1 year. A
  // time in the future reads as "Just now".
  const ages = [-5, 60, day - 60, 29 * day, 30 * day, 359 * day, 719 * day].map((seconds) =>
    formatLibraryRelativeTime(then, Date.parse(then) + seconds * 1000),
  )
  expect(ages).toEqual(['Just now', '1m ago', '23h ago', '29d ago', '1mo ago', '11mo ago', '1y ago'])
  expect(formatLibraryRelativeTime('never')).toBe('')
  // A known size of 0 still gets a share of 4, while an unknown size or a maximum of 0 gets none.
  expect([getSizeShare(0, 1e6), getSizeShare(undefined, 9), getSizeShare(0, 0), getSizeShare(5, 10)]).toEqual(
    [4, 0, 0, 50],
  )
})
