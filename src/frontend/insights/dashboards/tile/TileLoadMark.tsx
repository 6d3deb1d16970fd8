import { TriangleAlert } from 'lucide-react'
import { findScorecardError } from '@/frontend/insights/findScorecardError'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Spinner } from '@/frontend/ui/Spinner'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/** Says that the rows in view are being read again, or that this failed. */
export const TileLoadMark = ({ tile }: { tile: DashboardTile }) => {
  const entry = useInsightsStore((state) => state.tileDatasets[tile.id])
  const metricError = useInsightsStore((state) => findScorecardError(tile, state.scorecardSources))
  if (!entry?.hasLoaded) return null
  if (entry.loading) return <Spinner className="size-3 text-muted" />
  const error = entry.error ?? metricError
  if (!error) return null
  const text = `Not refreshed: ${error}`
  return (
    <Tooltip text={text}>
      <span role="img" aria-label={text} className="text-amber-fg">
        <TriangleAlert />
      </span>
    </Tooltip>
  )
}
