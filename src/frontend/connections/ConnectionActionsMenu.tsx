import { Copy, Ellipsis, Pencil, Trash2 } from 'lucide-react'
import { IconButton } from '@/frontend/ui/IconButton'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

interface ConnectionActionsMenuProps {
  connection: ConnectionProfile
  onEdit: (connection: ConnectionProfile) => void
  onDuplicate: (connection: ConnectionProfile) => void
  onDelete: (connection: ConnectionProfile) => void
  variant?: 'card' | 'compact'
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
        size={variant === 'compact' ? 'small' : 'normal'}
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
        onSelect: async () => {
          if (await confirm({ title: `Delete ${connection.name}?`, confirm: 'Delete', danger: true }))
            onDelete(connection)
        },
      },
    ]}
  />
)
