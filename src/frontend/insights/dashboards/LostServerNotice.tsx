import { RefreshCw } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { isLostServer } from '@/shared/connections/noAnswer'

const refresh = () =>
  useInsightsStore.getState().refreshDashboardTiles(useWorkbenchStore.getState().catalog?.dialect)

/** Says once, for all tiles, that their server can't be reached. */
export const LostServerNotice = () => {
  const error = useInsightsStore(
    ({ tileDatasets }) =>
      Object.values(tileDatasets).find((entry) => !entry.loading && isLostServer(entry.error))?.error,
  )
  if (!error) return null
  return (
    <div className="sticky top-0 z-1 mb-3 rounded-lg bg-surface shadow-card">
      <Callout
        kind="error"
        action={
          <Button size="small" icon={RefreshCw} onClick={refresh}>
            Try Again
          </Button>
        }
      >
        {error}
      </Callout>
    </div>
  )
}
