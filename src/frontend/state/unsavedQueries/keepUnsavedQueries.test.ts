/*
 * Tests when unsaved queries are sent to the back end and which of them. One test goes through the
 * store subscription and its timer, the other calls keepNow directly. Both record what the keep
 * handler receives.
 */
import { expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { startWorkbench } from '@/frontend/state/testing/testWorkbench'
import { keepNow, keepUnsavedQueries } from './keepUnsavedQueries'

/**
 * Replaces the answers set by startWorkbench, so it has to be called after it. The callback gets
 * the changed texts and the number of ids that are gone.
 */
const answerKeep = (keep: (texts: string[], gone: number) => void) => {
  const requests = new RequestTable()
  requests.handle('unsavedQueries', {
    keep: (_, changed, gone) =>
      keep(
        changed.map(({ sql }) => sql),
        gone.length,
      ),
  })
  answerPageWith(requests)
}

test('a text is kept a moment after it was typed, and forgotten at once when it is discarded', async () => {
  const get = startWorkbench()
  const kept: unknown[] = []
  answerKeep((texts, gone) => kept.push([texts, gone]))
  const stop = keepUnsavedQueries()
  const id = get().createSqlTab('Draft', '')
  get().updateSqlTabContent(id, 'SELECT 1')
  // The pause before sending is one second, so the wait must be allowed to last longer than that.
  await vi.waitFor(() => expect(kept).toEqual([[['SELECT 1'], 0]]), 3000)
  get().updateSqlTabContent(id, '')
  // Discarding sends without the timer; one turn of the microtask queue is enough for the request
  // to arrive.
  await Promise.resolve()
  expect(kept.slice(1)).toEqual([[[], 1]])
  // The discard also started a new timer, which would otherwise run on into the next test.
  stop()
})

test('a long text is sent once while another is typed, and again if it could not be kept', async () => {
  const get = startWorkbench()
  let isFull = true
  const kept: unknown[] = []
  answerKeep((texts) => {
    if (isFull) throw new Error('The disk is full.')
    kept.push(texts)
  })
  get().updateSqlTabContent(get().createSqlTab('Dump', ''), 'INSERT')
  // keepNow catches the failure and marks the text as uncertain, so "INSERT" goes out again with
  // "SELECT 1". After that only the changed draft is sent.
  await keepNow()
  isFull = false
  const id = get().createSqlTab('Draft', '')
  for (const sql of ['SELECT 1', 'SELECT 2']) {
    get().updateSqlTabContent(id, sql)
    await keepNow()
  }
  expect(kept).toEqual([['INSERT', 'SELECT 1'], ['SELECT 2']])
})
