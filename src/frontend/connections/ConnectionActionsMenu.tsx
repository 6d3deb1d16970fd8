/*
 * Draws the menu behind the ellipsis button of a saved connection; its entries call actions of the
 * workbench store. The entry that deletes carries a question, which looks up the work saved under
 * the connection and tells what would go with it.
 */
import { Copy, Ellipsis, Pencil, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { listSavedWork, tellWhatGoesAlong } from '@/frontend/common/savedWork'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

const DeleteQuestion = ({ connection: { id, name } }: { connection: ConnectionProfile }) => {
  const [along, setAlong] = useState('')
  // The question appears at once, and the sentence on saved work joins it when the lists have
  // come. `void` makes the effect return undefined, since React takes what an effect returns for
  // its cleanup function.
  useEffect(() => void listSavedWork(id).then((work) => setAlong(tellWhatGoesAlong(work))), [id])
  return (
    <>
      Delete <strong className="font-semibold">{name}</strong>? {along}
    </>
  )
}

/** The button stands out while the pointer is on the element around it, which has the class `group`. */
const variants = {
  card: 'opacity-55 group-hover:opacity-100',
  compact: 'opacity-0 group-hover:opacity-80',
}

/**
 * `compact` hides the button until the pointer or the focus reaches it, and makes it small; `card`
 * only dims it.
 */
interface ConnectionActionsMenuProps {
  connection: ConnectionProfile
  variant?: keyof typeof variants
}

/** What can be done with a saved connection. */
export const ConnectionActionsMenu = ({ connection, variant = 'card' }: ConnectionActionsMenuProps) => {
  // Only actions are needed, so they are read without subscribing: a change in the store doesn't
  // draw each of these menus again.
  const { openEditConnectionModal, duplicateConnection, deleteConnection } = useWorkbenchStore.getState()
  return (
    <Menu
      align="end"
      trigger={
        <IconButton
          icon={Ellipsis}
          label={`Actions for ${connection.name}`}
          tooltip="Connection actions (Edit, Duplicate, Delete)"
          size={variant === 'compact' ? 'small' : 'normal'}
          className={cx(
            'transition-opacity hover:opacity-100 focus-visible:opacity-100 aria-expanded:bg-pick aria-expanded:text-accent aria-expanded:opacity-100',
            variants[variant],
          )}
        />
      }
      entries={[
        { icon: Pencil, label: 'Edit Connection', onSelect: () => openEditConnectionModal(connection) },
        { icon: Copy, label: 'Duplicate', onSelect: () => void duplicateConnection(connection.id) },
        { kind: 'separator' },
        {
          icon: Trash2,
          label: 'Delete',
          danger: true,
          question: <DeleteQuestion connection={connection} />,
          onSelect: () => void deleteConnection(connection.id),
        },
      ]}
    />
  )
}
