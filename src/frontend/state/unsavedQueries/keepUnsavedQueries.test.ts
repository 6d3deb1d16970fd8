import { expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { startWorkbench } from '@/frontend/state/testing/testWorkbench'
import { keepUnsavedQueries } from './keepUnsavedQueries'

test('a text is kept a moment after it was typed, and forgotten at once when it is discarded', async () => {
  const get = startWorkbench()
  const requests = new RequestTable()
  const kept: string[][] = []
  requests.handle('unsavedQueries', { keep: (_, queries) => void kept.push(queries.map(({ sql }) => sql)) })
  answerPageWith(requests)
  const stop = keepUnsavedQueries()
  const id = get().createSqlTab('Draft', '')
  get().updateSqlTabContent(id, 'SELECT 1')
  await vi.waitFor(() => expect(kept).toEqual([['SELECT 1']]), 3000)
  get().updateSqlTabContent(id, '')
  await Promise.resolve()
  expect(kept).toEqual([['SELECT 1'], []])
  stop()
})
