/*
 * Lists the places to start from: home, the saved connections, local files, the sandboxes,
 * projects and samples. Some entries change the active view, while others open a dialog or the
 * library through store actions. The folding of the connections belongs to the parent, which
 * passes it in and is told of each change.
 */
import { FileSpreadsheet, FolderKanban, House, Plus, Sparkles } from 'lucide-react'
import { SidebarHubFooter } from '@/frontend/connections/SidebarHubFooter'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { roving } from '@/frontend/ui/roving'
import { Section } from '@/frontend/ui/Section'
import { ConnectionRow } from './ConnectionRow'
import { SandboxRows } from './SandboxRows'
import { SidebarHubItem } from './SidebarHubItem'

/**
 * The component keeps no folding state of its own, so a jump from the collapsed rail can unfold
 * the list before this is mounted.
 */
interface SidebarHubProps {
  connectionsExpanded: boolean
  onExpandConnections: (expanded: boolean) => void
}

/** The places to go to while no connection is worked in. */
export const SidebarHub = ({ connectionsExpanded, onExpandConnections }: SidebarHubProps) => {
  // Feeds both the count in the heading and the rows; an empty list gets a line of text instead of
  // a blank section.
  const connections = useWorkbenchStore((state) => state.connections)
  const activeView = useWorkbenchStore((state) => state.activeView)
  // The two modal openers are wrapped in arrow functions below, so that the click event isn't
  // passed as their argument: openConnectModal takes one, as "excel" shows.
  const { setActiveView, openConnectModal, openOpenProjectModal, openSampleLibrary } =
    useWorkbenchStore.getState()
  // Entries that open something on top of the page are never marked active, since they aren't a
  // view the user stays in.
  return (
    <>
      <nav aria-label="Workspace" className="min-h-0 flex-1 overflow-y-auto pb-2" {...roving('vertical')}>
        <SidebarHubItem
          icon={House}
          label="Home"
          active={activeView === 'home'}
          onClick={() => setActiveView('home')}
        />
        <Section
          title="Connections"
          count={connections.length}
          open={connectionsExpanded}
          onToggle={(expanded) => {
            // Folding and unfolding both lead to the home view, not just unfolding.
            onExpandConnections(expanded)
            setActiveView('home')
          }}
          actions={
            <IconButton icon={Plus} label="New Connection" size="small" onClick={() => openConnectModal()} />
          }
          className="my-2"
        >
          {connections.length === 0 && <p className="px-2.5 py-1 text-muted">No saved connections</p>}
          {connections.map((connection) => (
            <ConnectionRow key={connection.id} connection={connection} />
          ))}
        </Section>
        <SidebarHubItem
          icon={FileSpreadsheet}
          label="Local Files"
          active={false}
          onClick={() => openConnectModal('excel')}
        />
        <SandboxRows />
        <SidebarHubItem
          icon={FolderKanban}
          label="Open Project…"
          active={false}
          onClick={() => openOpenProjectModal()}
        />
        <SidebarHubItem
          icon={Sparkles}
          label="Sample Library"
          badge="15+"
          active={false}
          onClick={openSampleLibrary}
        />
      </nav>
      <SidebarHubFooter />
    </>
  )
}
