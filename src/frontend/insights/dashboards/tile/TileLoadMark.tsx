import { TriangleAlert } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Spinner } from '@/frontend/ui/Spinner'

/** Says that the rows in view are being read again, or that this failed. */
export const TileLoadMark = ({ tileId }: { tileId: string }) => {
  const entry = useInsightsStore((state) => state.tileDatasets[tileId])
  if (!entry?.hasLoaded) return null
  if (entry.loading) return <Spinner className="size-3 text-muted" />
  if (!entry.error) return null
  const text = `Not refreshed: ${entry.error}`
  return (
    <Tooltip text={text}>
      <span role="img" aria-label={text} className="text-amber-fg">
        <TriangleAlert />
      </span>
    </Tooltip>
  )
}
