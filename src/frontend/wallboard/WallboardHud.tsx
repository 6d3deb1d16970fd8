/*
 * Draws the floating bar over a running wallboard and gives its commands to the keyboard as well.
 * What plays comes from the wallboard store, and how fresh the rows are comes from the insights
 * store. Kept locally are only the idle flag, the error held during a retry and the clock of the
 * progress bar. Listeners and timers start on mount and end on unmount, so the keys work just as
 * long as the bar is mounted.
 */
import { ChevronLeft, ChevronRight, Pause, Play, RefreshCw, TriangleAlert, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Pill } from '@/frontend/ui/Pill'
import { ToolbarDivider } from '@/frontend/ui/Toolbar'
import { Truncate } from '@/frontend/ui/Truncate'
import { clamp } from '@/shared/clamp'
import { formatWallboardClock, readRefreshState } from './refreshState'
import { exitWallboardKiosk, runWallboardRefreshNow } from './wallboardRun'
import { isCycling, useWallboardStore } from './wallboardStore'

const WALLBOARD_HUD_IDLE_TIMEOUT_MS = 3000
const PROGRESS_TICK_MS = 250

/**
 * Escape is handled before the check for editable targets and modifiers, so it ends the run from a
 * text field too, and no later listener gets to see it. The store is read at each press, which
 * lets one listener serve the whole run without holding an old playlist.
 */
const onKioskKey = (event: KeyboardEvent) => {
  if (event.key === 'Escape') {
    event.preventDefault()
    event.stopImmediatePropagation()
    return exitWallboardKiosk()
  }
  // Leaves typing and key combinations alone: without this, Ctrl+R would also refresh the data.
  if (isEditableTarget(event.target) || event.metaKey || event.ctrlKey || event.altKey) return
  const { playlist, togglePause, nextSlide, prevSlide } = useWallboardStore.getState()
  // The names are in lower case because the key is lowered before the lookup: `ArrowRight` becomes
  // `arrowright`, and R works with Shift or Caps Lock. With a single item the arrows have no
  // command and keep their default action.
  const commands: Record<string, (() => unknown) | undefined> = {
    ' ': togglePause,
    r: runWallboardRefreshNow,
    ...(playlist.length > 1 && { arrowright: nextSlide, arrowleft: prevSlide }),
  }
  const command = commands[event.key.toLowerCase()]
  if (!command) return
  // Comes after the lookup, so only keys with a command lose their default; Space, for one, would
  // otherwise scroll the page.
  event.preventDefault()
  command()
}

/** Whether pointer and keys have rested for a while. */
const useIsIdle = (): boolean => {
  const [isIdle, setIsIdle] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    // Each event starts the countdown afresh, so the flag turns true only after 3000 ms without
    // one. Listening in the capture phase counts events that an element further in stops.
    const wake = () => {
      setIsIdle(false)
      clearTimeout(timer)
      timer = setTimeout(() => setIsIdle(true), WALLBOARD_HUD_IDLE_TIMEOUT_MS)
    }
    // One signal removes all four listeners at once.
    const listening = new AbortController()
    for (const type of ['pointermove', 'pointerdown', 'wheel', 'keydown']) {
      window.addEventListener(type, wake, { capture: true, passive: true, signal: listening.signal })
    }
    // Starts the first countdown; otherwise a wallboard that nobody touches would never become
    // idle.
    wake()
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [])
  return isIdle
}

/** A failure is shown until another try has succeeded, not just begun. */
const useRefreshState = () => {
  const homeId = useInsightsStore((state) => state.homeId)
  // `readRefreshState` builds a new object on each call. The shallow comparison keeps equal fields
  // from counting as a change of state.
  const state = useInsightsStore(useShallow(readRefreshState))
  const brokenOff = useWallboardStore((state) => state.lastError)
  // The error as it stood when no refresh was running. If a retry clears the store's error from
  // 'Gone' to null, 'Gone' stays here until the retry ends.
  const [settled, setSettled] = useState({ homeId, lastError: state.lastError })
  // A new `homeId` takes over at once, even during a refresh, so that an error held for the former
  // one isn't shown for it.
  const isOutdated =
    settled.homeId !== homeId || (!state.isRefreshing && settled.lastError !== state.lastError)
  // Setting state while rendering makes React render again before the children are shown. It can't
  // loop, since both conditions are false once the current values are held.
  if (isOutdated) setSettled({ homeId, lastError: state.lastError })
  // An error of the run itself goes before one found in the item's data.
  return { ...state, lastError: brokenOff ?? settled.lastError }
}

/**
 * Works out the share from the time passed, not from a count of ticks, so a late tick causes no
 * drift: 7500 ms into a 30 s interval gives 0.25. The clamp holds the bar at full if the slide
 * stays longer. Its ticks render only this component, and the `key` at its use mounts a new one
 * for each cycle, so the bar starts empty and doesn't glide back.
 */
