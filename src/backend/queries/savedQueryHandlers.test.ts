import { expect, test } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'

isolateStorage()

test('a deleted query leaves its group in the library', async () => {
  const { savedQueries, library } = createTestPage().workbench
  const { id } = await savedQueries.save({ connectionId: 'c', name: 'Totals', kind: 'sql', sql: 'SELECT 1' })
  const group = await library.createGroup({ connectionId: 'c', category: 'savedQueries', name: 'Monthly' })
  await library.setAssignments({
    connectionId: 'c',
    category: 'savedQueries',
    itemKeys: [id],
    groupId: group.id,
  })
  expect((await library.getState('c')).assignments).toHaveLength(1)

  expect(await savedQueries.delete(id)).toEqual({ ok: true })
  expect(await savedQueries.list('c')).toEqual([])
  expect((await library.getState('c')).assignments).toEqual([])
  expect(await savedQueries.delete(id)).toEqual({ ok: false })
})
