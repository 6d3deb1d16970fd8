import { useEffect } from 'react'
import type { SidebarJumpTarget } from '@/frontend/common/sidebarJumpTarget'
import { SidebarHubFooter } from '@/frontend/connections/SidebarHubFooter'
import { isHere } from '@/frontend/shell/coming'
import { ConnectionButton } from './ConnectionButton'
import { ExplorerContextMenu } from './ExplorerContextMenu'
import { ExplorerFilter } from './ExplorerFilter'
import { ExplorerMatches } from './ExplorerMatches'
import { closeMenu, closeRename, restartExplorer, useExplorerStore } from './explorerStore'
import { NewGroupDialog } from './NewGroupDialog'
import { RenameDialog } from './RenameDialog'
import { ExplorerList } from './rows/ExplorerList'
import { useTreeRows } from './rows/useTreeRows'
import { useSectionJump } from './useSectionJump'
import './explorer.css'

const ExplorerTree = () => <ExplorerList rows={useTreeRows()} label="Explorer" />

const MenuAndDialogs = () => {
  const contextMenu = useExplorerStore((state) => state.contextMenu)
  const renaming = useExplorerStore((state) => state.renaming)
  return (
    <>
      <ExplorerContextMenu menu={contextMenu} onClose={closeMenu} />
      {renaming && <RenameDialog draft={renaming} onClose={closeRename} />}
      {!isHere('library') && <NewGroupDialog />}
    </>
  )
}

/** Everything that the open connection holds, and the user's own work on it. */
export const ExplorerSidebar = ({ jumpTarget }: { jumpTarget: SidebarJumpTarget | null }) => {
  const filter = useExplorerStore((state) => state.filter.trim())
  useEffect(() => restartExplorer, [])
  useSectionJump(jumpTarget)
  return (
    <>
      <ConnectionButton />
      <ExplorerFilter />
      {filter ? <ExplorerMatches text={filter} /> : <ExplorerTree />}
      <SidebarHubFooter />
      <MenuAndDialogs />
    </>
  )
}
