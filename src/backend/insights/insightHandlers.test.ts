/*
 * Runs the insight requests through a test page, from the call on the page down to storage.
 * Covered are the effects beyond the insight itself: its place in a library group, and its end
 * when the connection is deleted.
 */
import { expect, test } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'

isolateStorage()

const INPUT: InsightRecordInput = {
  connectionId: 'c',
  name: 'Revenue',
  visualType: 'bar',
  source: { kind: 'sql', sql: 'SELECT 1' },
  encoding: { y: [] },
  filters: [],
}

test('the page saves, renames, copies and deletes insights', async () => {
  const { insights, library } = createTestPage().workbench
  const { id } = await insights.save(INPUT)
  const group = await library.createGroup({ connectionId: 'c', category: 'insights', name: 'Monthly' })
  await library.setAssignments({ connectionId: 'c', category: 'insights', itemKeys: [id], groupId: group.id })

  expect(await insights.rename(id, 'Sales')).toMatchObject({ id, name: 'Sales' })
  const copy = await insights.duplicate(id)
  expect(await insights.delete(id)).toEqual({ ok: true })
  // The id is already gone, which is an answer and no error.
  expect(await insights.delete(id)).toEqual({ ok: false })
  expect(await insights.list('c')).toEqual([copy])
  // The delete must also have taken the insight out of its group, or the library would refer to an
  // id that no longer exists.
  expect((await library.getState('c')).assignments).toEqual([])
})

test('an insight that is saved again right after it was deleted stays', async () => {
  const { insights } = createTestPage().workbench
  const { id } = await insights.save(INPUT)
  // Both requests are sent without waiting for the first. They must take effect in the order sent,
  // or the delete would remove the new save.
  await Promise.all([insights.delete(id), insights.save({ ...INPUT, id })])
  expect(await insights.list('c')).toMatchObject([{ id }])
})

test('insights go with their connection', async () => {
  const { insights, connections } = createTestPage().workbench
  await insights.save(INPUT)
  await connections.delete('c')
  expect(await insights.list('c')).toEqual([])
})
