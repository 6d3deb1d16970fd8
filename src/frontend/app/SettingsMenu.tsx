/*
 * Builds the gear menu from the current role and connections. Entries mostly call store actions
 * that open a dialog or panel elsewhere, so the menu holds no state of its own. Checking for
 * updates is the exception: it goes back to the caller through a callback.
 */
import {
  FlaskConical,
  FolderOpen,
  Info,
  Package,
  Paintbrush,
  RefreshCw,
  Settings,
  SlidersHorizontal,
  Sparkles,
} from 'lucide-react'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { APP_BRANDING } from '@/shared/app/branding'

/** The gear of the title bar. */
export const SettingsMenu = ({ onCheckForUpdates }: { onCheckForUpdates: () => void }) => {
  // When this is false, the assistant's place in the entries holds false instead of an entry.
  const showsAssistant = useRoleStore((state) => state.capabilities.showAiAssistant)
  // Drives the disabled value of the save entry: with 0 connections it is the reason as text, with
  // 2 it is false.
  const hasConnections = useWorkbenchStore((state) => state.connections.length > 0)
  // Actions are taken without subscribing, so they cause no re-render.
  const { toggleAiDrawer, openOpenProjectModal, openSaveProjectModal, openAboutModal } =
    useWorkbenchStore.getState()
  return (
    <Menu
      align="end"
      trigger={<IconButton icon={Settings} label="App Settings" />}
      entries={[
        {
          label: 'Workspace Role Settings…',
          icon: SlidersHorizontal,
          onSelect: () => useRoleStore.getState().setRolePopoverOpen(true),
        },
        showsAssistant && { label: 'AI Query Assistant', icon: Sparkles, onSelect: toggleAiDrawer },
        { kind: 'separator' },
        {
          label: 'Open Project…',
          icon: FolderOpen,
          shortcut: 'CmdOrCtrl+O',
          // Wrapped so that nothing the menu passes to onSelect can reach the action as an
          // argument.
          onSelect: () => openOpenProjectModal(),
        },
        {
          label: 'Save Project As…',
          icon: Package,
          shortcut: 'CmdOrCtrl+Shift+S',
          disabled: !hasConnections && 'Add a connection first to save a project',
          onSelect: openSaveProjectModal,
        },
        { kind: 'separator' },
        { label: 'Check for Updates…', icon: RefreshCw, onSelect: onCheckForUpdates },
        {
          label: 'Brand Kit Studio…',
          icon: Paintbrush,
          onSelect: () => useBrandKitStore.getState().openStudioModal(),
        },
        { label: 'Early-Access Labs…', icon: FlaskConical, onSelect: () => openAboutModal('labs') },
        {
          label: `About ${APP_BRANDING.productName}`,
          icon: Info,
          // Opens the same dialog as the labs entry, with another argument.
          onSelect: () => openAboutModal('overview'),
        },
      ]}
    />
  )
}
