/*
 * Renders a status strip that says why the open connection is offline and offers the one action
 * that ends it. The reason and the active profile come from the workbench store, describe turns
 * them into texts, and OFFLINE_REMEDIES supplies the icons, the label and the action. It holds no
 * state of its own, so the strip goes away once the store no longer gives a reason.
 */
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { fileNameOf } from '@/shared/fileNameOf'
import { OFFLINE_REMEDIES, type OfflineReason, selectOfflineReason } from './offlineProject'
import { formatHost } from './projectTexts'

const describe = (reason: OfflineReason, connection: ConnectionProfile) => {
  if (reason === 'needs_auth') {
    const host = formatHost(connection)
    return {
      headline: host ? `Sign in required to connect to ${host}` : `Sign in required for ${connection.name}`,
      body: 'Sign in required to run queries or browse live tables — your Saved Queries, Vuzuveru, and Worksheets are ready to browse.',
    }
  }
  // A profile without a path, or one that yields no file name, falls back to the connection's name
  // in the headline.
  const fileName = fileNameOf(connection.filePath ?? '')
  return {
    headline: fileName
      ? `Local data file not found: ${fileName}`
      : `Local data file not found for ${connection.name}`,
    body: 'Local data file not found on this computer — locate the file to query live data.',
  }
}

/** Above every view of a connection that is open offline. */
export const OfflineProjectBanner = () => {
  const reason = useWorkbenchStore(selectOfflineReason)
  const connection = useWorkbenchStore(findActiveProfile)
  const connectingId = useWorkbenchStore((state) => state.connectingId)
  // Stays below the store hooks, because React needs the same hooks to run on each render.
  if (!reason || !connection) return null
  const { headline, body } = describe(reason, connection)
  // Renamed with a capital letter because JSX treats a lowercase tag as an HTML element.
  const { sign: Sign, icon, label, run } = OFFLINE_REMEDIES[reason]
  return (
    <div role="status" className="flex items-center gap-3 border-amber-fg/25 border-b bg-amber px-5 py-1.5">
      <Sign className="size-4 text-amber-fg" />
      <div className="min-w-0 flex-1">
        <Truncate className="font-semibold">{headline}</Truncate>
        <p className="text-secondary text-sm">{body}</p>
      </div>
      <Button icon={icon} busy={connectingId === connection.id} onClick={() => run(connection)}>
        {label}
      </Button>
    </div>
  )
}
