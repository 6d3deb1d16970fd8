/*
 * Checks which unsaved queries are offered again: those of closed windows and earlier runs, but
 * not those that an open window holds or that have been saved meanwhile.
 */
import { expect, test, vi } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { SavedQueryStore } from './savedQueryStore'
import { UnsavedQueryStore } from './unsavedQueryStore'

isolateStorage()

const queryOf = (id: string, connectionId?: string) => ({ id, title: id, sql: 'SELECT 1', connectionId })
const idsIn = async (store: UnsavedQueryStore) => (await store.listLeft()).map(({ id }) => id)

test('a window is offered what others have left, and never what one of them still holds', async () => {
  const store = new UnsavedQueryStore(new SavedQueryStore())
  // The store keeps this very object, so changing isOpen below is enough to close the window.
  const page = { isOpen: true }
  store.keep('first', [queryOf('a'), queryOf('b')], [], page)
  store.keep('second', [queryOf('c')], [], { isOpen: false })
  expect(await idsIn(store)).toEqual(['c'])
  store.keep('first', [], ['a'], page)
  page.isOpen = false
  expect(await idsIn(store)).toEqual(['b', 'c'])
  // A new store knows no pages and reads the same file, as after a restart, so everything in it
  // counts as left.
  expect(await idsIn(new UnsavedQueryStore(new SavedQueryStore()))).toEqual(['b', 'c'])
  store.forget(['c'])
  expect(await idsIn(store)).toEqual(['b'])
})

test('a deleted connection leaves its unsaved queries', async () => {
  const { workbench } = createTestPage()
  await workbench.unsavedQueries.keep('w', [queryOf('a', 'shop')], [])
  await workbench.connections.delete('shop')
  expect(await workbench.unsavedQueries.listLeft()).toEqual([queryOf('a', 'shop')])
})

test('a text left from last time never goes back into a query that was saved since', async () => {
  vi.useFakeTimers()
  const saved = new SavedQueryStore()
  const store = new UnsavedQueryStore(saved)
  const save = (sql: string) =>
    saved.save({ id: 'q', connectionId: 'shop', name: 'Report', kind: 'sql', sql })
  const left = { ...queryOf('a', 'shop'), sql: 'SELECT 2', savedQueryId: 'q' }
  save('SELECT 1')
  vi.advanceTimersByTime(1000)
  // The text is a second newer than the saved query, so its link stays.
  store.keep('w', [left], [], null)
  expect(await store.listLeft()).toEqual([left])
  vi.advanceTimersByTime(1000)
  save('SELECT 3')
  vi.advanceTimersByTime(1000)
  // The same text is kept again, which doesn't renew its time: it stays at one second while the
  // query was saved at two, so the link is dropped.
  store.keep('w', [left, queryOf('b')], [], null)
  expect((await store.listLeft())[0]).not.toHaveProperty('savedQueryId')
  // Now the saved SQL equals the text that was left, so there is nothing to offer and the entry
  // goes.
  save('SELECT 2')
  expect(await idsIn(store)).toEqual(['b'])
  vi.useRealTimers()
})
