/*
 * Puts together a wallboard run: which items play and in what order, how often slides and data
 * change, and whether to go fullscreen. The settings start from the values in the wallboard store
 * and stay local until the dialog is submitted, when they go to `handleStartWallboard` together.
 * The playlist isn't stored as such: each render derives it from what is on offer, the user's
 * ticks and, failing those, a preselection. That way it follows a list of saved items that changes
 * while the dialog is open.
 */
import { Check, MonitorPlay } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Callout } from '@/frontend/ui/Callout'
import { Caption } from '@/frontend/ui/Caption'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { SwitchRow } from '@/frontend/ui/SwitchRow'
import { PlaylistPicker } from './PlaylistPicker'
import { keepTicks, offerPlaylistItems, preselectIds, type Ticks } from './playlist'
import { handleStartWallboard } from './wallboardRun'
import { useWallboardStore } from './wallboardStore'

/**
 * Object keys come back as strings, so the controls convert with `String` and `Number`.
 * Whole-number keys are listed in ascending order however they are written, which keeps 0 first.
 */
const toOptions = (labels: Record<number, string>) =>
  Object.entries(labels).map(([seconds, label]) => ({ value: seconds, label }))

const WALLBOARD_SLIDE_INTERVAL_OPTIONS = toOptions({
  0: 'Off',
  15: '15s',
  30: '30s',
  60: '60s',
  120: '2m',
  300: '5m',
})
const WALLBOARD_REFRESH_INTERVAL_OPTIONS = toOptions({
  0: 'Off',
  60: '1m',
  300: '5m',
  900: '15m',
  1800: '30m',
})

const describePlaylist = (count: number): string => {
  if (count === 0) return 'Select 1 or more'
  return count === 1 ? '1 item · Single-dashboard kiosk' : `${count} items · Auto-cycling playlist`
}

/**
 * `note` may be false so that a caller can write `condition && text`; React then renders nothing.
 */
const Setting = ({ title, note, children }: { title: string; note: string | false; children: ReactNode }) => (
  <section className="grid min-w-0 gap-1.5">
    <header className="flex items-baseline justify-between">
      <Caption as="h3">{title}</Caption>
      <span className="text-muted text-xs">{note}</span>
    </header>
    {children}
  </section>
)

export const WallboardSetupModal = () => {
  // Takes the whole store, which supplies the earlier run's settings and playlist as well as
  // `closeSetupModal`.
  const lastRun = useWallboardStore()
  const activeInsightId = useInsightsStore((state) => state.activeInsightId)
  const draft = useInsightsStore((state) => state.draft)
  const activeInsights = useInsightsStore((state) => state.savedInsights)
  const scope = useInsightScope()
  const isInFront = useWorkbenchStore((state) => state.activeView === 'insights')
  // A sandbox's dashboard goes with what is saved there, which is known only of the current sandbox.
  const saved = isInFront ? scope.savedInsights : activeInsights
  // The draft is offered only if the insights view is in front, nothing is saved there and an
  // insight is active. Ending on `draft` itself tells TypeScript that it isn't null where
  // `isAlone` holds.
  const isAlone = isInFront && saved.length === 0 && activeInsightId !== null && draft
  const offered = offerPlaylistItems(isAlone ? [draft] : saved)
  // This and the next two read the store on mount only; later changes there don't overwrite what
  // the user has picked.
  const [slideIntervalSec, setSlideIntervalSec] = useState(lastRun.slideIntervalSec)
  const [refreshIntervalSec, setRefreshIntervalSec] = useState(lastRun.refreshIntervalSec)
  const [fullscreen, setFullscreen] = useState(lastRun.fullscreen)

  const offeredIds = offered.map(({ id }) => id)
  // Undefined until the user changes the playlist, which leaves the choice to the preselection.
  const [ticks, setTicks] = useState<Ticks>()
  const lastIds = lastRun.playlist.map(({ id }) => id)
  // Ticks made over a and b still hold when the list comes back as b, a. Once c joins, they lapse
  // and the preselection decides again. A playlist emptied by hand is `[]` and not undefined, so
  // it stays empty and keeps the start button disabled.
  const ids = keepTicks(ticks, offeredIds) ?? preselectIds(offeredIds, lastIds, activeInsightId)
  // Goes through `ids` and not `offered`, because their order is the playing order. `offered` is
  // built anew on each render, and taking the objects from it gives `PlaylistPicker` the same
  // references in both lists. An id without an item drops out.
  const playlist = ids.flatMap((id) => offered.find((item) => item.id === id) ?? [])

  return (
    <Dialog
      icon={MonitorPlay}
      title="Wallboard Kiosk"
      description="Display one dashboard or auto-cycle a fullscreen playlist on office TVs."
      closeLabel="Close Wallboard setup"
      footer={<span className="text-muted text-xs">Space Pause · ←/→ Navigate · Esc Exit</span>}
      submit={{
        label: 'Start Wallboard',
        icon: Check,
        disabled: playlist.length === 0,
        run: () => handleStartWallboard({ playlist, slideIntervalSec, refreshIntervalSec, fullscreen }),
      }}
      onClose={lastRun.closeSetupModal}
    >
      <div className="grid gap-4">
        <Setting title="Playlist Items" note={describePlaylist(playlist.length)}>
          {offered.length > 0 ? (
            <PlaylistPicker
              offered={offered}
              playlist={playlist}
              onChange={(items) => setTicks({ offeredIds, ids: items.map(({ id }) => id) })}
            />
          ) : (
            <Callout kind="info">
              Save at least one Dashboard or Insight on this connection to launch Wallboard Kiosk mode.
            </Callout>
          )}
        </Setting>
        <Setting title="Slide Interval" note={playlist.length < 2 && 'Select 2+ items to auto-cycle'}>
          <SegmentedControl
            aria-label="Slide cycle interval"
            fills
            options={WALLBOARD_SLIDE_INTERVAL_OPTIONS}
            value={String(slideIntervalSec)}
            onChange={(seconds) => setSlideIntervalSec(Number(seconds))}
          />
        </Setting>
        <Setting title="Live Data Auto-Refresh" note="Errors keep existing charts visible">
          <SegmentedControl
            aria-label="Live data auto-refresh interval"
            fills
            options={WALLBOARD_REFRESH_INTERVAL_OPTIONS}
            value={String(refreshIntervalSec)}
            onChange={(seconds) => setRefreshIntervalSec(Number(seconds))}
          />
        </Setting>
        <SwitchRow
          label="Fullscreen Display"
          switchLabel="Enter OS fullscreen"
          description="Expand edge-to-edge and hide navigation chrome until you press Esc."
          checked={fullscreen}
          onChange={setFullscreen}
          className="rounded-lg border border-line"
        />
      </div>
    </Dialog>
  )
}
