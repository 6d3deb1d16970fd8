import type { ReactNode } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { Icon } from '@/frontend/ui/icon'
import { ListRow } from '@/frontend/ui/ListRow'

interface SidebarHubItemProps {
  icon: Icon
  label: string
  active: boolean
  badge?: string
  /** Small buttons while the pointer is on the row. */
  actions?: ReactNode
  onClick: () => void
  unfilled?: boolean
}

/** A place that the hub leads to. */
export const SidebarHubItem = ({
  icon,
  label,
  active,
  badge,
  actions,
  onClick,
  unfilled,
}: SidebarHubItemProps) => (
  <ListRow
    icon={icon}
    selected={active}
    unfilled={unfilled}
    trailing={badge}
    actions={actions}
    onClick={onClick}
    className={cx(active && 'accent-bar')}
  >
    {label}
  </ListRow>
)
