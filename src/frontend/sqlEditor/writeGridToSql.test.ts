/*
 * Plays changes in the grid against a test workbench and checks what they do to the text of a tab.
 * The grid's clauses have to stay apart from the user's text: a new filter replaces the last one,
 * clearing it gives the text back, and typing starts afresh. Several tests also check whether the
 * text is ahead of the rows in view. Steps within a test build on each other, so their order
 * matters.
 */
import { expect, test } from 'vitest'
import { startQueries } from '@/frontend/state/testing/testQueries'
import { isAheadOfRows } from '@/frontend/state/workbench/sql/gridSql'
import { writeGridToSql } from './writeGridToSql'

const start = async (sql: string) => {
  const { workbench } = await startQueries()
  const id = workbench().createSqlTab('Orders', sql)
  // Looks the tab up at each call, as one kept from before an update could hold the old text.
  const tab = () => {
    const found = workbench().sqlTabs.find((each) => each.id === id)
    if (!found) throw new Error('The tab is gone.')
    return found
  }
  // The value alone decides, as all else is empty: '' takes the WHERE off again.
  const filterBy = (value: string) =>
    writeGridToSql(id, {
      sorting: [],
      columnFilters: [{ id: 'name', value }],
      globalFilter: '',
      visibleColumnNames: [],
    })
  return { workbench, id, tab, filterBy }
}

const bob = `WHERE "name" LIKE '%bob%'`
const alice = `WHERE "name" LIKE '%alice%'`

test('a filter takes the place of the one before it, also after a run', async () => {
  const { workbench, id, tab, filterBy } = await start('SELECT * FROM t')
  await workbench().runSqlInTab(id)
  filterBy('bob')
  expect([tab().sql, tab().dirty, isAheadOfRows(tab())]).toEqual([`SELECT * FROM t\n${bob}`, true, true])
  // The run brings the rows up to the text, yet the filter still belongs to the grid. The next one
  // has to replace it, not add to it.
  await workbench().runSqlInTab(id)
  expect(isAheadOfRows(tab())).toBe(false)
  filterBy('alice')
  expect(tab().sql).toBe(`SELECT * FROM t\n${alice}`)
  filterBy('')
  // The rows are still Bob's.
  expect([tab().sql, isAheadOfRows(tab())]).toEqual(['SELECT * FROM t', true])
})

test('a filter that is cleared before a run leaves nothing behind', async () => {
  const { tab, filterBy } = await start('SELECT * FROM t')
  // Set and cleared with no run in between, so the text ends where it began and is ahead of
  // nothing.
  filterBy('bob')
  filterBy('')
  expect([tab().sql, isAheadOfRows(tab())]).toEqual(['SELECT * FROM t', false])
})

test('what is typed after a filter belongs to the text from then on', async () => {
  const { workbench, id, tab, filterBy } = await start('SELECT * FROM t')
  filterBy('bob')
  // Typing makes a new base: the next filter is built on u, and clearing it leads back to u, not
  // t.
  workbench().updateSqlTabContent(id, 'SELECT * FROM u')
  filterBy('alice')
  filterBy('')
  expect(tab().sql).toBe('SELECT * FROM u')
})

test('another row limit stays when the filter goes', async () => {
  const { workbench, id, tab, filterBy } = await start('SELECT * FROM t LIMIT 10')
  filterBy('bob')
  // The limit changes while the filter is in the text. Clearing the filter has to keep the 10000
  // and not bring back the 10.
  await workbench().setSqlTabMaxRows(id, 10_000)
  filterBy('')
  expect(tab().sql).toBe('SELECT * FROM t LIMIT 10000')
})

test('the filter of a selection stays in the grid', async () => {
  const { workbench, id, tab, filterBy } = await start('SELECT * FROM t; SELECT * FROM u')
  // The rows come from the second statement alone, so their filter must not be written into a text
  // that holds both.
  await workbench().runSqlInTab(id, 'SELECT * FROM u')
  filterBy('bob')
  expect([tab().sql, isAheadOfRows(tab())]).toEqual(['SELECT * FROM t; SELECT * FROM u', false])
})

test('a sort in the grid lasts as long as its text, and gives way to an order that is typed', async () => {
  const { workbench, id, tab } = await start('SELECT * FROM t')
  // Stores the sort with the tab and writes it into the text. Both are needed here, as the stored
  // state is what runAndReadSort reads.
  const sortBy = (column: string) => {
    const sorting = [{ id: column, desc: false }]
    workbench().setSqlTabResultsGridState(id, {
      columnSignature: 'id',
      globalFilter: '',
      columnFilters: [],
      showColumnFilters: false,
      sorting,
      columnVisibility: {},
    })
    writeGridToSql(id, { sorting, columnFilters: [], globalFilter: '', visibleColumnNames: [] })
  }
  const runAndReadSort = async (selection?: string) => {
    await workbench().runSqlInTab(id, selection)
    return tab().resultsGridState?.sorting.map((key) => key.id)
  }
  await runAndReadSort()
  sortBy('name')
  expect(tab().sql).toBe('SELECT * FROM t\nORDER BY "name" ASC')
  // Two runs, as the sort has to outlast more than the first one after it.
  expect([await runAndReadSort(), await runAndReadSort()]).toEqual([['name'], ['name']])
  workbench().updateSqlTabContent(id, 'SELECT * FROM t ORDER BY id DESC')
  // The typed text brings its own order, so the sort in the grid is dropped.
  expect(await runAndReadSort()).toEqual([])

  sortBy('name')
  // The sort was made for the whole text. A selection is another text, so it doesn't carry over.
  expect(await runAndReadSort('SELECT * FROM t')).toEqual([])
  // The rows are now those of the selection, so this sort stays in the grid and out of the text.
  // It lasts while the same selection runs and goes with the whole text.
  sortBy('name')
  expect(await runAndReadSort('SELECT * FROM t')).toEqual(['name'])
  expect(await runAndReadSort()).toEqual([])
})
