/*
 * Shows one saved connection as a row of the hub, with a dot in the colour of its environment or a
 * spinner while it connects. A click hands over to goToConnection; the menu gets the whole
 * profile.
 */
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { ConnectionActionsMenu } from '@/frontend/connections/ConnectionActionsMenu'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import { Spinner } from '@/frontend/ui/Spinner'
import type { ConnectionProfile, EnvironmentTag } from '@/shared/connections/connectionProfile'
import { SidebarHubItem } from './SidebarHubItem'

/**
 * Returns a component rather than an element, because the row expects an icon it can render
 * itself.
 */
const dotOf =
  (environment: EnvironmentTag): Icon =>
  () => (
    <span className="grid size-3.5 place-items-center">
      <span className="size-2 rounded-full" style={{ background: getEnvironmentStyle(environment).dot }} />
    </span>
  )

/**
 * Made once, outside of rendering: a new function at each render would be a new component to
 * React, which would remount the dot.
 */
const dots = { local: dotOf('local'), staging: dotOf('staging'), production: dotOf('production') }

export const ConnectionRow = ({ connection }: { connection: ConnectionProfile }) => {
  // The default covers a missing environment only; the fallback at the icon covers a tag that has
  // no dot.
  const { id, name, environment = 'local' } = connection
  const isActive = useWorkbenchStore((state) => state.activeConnectionId === id)
  const isConnecting = useWorkbenchStore((state) => state.connectingId === id)
  return (
    <SidebarHubItem
      icon={isConnecting ? Spinner : (dots[environment] ?? dots.local)}
      label={name}
      active={isActive}
      // The filled row is the place where the user is.
      unfilled
      onClick={() => goToConnection(id)}
      actions={<ConnectionActionsMenu connection={connection} variant="compact" />}
    />
  )
}
