/*
 * Checks when awaitInsight settles for a dashboard, by changing the real store while the promise
 * is pending.
 */
import { expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'
import { awaitInsight } from './awaitInsight'

const { setState } = useInsightsStore
const entry = { dataset: null, classifiedFields: [], hasLoaded: false, error: null, demand: '', run: 1 }
/**
 * Tile a has failed and tile b still loads, so b alone holds up the wait. Each test calls this
 * first, because they share one store.
 */
const open = () =>
  setState({
    homeId: 'home',
    draft: recordOf('board', { tiles: [tileOf('a'), tileOf('b')] }),
    tileDatasets: { a: { ...entry, loading: false, error: 'No server' }, b: { ...entry, loading: true } },
  })

test('an export waits for tiles that still load, and not for one that failed', async () => {
  open()
  let isDone = false
  const awaited = awaitInsight().then((session) => {
    isDone = true
    return session
  })
  // Lets queued promise callbacks run before the check that nothing has resolved.
  await Promise.resolve()
  expect(isDone).toBe(false)
  const { tileDatasets } = useInsightsStore.getState()
  // Only b changes; a keeps its error, which must not block the export.
  setState({ tileDatasets: { ...tileDatasets, b: { ...entry, loading: false } } })
  expect((await awaited).draft.name).toBe('board')
})

test('it ends when the dashboard is closed meanwhile', async () => {
  open()
  const awaited = awaitInsight()
  // Removing the draft stands for closing the dashboard while b is loading.
  setState({ draft: null })
  await expect(awaited).rejects.toThrow('closed')
})
