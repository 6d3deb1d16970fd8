import type { RefObject } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { MenuList } from '@/frontend/ui/overlay/MenuList'

interface ConnectionSwitcherPopoverProps {
  open: boolean
  onClose: () => void
  anchorRef: RefObject<HTMLElement | null>
  direction?: 'down' | 'up'
  align?: 'left' | 'right'
  showLocalFileAction?: boolean
}

export const ConnectionSwitcherPopover = ({
  open,
  onClose,
  anchorRef,
  direction = 'down',
  align = 'left',
}: ConnectionSwitcherPopoverProps) => {
  const connections = useWorkbenchStore((state) => state.connections)
  const connectToProfile = useWorkbenchStore((state) => state.connectToProfile)
  if (!open || !anchorRef.current) return null
  return (
    <MenuList
      anchor={anchorRef.current}
      label="Saved connections"
      side={direction === 'up' ? 'top' : 'bottom'}
      align={align === 'right' ? 'end' : 'start'}
      byKeyboard={false}
      entries={[
        { kind: 'heading', label: 'Saved Connections' },
        ...connections.map(({ id, name }) => ({ label: name, onSelect: () => void connectToProfile(id) })),
      ]}
      onClose={onClose}
      onDone={onClose}
    />
  )
}
