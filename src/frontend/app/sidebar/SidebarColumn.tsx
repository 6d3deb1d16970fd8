/*
 * Chooses what stands at the left edge: the icon rail when collapsed, the explorer while a
 * workspace is open, and the hub otherwise. Width, the folding of the connections and the last
 * jump target are held here, above all three, so they outlast a switch between them. The rail asks
 * for jumps through callbacks, which set the target and then unfold the sidebar.
 */
import { useState } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import type { SidebarJumpSection, SidebarJumpTarget } from '@/frontend/common/sidebarJumpTarget'
import { isWorkspaceOpen } from '@/frontend/state/workbench/shownView'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Splitter } from '@/frontend/ui/Splitter'
import { SidebarHub } from './SidebarHub'
import {
  loadConnectionsExpanded,
  loadSidebarWidth,
  SIDEBAR_DEFAULT_WIDTH,
  SIDEBAR_MAX_WIDTH,
  SIDEBAR_MIN_WIDTH,
  saveConnectionsExpanded,
  saveSidebarWidth,
} from './sidebarPreferences'

/**
 * Loaded on demand and defined outside the component, so the loaded part keeps its identity
 * between renders.
 */
const CollapsedSidebarRail = lazyPart(() => import('./rail/CollapsedSidebarRail'), 'CollapsedSidebarRail')
const ExplorerSidebar = lazyPart(() => import('@/frontend/explorer/ExplorerSidebar'), 'ExplorerSidebar')

/** The explorer of the open connection, else the hub; as wide as the user likes, or a rail of icons. */
export const SidebarColumn = () => {
  const isCollapsed = useWorkbenchStore((state) => state.sidebarCollapsed)
  const isExploring = useWorkbenchStore(isWorkspaceOpen)
  const { setSidebarCollapsed, setActiveView } = useWorkbenchStore.getState()
  // The loader is passed, not called, so the stored width is read on the first render only.
  // Dragging changes the state; saving waits for the end of the drag.
  const [width, setWidth] = useState(loadSidebarWidth)
  const [connectionsExpanded, setConnectionsExpanded] = useState(loadConnectionsExpanded)
  const [jumpTarget, setJumpTarget] = useState<SidebarJumpTarget | null>(null)

  // Each change goes to the state and to the stored preference together, so both agree after a
  // restart.
  const expandConnections = (expanded: boolean) => {
    setConnectionsExpanded(expanded)
    saveConnectionsExpanded(expanded)
  }
  const jumpToSection = (section: SidebarJumpSection) => {
    // The time makes a second jump to the same section differ from the first, which an unchanged
    // section name couldn't show.
    setJumpTarget({ section, seq: Date.now() })
    setSidebarCollapsed(false)
  }
  // The list is unfolded before the hub appears, even if the user had folded it, or the jump would
  // end at a closed heading.
  const jumpToConnections = () => {
    expandConnections(true)
    setActiveView('home')
    setSidebarCollapsed(false)
  }

  // Has to stay below the hooks, which must run in the same order at every render. The fallback
  // has the rail's width of w-14, so the page doesn't shift while it loads.
  if (isCollapsed) {
    return (
      <AwaitParts fallback={<div className="w-14 shrink-0" />}>
        <CollapsedSidebarRail onJumpToSection={jumpToSection} onJumpToConnections={jumpToConnections} />
      </AwaitParts>
    )
  }
  return (
    <aside aria-label="Sidebar" className="flex max-w-[45%] shrink-0">
      <div style={{ width }} className="flex min-w-0 flex-col pr-1.5 pb-1 pl-2.5">
        {isExploring ? (
          <AwaitParts>
            <ExplorerSidebar jumpTarget={jumpTarget} />
          </AwaitParts>
        ) : (
          <SidebarHub connectionsExpanded={connectionsExpanded} onExpandConnections={expandConnections} />
        )}
      </div>
      <div className="flex pt-3 pb-5.5">
        <Splitter
          aria-label="Resize sidebar"
          title="Drag to resize sidebar · Double-click to reset"
          axis="x"
          pane="before"
          bare
          size={width}
          min={SIDEBAR_MIN_WIDTH}
          max={SIDEBAR_MAX_WIDTH}
          initial={SIDEBAR_DEFAULT_WIDTH}
          onResize={setWidth}
          onResized={saveSidebarWidth}
        />
      </div>
    </aside>
  )
}
