import { TriangleAlert } from 'lucide-react'
import { useMemo } from 'react'
import { describeMissingColumns } from '@/frontend/insights/describeMissingColumns'
import { findScorecardError } from '@/frontend/insights/findScorecardError'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findUnshownValues } from '@/frontend/insights/visuals/findUnshownValues'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Spinner } from '@/frontend/ui/Spinner'
import { describeIgnoredCrossFilters } from '@/shared/insights/dashboard/crossFilters'
import type { DashboardTile } from '@/shared/insights/dashboardTile'
import { describeCutRows } from '@/shared/insights/engine/scorecard/statusTexts'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** Which rows or values are missing. A scorecard reports this for each metric itself. */
const describeGaps = (
  { visualType, encoding }: Pick<DashboardTile, 'visualType' | 'encoding'>,
  dataset: InsightDataset | null | undefined,
): string =>
  dataset && visualType !== 'scorecard'
    ? [
        ...(dataset.truncated ? [describeCutRows(dataset.rows.length)] : []),
        ...findUnshownValues({ visualType, encoding }, dataset.rows).leftOut,
      ].join(' · ')
    : ''

/**
 * Tells that the rows are being read again, that this failed, that some rows, columns or values are missing, or
 * that a selection in another tile doesn't reach this one.
 */
export const TileLoadMark = ({ tile }: { tile: DashboardTile }) => {
  const entry = useInsightsStore((state) => state.tileDatasets[tile.id])
  const metricError = useInsightsStore((state) => findScorecardError(tile, state.scorecardSources))
  const unfiltered = useInsightsStore(({ crossFilters }) =>
    describeIgnoredCrossFilters(
      tile,
      entry,
      crossFilters.filter(({ sourceTileId }) => sourceTileId !== tile.id),
    ),
  )
  const { visualType, encoding } = tile
  const dataset = entry?.dataset
  const gaps = useMemo(() => describeGaps({ visualType, encoding }, dataset), [visualType, encoding, dataset])
  if (!entry?.hasLoaded) return null
  if (entry.loading) return <Spinner className="size-3 text-muted" />
  const error = entry.error ?? metricError
  const text = error
    ? `Not refreshed: ${error}`
    : [describeMissingColumns(tile, dataset), gaps, unfiltered].filter(Boolean).join(' · ')
  if (!text) return null
  return (
    <Tooltip text={text}>
      <span role="img" aria-label={text} className="text-amber-fg">
        <TriangleAlert />
      </span>
    </Tooltip>
  )
}
