import { RefreshCw } from 'lucide-react'
import { ClosedSandbox } from '@/frontend/federation/ClosedSandbox'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { isLostServer } from '@/shared/connections/noAnswer'
import { isSandboxClosed } from '@/shared/federation/federationConnectionId'

const refresh = () =>
  useInsightsStore.getState().refreshDashboardTiles(useWorkbenchStore.getState().catalog?.dialect)

/** Whether no tile can be read until the server answers, or the sandbox is open again. */
export const isLostForAll = (connectionId: string | null | undefined, error: string | null): boolean =>
  isLostServer(error) || isSandboxClosed(connectionId, error ?? '')

/** Says once, for all tiles, that their server can't be reached, or that their sandbox is closed. */
export const LostServerNotice = () => {
  const connectionId = useInsightsStore((state) => state.draft?.connectionId)
  const error = useInsightsStore(
    ({ tileDatasets }) =>
      Object.values(tileDatasets).find((entry) => !entry.loading && isLostForAll(connectionId, entry.error))
        ?.error,
  )
  if (!error) return null
  return (
    <div className="sticky top-0 z-1 mb-3 rounded-lg bg-surface shadow-card">
      {isSandboxClosed(connectionId, error) ? (
        <ClosedSandbox connectionId={connectionId} onOpened={refresh} />
      ) : (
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
      )}
    </div>
  )
}
