/*
 * Draws a narrow column of icon buttons that lead home, to the connections, to the tables of an
 * open workspace, and back to the full sidebar. Jumps go to the parent through callbacks, while
 * the view and the folding are changed directly in the store.
 */
import { Database, House, PanelLeftOpen, Table2 } from 'lucide-react'
import type { SidebarJumpSection } from '@/frontend/common/sidebarJumpTarget'
import { isWorkspaceOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'

interface CollapsedSidebarRailProps {
  onJumpToSection: (section: SidebarJumpSection) => void
  onJumpToConnections: () => void
}

/** The sidebar's destinations as icons, while the sidebar itself is put away. */
export const CollapsedSidebarRail = ({ onJumpToSection, onJumpToConnections }: CollapsedSidebarRailProps) => {
  // The false case is passed on as undefined, so the button then gets no pressed value at all.
  const isHome = useWorkbenchStore((state) => state.activeView === 'home')
  // Without an open workspace there are no tables to jump to, and that button is left out.
  const isExploring = useWorkbenchStore(isWorkspaceOpen)
  const { setActiveView, toggleSidebar } = useWorkbenchStore.getState()
  return (
    <nav aria-label="Sidebar" className="flex shrink-0 flex-col items-center gap-1 px-2 pb-2.5">
      <IconButton
        icon={House}
        label="Home"
        pressed={isHome || undefined}
        onClick={() => setActiveView('home')}
      />
      <IconButton icon={Database} label="Connections" onClick={onJumpToConnections} />
      {isExploring && <IconButton icon={Table2} label="Tables" onClick={() => onJumpToSection('tables')} />}
      <IconButton icon={PanelLeftOpen} label="Expand sidebar" className="mt-auto" onClick={toggleSidebar} />
    </nav>
  )
}
