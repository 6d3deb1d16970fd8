/*
 * Renders the commands of the connection switcher's menu, below one shared button component. What
 * is listed follows the workbench state: some entries need an active connection, one also needs a
 * loaded catalog, and the way home is left out when home is already in view. Each command is
 * wrapped by the `act` function from the parent, so the popover closes before the command runs.
 * The saved sandboxes come from their own hooks and sit among the other entries.
 */
import {
  FileSpreadsheet,
  FolderOpen,
  House,
  Layers,
  LayoutDashboard,
  Pencil,
  Plug,
  RefreshCw,
  Save,
  Sparkles,
} from 'lucide-react'
import type { ReactNode } from 'react'
import {
  showSandboxView,
  showSavedSandbox,
  useSavedSandboxes,
  useShownSandboxId,
} from '@/frontend/federation/savedSandboxes'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Caption } from '@/frontend/ui/Caption'
import { Count } from '@/frontend/ui/Count'
import { cx } from '@/frontend/ui/cx'
import type { Icon } from '@/frontend/ui/icon'
import { Spinner } from '@/frontend/ui/Spinner'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Truncate } from '@/frontend/ui/Truncate'

interface ActionProps {
  icon: Icon
  shortcut?: string
  /**
   * Shown whenever it is given, so a sandbox without sources still shows 0.
   */
  count?: number
  isCurrent?: boolean
  warns?: boolean
  onSelect: () => void
  children: ReactNode
}

/**
 * `role` and `data-roving` match those on the main button of `SwitcherRow`, so keep them alike in
 * both. With `warns`, the icon loses its muted grey and takes the amber of the text.
 */
const Action = ({ icon: Icon, shortcut, count, isCurrent, warns, onSelect, children }: ActionProps) => (
  <button
    type="button"
    role="menuitem"
    data-roving="0"
    aria-current={isCurrent}
    onClick={onSelect}
    className={cx(
      'flex min-h-6.5 w-full shrink-0 items-center gap-2.5 rounded-md px-2 py-0.75 text-left transition-colors focus-visible:-outline-offset-2',
      warns ? 'text-amber-fg hover:bg-amber' : 'hover:bg-hover',
      isCurrent && 'bg-pick font-medium',
    )}
  >
    <Icon className={cx('size-3.5', !warns && 'text-muted')} />
    <Truncate className="flex-1">{children}</Truncate>
    {shortcut && <span className="text-muted text-xs">{shortcutText(shortcut)}</span>}
    {count !== undefined && <Count value={count} />}
  </button>
)

interface SwitcherActionsProps {
  /** Closes the popover, then does it. */
  act: (action: () => unknown) => () => void
}

const SHOWN_SANDBOXES = 5

const SandboxActions = ({ act }: SwitcherActionsProps) => {
  // Takes the first five in the order the hook gives them. With seven saved, two are not listed;
  // with none, the caption goes too, but the entry that opens the sandbox view stays.
  const sandboxes = useSavedSandboxes().slice(0, SHOWN_SANDBOXES)
  const shownId = useShownSandboxId()
  return (
    <>
      {sandboxes.length > 0 && (
        <Caption className="shrink-0 px-2 pt-2 pb-1">Saved Cross-Source Sandboxes</Caption>
      )}
      {sandboxes.map(({ id, name, sources }) => (
        <Action
          key={id}
          icon={Layers}
          count={sources.length}
          isCurrent={id === shownId}
          onSelect={act(() => showSavedSandbox(id))}
        >
          {name}
        </Action>
      ))}
      <Action icon={Layers} onSelect={act(showSandboxView)}>
        + Cross-Source Sandbox…
      </Action>
    </>
  )
}

export const SwitcherActions = ({ act }: SwitcherActionsProps) => {
  const active = useWorkbenchStore(findActiveProfile)
  // Selects a boolean, not the catalog itself, so a refresh that replaces one catalog with another
  // doesn't render the menu again on this account.
  const hasCatalog = useWorkbenchStore((state) => state.catalog !== null)
  // Only swaps the icon for a spinner; the refresh entry can still be pressed meanwhile.
  const isRefreshing = useWorkbenchStore((state) => state.catalogLoading)
  const isHome = useWorkbenchStore((state) => state.activeView === 'home')
  // Read once per render without subscribing, which is enough for calling actions. State that
  // decides what the menu shows must come through a selector, as above, or the menu won't follow
  // its changes.
  const store = useWorkbenchStore.getState()
  return (
    <>
      {active && (
        <>
          {hasCatalog && (
            <Action
              icon={isRefreshing ? Spinner : RefreshCw}
              onSelect={act(() => store.refreshCatalog(true))}
            >
              Refresh Schema
            </Action>
          )}
          <Action icon={Pencil} onSelect={act(() => store.openEditConnectionModal(active))}>
            Edit Active Connection…
          </Action>
          <Action
            icon={LayoutDashboard}
            onSelect={act(() => {
              // The selection is cleared first, so the switch to the explorer doesn't begin with
              // the old one.
              store.clearSelection()
              store.setActiveView('explorer')
            })}
          >
            Database Overview
          </Action>
          <Action icon={Save} shortcut="CmdOrCtrl+Shift+S" onSelect={act(store.openSaveProjectModal)}>
            Save Project As…
          </Action>
          <hr className="-mx-1 my-1 shrink-0 border-line border-t" />
        </>
      )}
      <Action icon={FileSpreadsheet} onSelect={act(() => store.openConnectModal('excel'))}>
        Open Local File <span className="block text-muted text-xs">(.xlsx, .csv, .sqlite, .accdb)…</span>
      </Action>
      <Action icon={FolderOpen} shortcut="CmdOrCtrl+O" onSelect={act(() => store.openOpenProjectModal())}>
        Open Project…
      </Action>
      <SandboxActions act={act} />
      <Action icon={Sparkles} onSelect={act(store.openSampleLibrary)}>
        Browse Sample Library…
      </Action>
      {!isHome && (
        <Action icon={House} onSelect={act(() => store.setActiveView('home'))}>
          All Connections (Home)
        </Action>
      )}
      {active && (
        <Action icon={Plug} warns onSelect={act(store.disconnectActive)}>
          Close Connection
        </Action>
      )}
    </>
  )
}
