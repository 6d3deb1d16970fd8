import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Truncate } from '@/frontend/ui/Truncate'
import type { DashboardTile } from '@/shared/insights/dashboardTile'

export const useGivenValues = ({ id }: DashboardTile): string | undefined =>
  useInsightsStore((state) => state.tileDatasets[id]?.dataset?.given)

/** The parameter values that its rows were read with, such as "area = West". Its title knows nothing of them. */
export const GivenValues = ({ tile }: { tile: DashboardTile }) => {
  const given = useGivenValues(tile)
  return (
    given && (
      <Truncate className="ml-2 font-normal text-muted text-sm normal-case tracking-normal">{given}</Truncate>
    )
  )
}
