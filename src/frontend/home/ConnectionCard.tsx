/*
 * Shows one saved connection as a card whose look and button follow a single state worked out from
 * the workbench store and the connection's credentials. That state picks the icon and label of the
 * small button, the spinner, the selection and the progress bar. The card and its button share one
 * handler, which hands the connection's id to `goToConnection`. The store then reports progress
 * back through `connectingId` and `activeConnectionId`, so the card keeps no state of its own.
 */
import { ArrowRight, KeyRound, Plug } from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { ENGINE_LABELS } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { ConnectionActionsMenu } from '@/frontend/connections/ConnectionActionsMenu'
import { useLacksCredentials } from '@/frontend/connections/useLacksCredentials'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { IconButton } from '@/frontend/ui/IconButton'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { ProgressBar } from '@/frontend/ui/ProgressBar'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { describeTarget } from './describeTarget'
import { formatLastUsed } from './formatLastUsed'

/**
 * Exactly one of these holds at a time; the selector in the component sets their order of
 * precedence.
 */
type CardState = 'connecting' | 'active' | 'signIn' | 'closed'

/**
 * Keyed by `CardState`, so a new state needs an entry here before the lookup below can type-check.
 * The labels are functions because they contain the connection's name, which is known only at
 * render.
 */
const connectButtons = {
  connecting: { icon: Spinner, label: (name: string) => `Connecting to ${name}…` },
  active: { icon: ArrowRight, label: (name: string) => `Open ${name}` },
  signIn: { icon: KeyRound, label: (name: string) => `Sign in and connect to ${name}` },
  closed: { icon: Plug, label: (name: string) => `Connect to ${name}` },
}

interface ConnectionCardProps {
  connection: ConnectionProfile
  /**
   * Passed in rather than read from the clock here, so that all cards of one render measure their
   * last use from the same moment.
   */
  now: Date
}

export const ConnectionCard = ({ connection, now }: ConnectionCardProps) => {
  const { id, name, type, environment, lastConnectedAt } = connection
  // Read before the store selector, which closes over it. It also decides on its own whether the
  // detail line shows "Sign in", so an active connection that lacks credentials shows that hint
  // beside an "Open" button.
  const lacksCredentials = useLacksCredentials(connection)
  // The selector returns a plain string, so a change elsewhere in the store does not render the
  // card again unless its own state differs.
  const state = useWorkbenchStore(({ connectingId, activeConnectionId }): CardState => {
    // Checked first: a connection that is both active and connecting again shows as connecting,
    // with its button disabled.
    if (connectingId === id) return 'connecting'
    if (activeConnectionId === id) return 'active'
    // Missing credentials matter to the state only when the connection is neither connecting nor
    // active.
    return lacksCredentials ? 'signIn' : 'closed'
  })
  const isConnecting = state === 'connecting'
  const { icon, label } = connectButtons[state]
  const env = getEnvironmentStyle(environment)
  // Shown after the engine's label only if it is not empty, and left out while connecting.
  const lastUsed = formatLastUsed(lastConnectedAt, now.getTime())

  const open = () => goToConnection(id)

  return (
    <div className="relative">
      <Tooltip text={`${name} — ${describeTarget(connection)}`}>
        <Card
          className={`group ${isConnecting ? 'cursor-wait' : ''}`}
          icon={isConnecting ? Spinner : getEngineIcon(type)}
          title={name}
          selected={state === 'active' || isConnecting || undefined}
          aria-current={state === 'active'}
          aria-busy={isConnecting}
          onClick={open}
          detail={
            <>
              <Tag tone={env.tone}>{env.label}</Tag>
              {lacksCredentials && !isConnecting ? (
                <span className="flex items-center gap-1 font-medium text-secondary">
                  <KeyRound className="size-3" />
                  Sign in
                </span>
              ) : (
                // When room is short, the whole time disappears.
                <span className="flex h-4 min-w-0 flex-wrap overflow-hidden whitespace-pre">
                  <Truncate>{isConnecting ? 'Connecting…' : ENGINE_LABELS[type]}</Truncate>
                  {lastUsed && !isConnecting && <span>{` · ${lastUsed}`}</span>}
                </span>
              )}
            </>
          }
          actions={
            <span className="-mr-1.5 flex items-center">
              <ConnectionActionsMenu connection={connection} />
              <IconButton
                icon={icon}
                label={label(name)}
                variant={state === 'active' ? 'primary' : 'quiet'}
                size="small"
                disabled={isConnecting}
                onClick={open}
              />
            </span>
          }
        />
      </Tooltip>
      {isConnecting && (
        <ProgressBar aria-label={`Connecting to ${name}`} className="absolute inset-x-2.5 bottom-0 h-0.5" />
      )}
    </div>
  )
}
