import { useEffect } from 'react'
import { ExplorerContextMenu } from '@/frontend/common/ExplorerContextMenu'
import type { SidebarJumpTarget } from '@/frontend/common/sidebarJumpTarget'
import { SidebarHubFooter } from '@/frontend/connections/SidebarHubFooter'
import { ROUTINE_CATEGORIES } from '@/shared/library/libraryCategory'
import { ConnectionButton } from './ConnectionButton'
import { ExplorerFilter } from './ExplorerFilter'
import { ExplorerMatches } from './ExplorerMatches'
import {
  closeMenu,
  closeRename,
  expandSections,
  restartExplorer,
  setFilter,
  useExplorerStore,
} from './explorerStore'
import { RenameDialog } from './RenameDialog'
import { ExplorerList } from './rows/ExplorerList'
import { useTreeRows } from './rows/useTreeRows'
import './explorer.css'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SectionKey } from './sections'

/** The frame keeps passing its last target, even to a newly mounted explorer. */
let lastHandledSeq = 0

const show = (sectionToShow: SectionKey, sections: readonly SectionKey[]) => {
  expandSections(...sections)
  useExplorerStore.setState({ sectionToShow })
}

/** Opens the section that was asked for and lets the list show it. */
const useSectionJump = (target: SidebarJumpTarget | null): void => {
  useEffect(() => {
    if (!target || target.seq === lastHandledSeq) return
    lastHandledSeq = target.seq
    setFilter('')
    if (target.section === 'routines') {
      const { catalog } = useWorkbenchStore.getState()
      const filled = ROUTINE_CATEGORIES.filter((section) => catalog?.[section].length)
      show('procedures', filled.length > 0 ? filled : ['procedures'])
    } else {
      show(target.section, [target.section])
    }
  }, [target])
}

const ExplorerTree = () => <ExplorerList rows={useTreeRows()} label="Explorer" />

const MenuAndDialogs = () => {
  const contextMenu = useExplorerStore((state) => state.contextMenu)
  const renaming = useExplorerStore((state) => state.renaming)
  return (
    <>
      <ExplorerContextMenu menu={contextMenu} onClose={closeMenu} />
      {renaming && <RenameDialog draft={renaming} onClose={closeRename} />}
    </>
  )
}

/** Everything that the open connection holds, and the user's own work on it. */
export const ExplorerSidebar = ({ jumpTarget }: { jumpTarget: SidebarJumpTarget | null }) => {
  const filter = useExplorerStore((state) => state.filter.trim())
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was looked for in one connection hides the next
  useEffect(() => restartExplorer, [connectionId])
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
