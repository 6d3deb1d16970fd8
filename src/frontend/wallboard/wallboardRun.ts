/*
 * Runs a wallboard, which opens the saved insights of a playlist one after another and reads their
 * rows again while the kiosk is active. Starting puts the settings into the wallboard store, then
 * sets up timers and store subscriptions. From there on a change of `currentIndex`, whoever makes
 * it, opens the item and arms the next slide timeout. A refresh leaves its outcome in the store as
 * `lastError`. Leaving takes down timers and subscriptions before the store is reset.
 */
import { useFederationStore } from '@/frontend/federation/federationStore'
import { refreshSources } from '@/frontend/federation/freshSources'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { workbench } from '@/frontend/shell/workbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import { readRefreshState } from './refreshState'
import { isCycling, useWallboardStore, type WallboardKioskConfig } from './wallboardStore'

/**
 * Holds the function that stops the current run. It does nothing until a first run has started.
 */
let endRun = () => {}

/** A window that can't change its size leaves the run going. */
const setFullScreen = (isFullScreen: boolean) =>
  void workbench.app.setFullScreen(isFullScreen).catch(() => {})

/** Reads the rows of the item on screen again. They reach that item even if the slide changes meanwhile. */
export const runWallboardRefreshNow = async (): Promise<void> => {
  const insights = useInsightsStore.getState()
  if (!useWallboardStore.getState().kioskActive || readRefreshState(insights).isRefreshing) return
  // Taken before the refresh, this becomes `lastError` even if the refresh itself succeeds.
  const unread = refreshSources(insights.draft?.connectionId)
  const lastError = await insights
    .refreshActiveDataset(useWorkbenchStore.getState().catalog?.dialect, { preserveOnError: true })
    .then(
      () => unread,
      (error) => extractErrorMessage(error) || 'Unable to refresh wallboard data.',
    )
  // Read again after the wait: the run may have ended or another item may have been opened, and
  // then the outcome must not show up there.
  const { kioskActive, setRefreshState } = useWallboardStore.getState()
  if (kioskActive && useInsightsStore.getState().homeId === insights.homeId) setRefreshState({ lastError })
}

const isDue = (refreshIntervalSec: number): boolean => {
  const { lastRefreshedAt, lastError } = readRefreshState(useInsightsStore.getState())
  if (refreshIntervalSec <= 0) return false
  // A failed or missing refresh is due at once, unless the interval is 0. With 300 seconds, rows
  // read 299 seconds ago are not yet due.
  if (lastError !== null || lastRefreshedAt === null) return true
  return Date.now() - Date.parse(lastRefreshedAt) >= refreshIntervalSec * 1000
}

/** In place of an item that was deleted meanwhile, the one before it stays. */
const showCurrentItem = (): void => {
  const { playlist, currentIndex, refreshIntervalSec } = useWallboardStore.getState()
  const { openSavedInsightInTab, catalog } = useWorkbenchStore.getState()
  const saved = [
    ...useInsightsStore.getState().savedInsights,
    ...useFederationStore.getState().sandboxSavedInsights,
  ]
  const insight = saved.find(({ id }) => id === playlist[currentIndex]?.id)
  if (!insight) return
  void openSavedInsightInTab(insight, catalog?.dialect)
  if (isDue(refreshIntervalSec)) void runWallboardRefreshNow()
}

/** Keeps slides and rows going, until the returned function is called. */
const run = ({ refreshIntervalSec, slideIntervalSec }: WallboardKioskConfig): (() => void) => {
  let slideTimer: ReturnType<typeof setTimeout> | undefined
  const timeSlide = () => {
    const wallboard = useWallboardStore.getState()
    clearTimeout(slideTimer)
    // A timeout rather than an interval: `nextSlide` changes `currentIndex`, and the subscription
    // below then arms the next one. So a slide chosen by hand, or a resumed one, also gets its
    // full time.
    if (isCycling(wallboard)) slideTimer = setTimeout(wallboard.nextSlide, slideIntervalSec * 1000)
  }
  const refreshTimer =
    refreshIntervalSec > 0 ? setInterval(runWallboardRefreshNow, refreshIntervalSec * 1000) : undefined
  const subscriptions = [
    useWallboardStore.subscribe(({ currentIndex, paused }, before) => {
      if (currentIndex !== before.currentIndex) showCurrentItem()
      if (currentIndex !== before.currentIndex || paused !== before.paused) timeSlide()
    }),
    useWorkbenchStore.subscribe(
      ({ activeConnectionId }, before) =>
        activeConnectionId === null && before.activeConnectionId !== null && exitWallboardKiosk(),
    ),
  ]
  // The index was set before the subscriptions existed, so the first item has to be shown and
  // timed here.
  showCurrentItem()
  timeSlide()
  return () => {
    clearTimeout(slideTimer)
    clearInterval(refreshTimer)
    for (const unsubscribe of subscriptions) unsubscribe()
  }
}

export const handleStartWallboard = (config: WallboardKioskConfig): void => {
  if (config.playlist.length === 0) return
  // An earlier run must end before `presentMode` is read, or the mode which that run switched on
  // would pass for the user's own.
  exitWallboardKiosk()
  const { presentMode, setPresentMode } = useWorkbenchStore.getState()
  setPresentMode(true)
  useWallboardStore.getState().startKiosk(config, { enteredFromPresentMode: presentMode })
  if (config.fullscreen) setFullScreen(true)
  endRun = run(config)
}

/** Gives the window back as it was. The last item stays open. */
export const exitWallboardKiosk = (): void => {
  const { kioskActive, fullscreen, enteredFromPresentMode, stopKiosk } = useWallboardStore.getState()
  if (!kioskActive) return
  // Must come before `stopKiosk`, which sets `currentIndex` to 0: a live subscription would then
  // open the first item in place of the last.
  endRun()
  stopKiosk()
  if (fullscreen) setFullScreen(false)
  if (!enteredFromPresentMode) useWorkbenchStore.getState().setPresentMode(false)
}

/** Ends a run, or else asks for the settings of one. */
export const toggleWallboard = (): void => {
  const { kioskActive, openSetupModal } = useWallboardStore.getState()
  if (kioskActive) exitWallboardKiosk()
  else openSetupModal()
}
