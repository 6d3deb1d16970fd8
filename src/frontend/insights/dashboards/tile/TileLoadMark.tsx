/*
 * Shows at most one small mark for a tile, chosen from the store's entry for it: a spinner while
 * rows that had loaded are read again, or else a warning triangle whose tooltip says what is
 * wrong. An error takes the place of the notes on gaps and unheeded selections, which are
 * otherwise joined into one text.
 */
import { TriangleAlert } from 'lucide-react'
import { useMemo } from 'react'
import { describeGaps } from '@/frontend/insights/exports/viewNotes'
import { findScorecardError } from '@/frontend/insights/findScorecardError'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Spinner } from '@/frontend/ui/Spinner'
import { describeIgnoredCrossFilters } from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/**
 * Tells that the rows are being read again, that this failed, that some rows, columns or values are missing, or
 * that a selection in another tile doesn't reach this one.
 */
export const TileLoadMark = ({ tile }: { tile: DashboardTile }) => {
  const entry = useInsightsStore((state) => state.tileDatasets[tile.id])
  const metricError = useInsightsStore((state) => findScorecardError(tile, state.scorecardSources))
  // The tile's own selections are taken out first, so that only those made in other tiles can be
  // reported as ignored.
  const unfiltered = useInsightsStore(({ crossFilters }) =>
    describeIgnoredCrossFilters(
      tile,
      entry,
      crossFilters.filter(({ sourceTileId }) => sourceTileId !== tile.id),
    ),
  )
  const dataset = entry?.dataset
  const gaps = useMemo(() => describeGaps(tile, dataset), [tile, dataset])
  // There is no mark before a first load has finished; TileVisual fills the card with its own
  // notice while that load runs.
  if (!entry?.hasLoaded) return null
  if (entry.loading) return <Spinner className="size-3 text-muted" />
  const error = entry.error ?? metricError
  const text = error ? `Not refreshed: ${error}` : [...gaps, unfiltered].filter(Boolean).join(' · ')
  if (!text) return null
  return (
    <Tooltip text={text}>
      <span role="img" aria-label={text} className="text-amber-fg">
        <TriangleAlert />
      </span>
    </Tooltip>
  )
}
