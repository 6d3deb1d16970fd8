/*
 * Plays whole runs against the real stores, with a stubbed query and a faked clock. Each test
 * begins with `start`, moves time with `wait` and then looks at the item shown, its freshness or
 * the number of queries. Most waits stop a few seconds after a slide or a refresh begins, to leave
 * the 2 s query time to end.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { salesOf, startInsights } from '@/frontend/insights/testing/testInsights'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'
import { offerPlaylistItems } from './playlist'
import { readRefreshState } from './refreshState'
import { exitWallboardKiosk, handleStartWallboard, runWallboardRefreshNow } from './wallboardRun'
import { useWallboardStore, type WallboardKioskConfig } from './wallboardStore'

const QUERY_MS = 2000

const wallboard = useWallboardStore.getState
const shown = () => useInsightsStore.getState().activeInsightId
const refreshState = () => readRefreshState(useInsightsStore.getState())
/**
 * The async form lets promises settle between timers, which the awaited queries need in order to
 * go on.
 */
const wait = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** Two dashboards and an insight, over a database that takes its time. */
const start = async (config: Partial<WallboardKioskConfig> = {}) => {
  // Returned to the test and read by each query as it ends, so setting `error` later makes queries
  // fail from then on, including one already under way. Rows are returned along with the error.
  const database = { error: '', queryCount: 0 }
  const { stored } = await startInsights({
    query: {
      read: async (request) => {
        database.queryCount++
        await new Promise((resolve) => setTimeout(resolve, QUERY_MS))
        return { ...salesOf(request), ...(database.error && { error: database.error }) }
      },
    },
  })
  const saved = [
    recordOf('one', { tiles: [tileOf('a')] }),
    recordOf('two', { tiles: [tileOf('a')] }),
    recordOf('three'),
  ]
  for (const record of saved) stored.set(record.id, record)
  await useInsightsStore.getState().loadSavedInsights('a')
  // Loaded while the timers are still real; a later import of the module then comes from the
  // cache.
  await import('@/shared/insights/recognition/classifyFields')
  // `true` replaces the state as a whole, so nothing set by an earlier test remains.
  useWorkbenchStore.setState({ ...useWorkbenchStore.getInitialState(), activeConnectionId: 'a' }, true)
  // Must come before the run starts, or its timers would be real ones that `wait` can't move.
  vi.useFakeTimers()
  // Ends the run even if an expectation fails, so it doesn't carry over into the next test.
  onTestFinished(exitWallboardKiosk)
  const playlist = offerPlaylistItems(saved)
  handleStartWallboard({
    playlist,
    slideIntervalSec: 30,
    refreshIntervalSec: 300,
    fullscreen: false,
    ...config,
  })
  return database
}

afterEach(() => void vi.useRealTimers())

test('slides go round; a step by hand and a pause each give a full interval', async () => {
  await start()
  await wait(20)
  // Going back from the first of three wraps round to the last. Had the old interval gone on, the
  // slide would change 10 s later; 29 s later it still shows 'three'.
  wallboard().prevSlide()
  await wait(29)
  expect(shown()).toBe('three')
  wallboard().togglePause()
  await wait(100)
  wallboard().togglePause()
  // The 29 s shown before the pause don't count: only after a further 29 + 1 s does the slide
  // change.
  await wait(29)
  expect(shown()).toBe('three')
  await wait(1)
  expect(shown()).toBe('one')
})

test('for hours no item hangs or grows old, although each tick falls on a change of slide', async () => {
  const database = await start()
  // Puts each check 10 s into a slide. The 300 slides make 9000 s, and a refresh falls due on
  // every tenth change.
  await wait(10)
  for (let slide = 0; slide < 300; slide++) {
    const { isRefreshing, lastRefreshedAt, lastError } = refreshState()
    expect([isRefreshing, lastError]).toEqual([false, null])
    // The refresh interval of 300 s plus the 10 s offset.
    expect(Date.now() - Date.parse(lastRefreshedAt ?? '')).toBeLessThan(310_000)
    await wait(30)
  }
  // Fewer than one query for two slides, so most changes of slide must do with the rows already
  // read.
  expect(database.queryCount).toBeLessThan(150)
})

test('a failure belongs to the item that had it, keeps its rows, and heals by itself', async () => {
  const database = await start()
  // Changes at 30, 60 and 90 s bring the first item back, now 5 s in.
  await wait(95)
  const { lastRefreshedAt } = refreshState()
  database.error = 'Gone'
  void runWallboardRefreshNow()
  // Leaves 'one' while its query is still running, so the error arrives with 'two' on screen.
  wallboard().nextSlide()
  await wait(5)
  expect([shown(), refreshState().lastError]).toEqual(['two', null])
  wallboard().prevSlide()
  await wait(5)
  expect(refreshState()).toEqual({ isRefreshing: false, lastRefreshedAt, lastError: 'Gone' })

  database.error = ''
  // One round of three slides ends on 'one' again, 195 s into the run. It has healed before the
  // first refresh at 300 s.
  await wait(90)
  expect([shown(), refreshState().lastError]).toEqual(['one', null])
})

test('without a refresh interval rows are read once; a lost connection ends the run and its timers', async () => {
  const database = await start({ refreshIntervalSec: 0 })
  // Long enough for eleven rounds, yet each of the three items is queried once.
  await wait(1000)
  expect([database.queryCount, useWorkbenchStore.getState().presentMode]).toEqual([3, true])
  useWorkbenchStore.setState({ activeConnectionId: null })
  expect([wallboard().kioskActive, useWorkbenchStore.getState().presentMode]).toEqual([false, false])
  expect(vi.getTimerCount()).toBe(0)
})

test('a refresh that breaks off says so until the next one ends well', async () => {
  // Without a slide interval only the refreshes are left, due at 300 and 600 s; the checks come 5
  // s after each.
  await start({ slideIntervalSec: 0 })
  await wait(5)
  // Only the first call is rejected; the second goes through to the real method and clears the
  // error.
  vi.spyOn(useInsightsStore.getState(), 'refreshActiveDataset').mockRejectedValueOnce(new Error(''))
  await wait(300)
  expect(wallboard().lastError).toBe('Unable to refresh wallboard data.')
  await wait(300)
  expect(wallboard().lastError).toBeNull()
})
