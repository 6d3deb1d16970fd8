/*
 * Draws the dashboard's top bar: its name, a few facts about it and the tools for viewing,
 * editing, refreshing and saving. Which tools appear depends on `isViewMode`, on whether there are
 * tiles and on the store's `dirty` flag. Mode changes, adding tiles and replaying the animation go
 * to the parent's callbacks, while the motion settings and the wallboard button talk to their
 * stores directly. A refresh first reloads the data and then notifies the animation.
 */
import {
  Eye,
  LayoutDashboard,
  MonitorPlay,
  Pencil,
  Plus,
  RefreshCw,
  RotateCcw,
  Settings2,
} from 'lucide-react'
import { DashboardExportMenu } from '@/frontend/insights/exports/DashboardExportMenu'
import { useInsightScope } from '@/frontend/insights/insightScope'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { refreshShown } from '@/frontend/insights/refreshShown'
import { NameField } from '@/frontend/insights/studio/NameField'
import { SaveButton } from '@/frontend/insights/studio/SaveButton'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { IconButton } from '@/frontend/ui/IconButton'
import { Popover } from '@/frontend/ui/overlay/Popover'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Pill } from '@/frontend/ui/Pill'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { SwitchRow } from '@/frontend/ui/SwitchRow'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { Truncate } from '@/frontend/ui/Truncate'
import { useWallboardStore } from '@/frontend/wallboard/wallboardStore'
import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { DashboardAnimation } from './motion/useDashboardAnimation'
import type { DashboardMode } from './useDashboardMode'

/**
 * Stands in for a name that is empty or only blanks in view mode, and is the placeholder of the
 * name field in edit mode.
 */
const UNTITLED = 'Untitled Dashboard'

/**
 * `as const` keeps the values as the literals 'view' and 'edit' instead of string, so that the
 * selected one fits `onMode`.
 */
const MODES = [
  { value: 'view', label: 'View', icon: Eye, hint: 'Clean presentation view (hides editing controls)' },
  {
    value: 'edit',
    label: 'Edit',
    icon: Pencil,
    hint: 'Customize layout, resize tiles, and add or edit tiles',
  },
] as const

/**
 * Keeps no state of its own: the switch shows the prop and moves only when the changed config
 * comes back with the dashboard.
 */
const MotionSettings = ({ animateOnLoad }: { animateOnLoad: boolean }) => {
  const updateDashboardConfig = useInsightsStore((state) => state.updateDashboardConfig)
  return (
    <Popover
      label="Dashboard Motion"
      align="end"
      className="w-72 py-2"
      trigger={<IconButton menu variant="standard" icon={Settings2} label="Dashboard motion settings" />}
    >
      <Caption className="px-3 pt-1">Dashboard Motion</Caption>
      <SwitchRow
        label="Animate on Load"
        description="Smooth tile & chart draw-out when opening or refreshing this board."
        checked={animateOnLoad}
        onChange={(animateOnLoad) => updateDashboardConfig({ animateOnLoad })}
      />
    </Popover>
  )
}

const WallboardButton = () => {
  const kioskActive = useWallboardStore((state) => state.kioskActive)
  const openSetupModal = useWallboardStore((state) => state.openSetupModal)
  // Has to stay below both store hooks, since React needs the same hooks in the same order on each
  // render.
  if (kioskActive) return null
  return (
    <Tooltip text="Launch fullscreen Wallboard Kiosk" side="bottom">
      <Button icon={MonitorPlay} iconWhen="small" onClick={openSetupModal}>
        Wallboard
      </Button>
    </Tooltip>
  )
}

interface RefreshButtonProps {
  label: string
  hasTiles: boolean
  onRefreshed: () => void
}

const RefreshButton = ({ label, hasTiles, onRefreshed }: RefreshButtonProps) => {
  // Reduced to one boolean within the selector: when one of two loading tiles finishes, the answer
  // stays true and the button stays busy until the second is done too.
  const anyLoading = useInsightsStore((state) =>
    Object.values(state.tileDatasets).some(({ loading }) => loading),
  )
  const handleRefreshAll = async () => {
    // F5 calls this function without going through the button, so the button's disabled state
    // doesn't stop it. The conditions are therefore tested here as well.
    if (anyLoading || !hasTiles) return
    await refreshShown()
    // Waits for the reload, so that the animation doesn't start on the old data. If `refreshShown`
    // rejects, this isn't reached.
    onRefreshed()
  }
  useShortcut('F5', handleRefreshAll)
  return (
    <Tooltip text="Refresh all dashboard tiles" shortcut="F5" side="bottom">
      <Button
        icon={RefreshCw}
        iconWhen="small"
        busy={anyLoading}
        disabled={!hasTiles}
        onClick={handleRefreshAll}
      >
        {label}
      </Button>
    </Tooltip>
  )
}

