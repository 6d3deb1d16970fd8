/*
 * Checks through the page's requests that deleting saved queries also clears their assignments in
 * the library, and leaves those of other queries alone.
 */
import { expect, test } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'

isolateStorage()

test('deleted queries leave their group in the library', async () => {
  const { savedQueries, library } = createTestPage().workbench
  const save = (name: string) => savedQueries.save({ connectionId: 'c', name, kind: 'sql', sql: 'SELECT 1' })
  const ids = [(await save('Totals')).id, (await save('Details')).id]
  const { id } = await save('Kept')
  const group = await library.createGroup({ connectionId: 'c', category: 'savedQueries', name: 'Monthly' })
  await library.setAssignments({
    connectionId: 'c',
    category: 'savedQueries',
    itemKeys: [...ids, id],
    groupId: group.id,
  })
  expect((await library.getState('c')).assignments).toHaveLength(3)

  // Two ids go as a list here and a single one goes bare below, because the request takes both
  // forms.
  expect(await savedQueries.delete(ids)).toEqual({ ok: true })
  expect(await savedQueries.list('c')).toMatchObject([{ id }])
  expect((await library.getState('c')).assignments).toMatchObject([{ itemKey: id }])
  expect(await savedQueries.delete(id)).toEqual({ ok: true })
  expect(await savedQueries.list('c')).toEqual([])
  expect((await library.getState('c')).assignments).toEqual([])
  // The query is already gone, so the same request now reports that nothing was deleted.
  expect(await savedQueries.delete(id)).toEqual({ ok: false })
})
