import { useEffect, useEffectEvent } from 'react'
import { MenuList } from '@/frontend/ui/overlay/MenuList'
import type { ExplorerMenu } from './explorerMenu'

interface ExplorerContextMenuProps {
  menu: ExplorerMenu | null
  onClose: () => void
}

const OpenMenu = ({ menu, onClose }: { menu: ExplorerMenu; onClose: () => void }) => {
  const { x, y, byKeyboard, header, items } = menu
  const close = useEffectEvent(onClose)
  useEffect(() => {
    // The row that the menu belongs to has moved away. A filter's long text jumps to its start when the field is left.
    const onScroll = ({ target }: Event) => {
      if (!(target instanceof Element && target.closest('[role=menu], input'))) close()
    }
    const onResize = () => close()
    window.addEventListener('scroll', onScroll, true)
    window.addEventListener('resize', onResize)
    return () => {
      window.removeEventListener('scroll', onScroll, true)
      window.removeEventListener('resize', onResize)
    }
  }, [])
  return (
    <MenuList
      anchor={{ x, y }}
      entries={[{ kind: 'heading', label: header }, ...items]}
      label={header}
      byKeyboard={byKeyboard}
      side="right"
      gap={1}
      onClose={onClose}
      onDone={onClose}
    />
  )
}

/** The menu of an item or a section, at the place where it was asked for. */
export const ExplorerContextMenu = ({ menu, onClose }: ExplorerContextMenuProps) =>
  menu && <OpenMenu key={`${menu.x},${menu.y},${menu.header}`} menu={menu} onClose={onClose} />
