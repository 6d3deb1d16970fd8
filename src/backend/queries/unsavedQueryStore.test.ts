import { expect, test } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { UnsavedQueryStore } from './unsavedQueryStore'

isolateStorage()

const queryOf = (id: string, connectionId?: string) => ({ id, title: id, sql: 'SELECT 1', connectionId })
const idsIn = (store: UnsavedQueryStore) => store.listLeft().map(({ id }) => id)

test('a window is offered what others have left, and never what one of them still holds', () => {
  const store = new UnsavedQueryStore()
  const page = { isOpen: true }
  store.keep('first', [queryOf('a'), queryOf('b')], page)
  store.keep('second', [queryOf('c')], { isOpen: false })
  expect(idsIn(store)).toEqual(['c'])
  store.keep('first', [queryOf('b')], page)
  page.isOpen = false
  expect(idsIn(store)).toEqual(['c', 'b'])
  expect(idsIn(new UnsavedQueryStore())).toEqual(['c', 'b'])
  store.forget(['c'])
  expect(idsIn(store)).toEqual(['b'])
})

test('a deleted connection leaves its unsaved queries', async () => {
  const { workbench } = createTestPage()
  await workbench.unsavedQueries.keep('w', [queryOf('a', 'shop')])
  await workbench.connections.delete('shop')
  expect(await workbench.unsavedQueries.listLeft()).toEqual([queryOf('a', 'shop')])
})
