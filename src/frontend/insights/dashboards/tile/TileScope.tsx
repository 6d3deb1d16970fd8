import { describeScope } from '@/frontend/insights/exports/viewNotes'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Truncate } from '@/frontend/ui/Truncate'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

/** Its own filters, and the parameter values that its rows were read with, such as "area = West". */
export const TileScope = ({ tile }: { tile: DashboardTile }) => {
  const scope = useInsightsStore(({ tileDatasets }) =>
    describeScope(tile, tileDatasets[tile.id]?.dataset).join(' · '),
  )
  return (
    scope && (
      <Truncate className="ml-2 shrink-9999 font-normal text-muted text-sm normal-case tracking-normal">
        {scope}
      </Truncate>
    )
  )
}
