import { beforeEach, expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { assignItemsToGroup } from '@/frontend/library/groups/groupCommands'
import { saveGroupChanges } from '@/frontend/library/groups/saveGroup'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { buildLibraryItems } from '@/frontend/library/pipeline/libraryItem'
import { groupOf } from '@/frontend/library/testing/testGroup'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { insightOf, queryOf } from '@/frontend/state/testing/testItems'
import { startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { useToasts } from '@/frontend/ui/overlay/toast'
import { deleteItems, starItems } from './selection'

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
  const remove = (id: string) => {
    if (id === 'stuck') throw new Error('Disk full')
    deleted.push(id)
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
    await deleteItems(items)
    expect(deleted).toEqual(gone)
    expect(useToasts.getState()).toMatchObject([message])
  },
)

test('starring counts only what had no star', () => {
  starItems('a', queries('x'))
  starItems('a', queries('x', 'y', 'z'))
  expect(toastTexts()).toEqual(['Added 2 items to Favorites'])
  starItems('a', queries('y'))
  expect(toastTexts()).toEqual(['All selected items are already starred'])
})

test('a move that fails says so and leaves the selection', async () => {
  await assignItemsToGroup({ connectionId: 'a', category: 'tables' }, ['x'], groupOf('a', 'tables', 'gone'))
  expect(toastTexts()).toEqual(['No such group'])
  expect(useLibraryStore.getState().selectedItemKeys).toEqual(['x'])
})

test('changes to a group that is gone are no success', async () => {
  const group = groupOf('a', 'tables', 'gone')
  await expect(saveGroupChanges(group, group)).rejects.toThrow('Unable to save group.')
  expect(toastTexts()).toEqual([])
})
