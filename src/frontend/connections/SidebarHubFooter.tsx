/*
 * Draws the row of buttons at the foot of the sidebar: a new connection, the switcher of saved
 * ones, and collapsing. Whether the switcher is open is state of this component; its code is
 * fetched at the first opening.
 */
import { FolderOpen, PanelLeftClose, Plus } from 'lucide-react'
import { useRef, useState } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { tinted } from '@/frontend/ui/tinted'

/**
 * Must stay outside the component: made while drawing, it would be a new component type each time,
 * and React would mount the panel afresh.
 */
const ConnectionSwitcherPopover = lazyPart(
  () => import('./ConnectionSwitcherPopover'),
  'ConnectionSwitcherPopover',
)

const AccentPlus = tinted(Plus, 'text-accent')

export const SidebarHubFooter = () => {
  const { openConnectModal, toggleSidebar } = useWorkbenchStore.getState()
  const [switcherOpen, setSwitcherOpen] = useState(false)
  const switcherButton = useRef<HTMLButtonElement>(null)
  // `AwaitParts` stays mounted while its child comes and goes. It catches the wait for the
  // switcher's code, so the buttons remain in sight meanwhile.
  return (
    <footer className="flex items-center gap-0.5 border-hairline border-t py-1.5">
      <Button
        variant="quiet"
        icon={AccentPlus}
        onClick={() => openConnectModal()}
        className="min-w-0 flex-1 justify-start"
      >
        New Connection
      </Button>
      <IconButton
        ref={switcherButton}
        icon={FolderOpen}
        label="Open saved connection"
        aria-haspopup="menu"
        aria-expanded={switcherOpen}
        pressed={switcherOpen || undefined}
        onClick={() => setSwitcherOpen(!switcherOpen)}
      />
      <IconButton icon={PanelLeftClose} label="Collapse sidebar" onClick={toggleSidebar} />
      <AwaitParts>
        {switcherOpen && (
          <ConnectionSwitcherPopover
            open
            onClose={() => setSwitcherOpen(false)}
            anchorRef={switcherButton}
            direction="up"
          />
        )}
      </AwaitParts>
    </footer>
  )
}
