import { TriangleAlert } from 'lucide-react'
import { findScorecardError } from '@/frontend/insights/findScorecardError'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { TileDatasetEntry } from '@/frontend/insights/store/insightSession'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Spinner } from '@/frontend/ui/Spinner'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { describeCutRows } from '@/shared/insights/engine/scorecard/statusTexts'

/** A scorecard says it of each metric itself. */
const describeCut = ({ visualType }: DashboardTile, { dataset }: TileDatasetEntry): string | undefined =>
  dataset?.truncated && visualType !== 'scorecard' ? describeCutRows(dataset.rows.length) : undefined

/** Says that the rows in view are being read again, that this failed, or that they aren't all. */
export const TileLoadMark = ({ tile }: { tile: DashboardTile }) => {
  const entry = useInsightsStore((state) => state.tileDatasets[tile.id])
  const metricError = useInsightsStore((state) => findScorecardError(tile, state.scorecardSources))
  if (!entry?.hasLoaded) return null
  if (entry.loading) return <Spinner className="size-3 text-muted" />
  const error = entry.error ?? metricError
  const text = error ? `Not refreshed: ${error}` : describeCut(tile, entry)
  if (!text) return null
  return (
    <Tooltip text={text}>
      <span role="img" aria-label={text} className="text-amber-fg">
        <TriangleAlert />
      </span>
    </Tooltip>
  )
}
