/*
 * Tests which table or saved query a drop resolves to when names repeat, items are gone or the
 * dragged text is broken. The find helper fakes the drag data and reduces the result to one
 * string.
 */
import { expect, test } from 'vitest'
import { SAVED_QUERY_DRAG_TYPE, TABLE_DRAG_TYPE } from '@/frontend/common/dragData'
import { queryOf } from '@/frontend/state/testing/testItems'
import { tableOf } from '@/frontend/state/testing/testWorkbench'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { findDroppedSource } from './findDroppedSource'

const tableIn = (schema: string, name: string) => ({ ...tableOf(`${schema}.${name}`), schema, name })

/**
 * Both queries share a name, as do two tables, so a match by name alone would always give the
 * first of them.
 */
const offered = {
  savedQueries: [queryOf('first', 'Revenue'), queryOf('second', 'Revenue')],
  catalog: catalogWith({
    tables: [tableIn('dbo', 'orders'), tableIn('archive', 'orders')],
    views: [tableIn('dbo', 'totals')],
  }),
}

/**
 * Returns a table's full name or a query's id, whichever kind was found.
 */
const find = (table: object | string | undefined, query: object | string | undefined, from = offered) => {
  const texts: Record<string, object | string | undefined> = {
    [TABLE_DRAG_TYPE]: table,
    [SAVED_QUERY_DRAG_TYPE]: query,
  }
  const getData = (type: string) => {
    const data = texts[type]
    // Objects are sent as JSON but strings as they are, which lets a case send malformed JSON.
    return typeof data === 'object' ? JSON.stringify(data) : (data ?? '')
  }
  const found = findDroppedSource({ getData }, from)
  if (found?.kind === 'table') return found.table.fullName
  return found?.kind === 'savedQuery' ? found.query.id : undefined
}

test.each([
  [
    'the very table, past one of the same name',
    { fullName: 'archive.orders', name: 'orders' },
    'archive.orders',
  ],
  ['one of its name, once it is gone', { fullName: 'old.orders', name: 'orders' }, 'dbo.orders'],
  ['a view', { fullName: 'dbo.totals', name: 'totals' }, 'dbo.totals'],
  ['nothing', { fullName: 'dbo.gone', name: 'gone' }, undefined],
  ['nothing for a text that is no record', '{"fullName":', undefined],
])('a dropped table opens %s', (_, table, expected) => {
  expect(find(table, undefined)).toBe(expected)
})

// The table is a valid match throughout, so the first two results prove that the query goes first,
// even when only its name matches.
test('a dropped query is found by its id, then by its name, and goes before a table', () => {
  const table = { fullName: 'dbo.orders', name: 'orders' }
  expect(find(table, { id: 'second', name: 'Revenue' })).toBe('second')
  expect(find(table, { id: 'gone', name: 'Revenue' })).toBe('first')
  expect(find(table, { id: 'gone', name: 'Gone' })).toBe('dbo.orders')
})
