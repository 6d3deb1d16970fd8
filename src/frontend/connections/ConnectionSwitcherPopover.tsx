/*
 * Shows the saved connections in a floating panel beside an anchor, with actions below them. The
 * outer component decides whether there is a panel at all; the inner one reads the workbench
 * store, has `listConnections` pick the rows, and draws them. As the content is mounted only while
 * the panel is open, the filter starts empty at each opening. What the user picks goes through
 * `act`, which closes the panel before the action runs.
 */
import { Database, Plus, Search, Sparkles } from 'lucide-react'
import { type KeyboardEvent, type RefObject, useState } from 'react'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Floating } from '@/frontend/ui/overlay/Floating'
import { roving } from '@/frontend/ui/roving'
import { TextField } from '@/frontend/ui/TextField'
import { listConnections } from './switcher/listConnections'
import { SwitcherActions } from './switcher/SwitcherActions'
import { SwitcherRow } from './switcher/SwitcherRow'

interface ConnectionSwitcherPopoverProps {
  open: boolean
  onClose: () => void
  anchorRef: RefObject<HTMLElement | null>
  /**
   * 'up' puts the panel above its anchor, for buttons near the lower edge.
   */
  direction?: 'down' | 'up'
}

/** With more connections than this, the list has a filter. */
const MOST_WITHOUT_FILTER = 5

const Content = ({ onClose }: Pick<ConnectionSwitcherPopoverProps, 'onClose'>) => {
  const connections = useWorkbenchStore((state) => state.connections)
  const activeConnectionId = useWorkbenchStore((state) => state.activeConnectionId)
  const connectingId = useWorkbenchStore((state) => state.connectingId)
  const sessions = useWorkbenchStore((state) => state.sessions)
  const [filter, setFilter] = useState('')
  const store = useWorkbenchStore.getState()
  // Counts all connections and not those shown, or the field would vanish while typing shortens
  // the list. Five connections have no filter, six have one.
  const hasFilter = connections.length > MOST_WITHOUT_FILTER
  const shown = listConnections(connections, activeConnectionId, filter)

  // Returns a handler and runs nothing yet, so it can be called while drawing. What the action
  // returns is dropped: a promise isn't waited for.
  const act = (action: () => unknown) => () => {
    onClose()
    action()
  }
  // Gives a handler for one row, too, which is why the Enter key below needs a second pair of
  // parentheses to run it.
  const choose = (id: string) =>
    act(() => {
      // Only another connection is gone to. Choosing the active one keeps it and changes the view
      // just from 'home' to 'explorer'; any other view stays as it is.
      if (id !== activeConnectionId) return goToConnection(id)
      store.stayOnConnection()
      if (store.activeView === 'home') store.setActiveView('explorer')
    })
  // Keys pressed in the filter field: Enter takes the first match, and the down arrow moves on
  // into the list.
  const leaveFilter = (event: KeyboardEvent<HTMLElement>) => {
    // Undefined when nothing matches; Enter then does nothing.
    const first = shown[0]
    if (event.key === 'Enter' && first) choose(first.id)()
    if (event.key !== 'ArrowDown') return
    // Keeps the arrow key from its usual effect in a text field, which is to move the cursor.
    event.preventDefault()
    // The field has no reference to the rows, so this climbs to the popover around it and focuses
    // the first element there that is marked `data-roving`.
    event.currentTarget.closest('[popover]')?.querySelector<HTMLElement>('[data-roving]')?.focus()
  }

  // The first row asks for the focus only where there is no filter field. A row is marked as
  // having a transaction as soon as one of its sessions is in one, even if others aren't.
  return (
    <div {...roving('vertical')} className="flex min-h-0 flex-col">
      <div className="flex items-center gap-2 py-1 pr-1 pl-2">
        <Database className="text-accent" />
        <strong className="flex-1 font-semibold">Saved Connections ({connections.length})</strong>
        <Button size="small" variant="quiet" icon={Plus} onClick={act(() => store.openConnectModal())}>
          New
        </Button>
      </div>
      {hasFilter && (
        <TextField
          value={filter}
          onChange={setFilter}
          onKeyDown={leaveFilter}
          icon={Search}
          placeholder="Filter saved connections…"
          aria-label="Filter saved connections"
          className="mx-1 mt-0.5 mb-1.5 shrink-0"
        />
      )}
      <div role="menu" aria-label="Saved connections" className="flex min-h-0 flex-col">
        {/* In a low window the list gives way, so that the actions stay in sight. */}
        <div className="grid max-h-72 min-h-24 grid-cols-1 content-start gap-px overflow-y-auto overscroll-contain">
          {shown.map((connection, at) => (
            <SwitcherRow
              key={connection.id}
              connection={connection}
              isActive={connection.id === activeConnectionId}
              isConnecting={connection.id === connectingId}
              hasTransaction={sessions.some(
                (one) => one.connectionId === connection.id && one.isInTransaction,
              )}
              autoFocus={at === 0 && !hasFilter}
              onChoose={choose(connection.id)}
              onEdit={act(() => store.openEditConnectionModal(connection))}
            />
          ))}
          {connections.length === 0 ? (
            <div className="grid justify-items-center gap-2 px-3 py-4 text-muted">
              No saved connections yet
              <Button role="menuitem" data-roving="0" icon={Sparkles} onClick={act(store.openSampleZozorUd)}>
                Open Sample ZozorUD
              </Button>
            </div>
          ) : (
            shown.length === 0 && <p className="px-3 py-4 text-center text-muted">No matching connections</p>
          )}
        </div>
        <hr className="-mx-1 my-1 shrink-0 border-line border-t" />
        <SwitcherActions act={act} />
      </div>
    </div>
  )
}

/** The saved connections and what surrounds them, beside the button that names the open one. */
export const ConnectionSwitcherPopover = ({
  open,
  onClose,
  anchorRef,
  direction = 'down',
}: ConnectionSwitcherPopoverProps) => {
  // A ref is null until its element is mounted, and `Floating` needs an element to stand beside,
  // so nothing is drawn before that.
  if (!open || !anchorRef.current) return null
  return (
    <Floating
      role="dialog"
      aria-label="Connection switcher"
      anchor={anchorRef.current}
      side={direction === 'up' ? 'top' : 'bottom'}
      onDismiss={onClose}
      className="w-72 flex-col p-1 open:flex"
    >
      <Content onClose={onClose} />
    </Floating>
  )
}