interface DashboardHeaderProps {
  dashboard: InsightRecord
  /**
   * Already decided by the parent, which sets it only when there are tiles. An empty dashboard
   * thus gets the editing tools, "Add Tile" among them.
   */
  isViewMode: boolean
  animation: DashboardAnimation
  onMode: (mode: DashboardMode) => void
  onAddTile: () => void
}

export const DashboardHeader = ({
  dashboard,
  isViewMode,
  animation,
  onMode,
  onAddTile,
}: DashboardHeaderProps) => {
  // A dashboard without a tile list is treated like one with an empty list: the pill counts 0 and
  // `hasTiles` is false.
  const { name, tiles = [], dashboardConfig } = dashboard
  const databaseName = useInsightScope().catalog?.databaseName
  const dirty = useInsightsStore((state) => state.dirty)
  const isFiltered = useInsightsStore((state) => state.crossFilters.length > 0)
  // Without tiles the mode switch and the motion settings are left out and refreshing is disabled.
  const hasTiles = tiles.length > 0
  // A missing `animateOnLoad` counts as on, the same default that DashboardView passes to the
  // animation; change both together, or the switch shows something other than what happens. The
  // save button is there throughout edit mode, but in view mode only while `dirty` is set, so that
  // pending changes can still be saved after switching.
  return (
    <Toolbar
      aria-label="Dashboard"
      wraps
      bare
      className="kx-glass-header @container shrink-0 bg-surface pl-3.5"
    >
      {/* The tools wrap to a second line only when the name has shrunk to this width. */}
      <div className="flex min-w-0 flex-[1_1_6rem] items-center gap-1.5">
        <LayoutDashboard className="size-4 text-accent" />
        {isViewMode ? (
          <h2 className="min-w-12 pr-1.25 pl-0.75 font-semibold text-lg tracking-tight">
            <Truncate>{name.trim() || UNTITLED}</Truncate>
          </h2>
        ) : (
          <NameField name={name} label="Dashboard name" placeholder={UNTITLED} />
        )}
        {/* The name has priority: pills without room beside it wrap to a second line, which is hidden. */}
        <div className="flex h-6 min-w-0 flex-[1_1_0] flex-wrap gap-1.5 overflow-hidden">
          <Pill tone="neutral" className="max-w-56 shrink-0">
            {countOf(tiles.length, 'Tile')}
            {databaseName && ` · ${databaseName}`}
          </Pill>
          {isFiltered && (
            <Pill tone="mint" className="shrink-0">
              Cross-Filter Active
            </Pill>
          )}
        </div>
      </div>
      <div className="flex flex-wrap items-center gap-1.5">
        {hasTiles && (
          <SegmentedControl
            aria-label="Dashboard mode"
            options={MODES}
            value={isViewMode ? 'view' : 'edit'}
            onChange={onMode}
          />
        )}
        {isViewMode && !animation.prefersReducedMotion && (
          <Tooltip text="Replay dashboard entrance animations" side="bottom">
            <Button icon={RotateCcw} iconWhen="small" onClick={animation.replay}>
              Replay
            </Button>
          </Tooltip>
        )}
        {!isViewMode && (
          <Button icon={Plus} iconWhen="tiny" onClick={onAddTile}>
            Add Tile
          </Button>
        )}
        {!isViewMode && hasTiles && <MotionSettings animateOnLoad={dashboardConfig?.animateOnLoad ?? true} />}
        <WallboardButton />
        <RefreshButton
          label={isViewMode ? 'Refresh' : 'Refresh All'}
          hasTiles={hasTiles}
          onRefreshed={animation.notifyDataRefreshed}
        />
        <DashboardExportMenu dashboard={dashboard} />
        {(!isViewMode || dirty) && <SaveButton kind="dashboard" />}
      </div>
    </Toolbar>
  )
}