const SlideProgress = ({ startedAt, intervalSec }: { startedAt: number; intervalSec: number }) => {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), PROGRESS_TICK_MS)
    return () => clearInterval(timer)
  }, [])
  return (
    <div className="absolute inset-x-5 top-0 h-0.5 overflow-hidden rounded-full bg-pick">
      <div
        style={{ scale: `${clamp((now - startedAt) / (intervalSec * 1000), 0, 1)} 1` }}
        className="h-full origin-left bg-accent transition-[scale] duration-200 ease-linear"
      />
    </div>
  )
}

/** The controls of a running wallboard, and its keys. They step back while nobody is there. */
export const WallboardHud = () => {
  const wallboard = useWallboardStore()
  const { playlist, currentIndex, paused, slideCycleStartedAt, slideIntervalSec } = wallboard
  const { isRefreshing, lastRefreshedAt, lastError } = useRefreshState()
  const isIdle = useIsIdle()
  // Listens in the capture phase, ahead of handlers on elements inside the window. Removal needs
  // the same `true`, or the listener would stay.
  useEffect(() => {
    window.addEventListener('keydown', onKioskKey, true)
    return () => window.removeEventListener('keydown', onKioskKey, true)
  }, [])

  // The same condition as for the arrow keys, so buttons and keys come and go together.
  const hasSeveral = playlist.length > 1
  // Empty while there is no valid time; the bar then says 'Live'.
  const clock = formatWallboardClock(lastRefreshedAt)
  const pause = paused ? 'Resume' : 'Pause'
  return (
    <>
      {/* A pointer left lying on a wall neither shows, nor keeps a tooltip open. */}
      {isIdle && !paused && <div className="fixed inset-0 z-40 cursor-none" />}
      <section
        aria-label="Wallboard kiosk controls"
        className={cx(
          'fixed inset-x-0 bottom-5 z-40 mx-auto flex h-11 w-fit max-w-[calc(100%-32px)] items-center gap-1 rounded-full border border-hairline bg-surface pr-2 pl-3 shadow-float transition-opacity duration-300',
          isIdle &&
            !paused &&
            'not-hover:not-focus-within:pointer-events-none not-hover:not-focus-within:opacity-0',
        )}
      >
        {isCycling(wallboard) && (
          <SlideProgress
            key={slideCycleStartedAt}
            startedAt={slideCycleStartedAt}
            intervalSec={slideIntervalSec}
          />
        )}
        <span className="shrink-0 rounded-full bg-pick px-2 py-0.5 font-semibold text-accent text-sm tabular-nums">
          {currentIndex + 1} of {playlist.length}
        </span>
        <Truncate className="mx-1 max-w-64 font-semibold">
          {playlist[currentIndex]?.name ?? 'Wallboard'}
        </Truncate>
        <ToolbarDivider />
        {lastError ? (
          <Tooltip text={lastError}>
            <Pill role="status" tone="amber" icon={TriangleAlert} className="shrink-0">
              Retrying…
            </Pill>
          </Tooltip>
        ) : (
          <span className="shrink-0 px-1 text-muted text-sm tabular-nums">
            {clock ? `Last updated ${clock}` : 'Live'}
          </span>
        )}
        <ToolbarDivider />
        {hasSeveral && (
          <IconButton
            icon={ChevronLeft}
            size="round"
            label="Previous slide"
            tooltip="Previous slide (←)"
            onClick={wallboard.prevSlide}
          />
        )}
        <Tooltip text={`${pause} (Space)`}>
          <Button
            pill
            variant={paused ? 'primary' : 'quiet'}
            icon={paused ? Play : Pause}
            aria-label={`${pause} wallboard`}
            aria-pressed={paused}
            onClick={wallboard.togglePause}
          >
            {pause}
          </Button>
        </Tooltip>
        {hasSeveral && (
          <IconButton
            icon={ChevronRight}
            size="round"
            label="Next slide"
            tooltip="Next slide (→)"
            onClick={wallboard.nextSlide}
          />
        )}
        <Tooltip text="Refresh Now (R)">
          <Button
            pill
            variant="quiet"
            icon={RefreshCw}
            aria-label="Refresh wallboard data now"
            busy={isRefreshing}
            onClick={runWallboardRefreshNow}
          >
            Refresh Now
          </Button>
        </Tooltip>
        <Tooltip text="Exit Wallboard (Esc)">
          <Button pill variant="soft" icon={X} aria-label="Exit Wallboard Kiosk" onClick={exitWallboardKiosk}>
            Exit (Esc)
          </Button>
        </Tooltip>
      </section>
    </>
  )
}
