import { Copy, Ellipsis, Pencil, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { listSavedWork, tellWhatGoesAlong } from '@/frontend/common/savedWork'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

const DeleteQuestion = ({ connection: { id, name } }: { connection: ConnectionProfile }) => {
  const [along, setAlong] = useState('')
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

interface ConnectionActionsMenuProps {
  connection: ConnectionProfile
  onEdit: (connection: ConnectionProfile) => void
  onDuplicate: (connection: ConnectionProfile) => void
  onDelete: (connection: ConnectionProfile) => void
  variant?: keyof typeof variants
}

/** What can be done with a saved connection. */
export const ConnectionActionsMenu = ({
  connection,
  onEdit,
  onDuplicate,
  onDelete,
  variant = 'card',
}: ConnectionActionsMenuProps) => (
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
      { icon: Pencil, label: 'Edit Connection', onSelect: () => onEdit(connection) },
      { icon: Copy, label: 'Duplicate', onSelect: () => onDuplicate(connection) },
      { kind: 'separator' },
      {
        icon: Trash2,
        label: 'Delete',
        danger: true,
        question: <DeleteQuestion connection={connection} />,
        onSelect: () => onDelete(connection),
      },
    ]}
  />
)
