import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { handleAssignItemsToGroup } from '@/frontend/library/groups/groupCommands'
import { saveGroupChanges } from '@/frontend/library/groups/saveGroup'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { buildLibraryItems } from '@/frontend/library/pipeline/libraryItem'
import { groupOf } from '@/frontend/library/testing/testGroup'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { insightOf, queryOf } from '@/frontend/state/testing/testItems'
import { startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { useToasts } from '@/frontend/ui/overlay/toast'
import { handleBulkDelete, handleBulkStar } from './selection'

const queries = (...ids: string[]) =>
  buildLibraryItems(
    ids.map((id) => ({ kind: 'savedQuery', query: queryOf(id) })),
    null,
  )
const insights = (...ids: string[]) =>
  buildLibraryItems(
    ids.map((id) => ({ kind: 'insight', insight: insightOf(id) })),
    null,
  )

let deleted: string[]

beforeEach(() => {
  startWorkbench()
  deleted = []
  const remove = (given: string | string[]) => {
    const ids = [given].flat()
    if (ids.includes('stuck')) throw new Error('Disk full')
    deleted.push(...ids)
    return { ok: true as const }
  }
  const requests = new RequestTable()
  requests.handle('savedQueries', { list: () => [], delete: remove })
  requests.handle('insights', { delete: remove })
  requests.handle('library', {
    updateGroup: () => null,
    setAssignments: () => Promise.reject(new Error('No such group')),
  })
  answerPageWith(requests)
  useLibraryStore.setState({ favoritesMap: {}, selectedItemKeys: ['x'] })
})

test.each([
  [queries('x', 'y'), ['x', 'y'], { tone: 'info', text: 'Deleted 2 items' }],
  [queries('stuck'), [], { tone: 'error', text: '1 item could not be deleted', detail: 'Disk full' }],
  [
    insights('x', 'stuck', 'y'),
    ['x', 'y'],
    { tone: 'error', text: 'Deleted 2 items; 1 item could not be deleted', detail: 'Disk full' },
  ],
])(
  'deleting several goes on after a failure and counts only what went (%#)',
  async (items, gone, message) => {
    await handleBulkDelete(items)
    expect(deleted).toEqual(gone)
    expect(useToasts.getState()).toMatchObject([message])
  },
)

test('starring counts only what had no star', () => {
  handleBulkStar('a', queries('x'))
  handleBulkStar('a', queries('x', 'y', 'z'))
  expect(toastTexts()).toEqual(['Added 2 items to Favorites'])
  handleBulkStar('a', queries('y'))
  expect(toastTexts()).toEqual(['All selected items are already starred'])
})

test('a move that fails says so and leaves the selection', async () => {
  await handleAssignItemsToGroup(
    { connectionId: 'a', category: 'tables' },
    ['x'],
    groupOf('a', 'tables', 'gone'),
  )
  expect(toastTexts()).toEqual(['No such group'])
  expect(useLibraryStore.getState().selectedItemKeys).toEqual(['x'])
})

test('changes to a group that is gone are no success', async () => {
  const group = groupOf('a', 'tables', 'gone')
  await expect(saveGroupChanges(group, group)).rejects.toThrow('Unable to save group.')
  expect(toastTexts()).toEqual([])
})
