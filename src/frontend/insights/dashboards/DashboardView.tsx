/*
 * Puts a dashboard together from header, filter bar and tile grid, and owns what they share: the
 * mode, the animation, the open dialog and the expanded tile. Tiles come in with the `dashboard`
 * prop and cross-filters from the insights store. A change to either runs an effect that asks the
 * store to load outdated tiles, so children needn't start that load themselves.
 */
import { useEffect, useState } from 'react'
import { BackgroundSurface } from '@/frontend/appearance/BackgroundSurface'
import { useBackground } from '@/frontend/appearance/useBackground'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { CornerRoom } from '@/frontend/ui/cornerRoom'
import { cx } from '@/frontend/ui/cx'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { AddTileDialog, type AddTileTab } from './AddTileDialog'
import { CrossFilterBar } from './CrossFilterBar'
import { DashboardHeader } from './DashboardHeader'
import { EmptyDashboard } from './EmptyDashboard'
import { LostServerNotice } from './LostServerNotice'
import { useDashboardAnimation } from './motion/useDashboardAnimation'
import { TileGrid } from './TileGrid'
import { ExpandedTile } from './tile/ExpandedTile'
import { useDashboardMode } from './useDashboardMode'
import { useKeptPlace } from './useKeptPlace'
import { useSingleSavedInsights } from './useSingleSavedInsights'

/** Insights side by side, where a click on one filters the others. Another dashboard gets a view of its own. */
export const DashboardView = ({ dashboard }: { dashboard: InsightRecord }) => {
  const { tiles, dashboardConfig } = dashboard
  const dialect = useWorkbenchStore((state) => state.catalog?.dialect)
  const hasSavedInsights = useSingleSavedInsights().length > 0
  const dashboardBgResolution = useBackground('dashboard', dashboardConfig?.background)
  const [mode, setMode] = useDashboardMode(dashboard.id)
  const animation = useDashboardAnimation(dashboard.id, dashboardConfig?.animateOnLoad ?? true)
  // Serves as both the open state and the first tab: undefined means closed.
  const [addTileTab, setAddTileTab] = useState<AddTileTab>()
  // Holds the id rather than the tile, so the expanded view shows the tile's current state and
  // goes away when the tile is removed.
  const [expandedTileId, setExpandedTileId] = useState<string>()

  const crossFilters = useInsightsStore((state) => state.crossFilters)
  useEffect(() => {
    // An empty filter list passes this test too, as it must: after the last filter is cleared, the
    // tiles need their unfiltered data again.
    if (tiles && crossFilters) void useInsightsStore.getState().loadOutdatedTiles(dialect)
  }, [tiles, crossFilters, dialect])

  // With no tiles the view falls back to editing, whatever `mode` says. `mode` itself stays
  // untouched, so a dashboard set to 'view' returns to it once it has a tile.
  const isViewMode = mode === 'view' && Boolean(tiles?.length)
  const expandedTile = tiles?.find(({ id }) => id === expandedTileId)
  // Starts on the saved insights if there are any, otherwise on the queries and tables, where a
  // first tile can be built.
  const addTile = () => setAddTileTab(hasSavedInsights ? 'insights' : 'data')
  return (
    <BackgroundSurface
      role="region"
      aria-label="Dashboard"
      resolution={dashboardBgResolution}
      className="h-full bg-subtle"
    >
      <DashboardHeader
        dashboard={dashboard}
        isViewMode={isViewMode}
        animation={animation}
        onMode={setMode}
        onAddTile={addTile}
      />
      <div className="h-0.5 shrink-0 bg-linear-to-r from-accent to-warm" />
      <CrossFilterBar />
      <div
        {...useKeptPlace()}
        className={cx(
          'min-h-0 flex-1 overflow-y-auto overflow-x-hidden px-4 pb-4',
          // Scrolled tiles don't pass below the filters. At the top they stay where they are.
          crossFilters.length > 0 ? 'mt-7.5' : 'pt-7.5',
        )}
      >
        <LostServerNotice />
        {tiles?.length ? (
          <TileGrid
            tiles={tiles}
            isViewMode={isViewMode}
            animation={animation}
            onExpand={setExpandedTileId}
          />
        ) : (
          <EmptyDashboard
            isOnPicture={dashboardBgResolution.active}
            onAddTile={addTile}
            onAddFromData={() => setAddTileTab('data')}
          />
        )}
        <CornerRoom />
      </div>
      {addTileTab && <AddTileDialog initialTab={addTileTab} onClose={() => setAddTileTab(undefined)} />}
      {expandedTile && <ExpandedTile tile={expandedTile} onClose={() => setExpandedTileId(undefined)} />}
    </BackgroundSurface>
  )
}
