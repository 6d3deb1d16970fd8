/*
 * Puts together the explorer's side panel: connection button, filter, list, footer, and the menu
 * and rename dialog that open over it. The filter in the explorer store decides between the flat
 * list of matches and the tree of sections. A jump target from outside clears that filter, expands
 * the wanted section and leaves its key in the store for the list. Leaving a connection restarts
 * the explorer.
 */
import { LayoutGrid, RefreshCw } from 'lucide-react'
import { type KeyboardEvent, useEffect, useMemo } from 'react'
import { ExplorerContextMenu } from '@/frontend/common/ExplorerContextMenu'
import type { SidebarJumpTarget } from '@/frontend/common/sidebarJumpTarget'
import { SidebarHubFooter } from '@/frontend/connections/SidebarHubFooter'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { SearchField } from '@/frontend/ui/SearchField'
import { Truncate } from '@/frontend/ui/Truncate'
import { ROUTINE_CATEGORIES } from '@/shared/library/libraryCategory'
import { ConnectionButton } from './ConnectionButton'
import {
  closeMenu,
  closeRename,
  expandSections,
  restartExplorer,
  setFilter,
  useExplorerStore,
} from './explorerStore'
import { pickBestSearchLibraryCategory } from './items/filterItems'
import { useMatches } from './items/useMatches'
import { RenameDialog } from './RenameDialog'
import { ExplorerList } from './rows/ExplorerList'
import { itemRow } from './rows/explorerRow'
import { useTreeRows } from './rows/useTreeRows'
import type { SectionKey } from './sections'
import './explorer.css'

/** What the filter found, in one flat list. */
const ExplorerMatches = ({ text }: { text: string }) => {
  const matches = useMatches(text)
  // Rows depend on the text as well as on the matches, since each one gets the text as its query.
  const rows = useMemo(
    () => matches.map((item) => itemRow(item, { showTypeBadge: true, query: text })),
    [matches, text],
  )
  return (
    <>
      {rows.length > 0 ? (
        <ExplorerList rows={rows} label="Matches" />
      ) : (
        <div className="min-h-0 flex-1 overflow-y-auto px-3 py-6 text-center">
          <p className="wrap-anywhere text-muted">No objects match “{text}”</p>
          <Button variant="quiet" size="small" className="mt-2 text-accent" onClick={() => setFilter('')}>
            Clear filter
          </Button>
        </div>
      )}
      <Button
        variant="quiet"
        icon={LayoutGrid}
        className="w-full"
        aria-label={`Search “${text}” in Library`}
        onClick={() =>
          useWorkbenchStore
            .getState()
            .openLibraryTab(pickBestSearchLibraryCategory(matches), { initialSearch: text })
        }
      >
        <span className="flex">
          Search “<Truncate>{text}</Truncate>” in Library
        </span>
      </Button>
    </>
  )
}

/** Moves the focus from the filter to its first match. */
const enterList = (event: KeyboardEvent<HTMLElement>) => {
  if (event.key !== 'ArrowDown' && event.key !== 'Enter') return
  event.preventDefault()
  // Field and list are separate components without a shared ref, so the way leads over their
  // common `aside`. If the list offers nothing to focus, the focus stays put.
  event.currentTarget.closest('aside')?.querySelector<HTMLElement>('nav [data-roving]')?.focus()
}

const ExplorerFilter = () => {
  const filter = useExplorerStore((state) => state.filter)
  const isLoading = useWorkbenchStore((state) => state.catalogLoading)
  return (
    <div className="flex items-center gap-1 py-2">
      <SearchField
        label="Filter objects…"
        clearLabel="Clear filter"
        variant="quiet"
        value={filter}
        onChange={setFilter}
        onKeyDown={enterList}
        className={filter.trim() ? 'min-w-0 flex-1 explorer-filtering' : 'min-w-0 flex-1'}
      />
      <IconButton
        icon={RefreshCw}
        label="Refresh schema"
        busy={isLoading}
        onClick={() => void useWorkbenchStore.getState().refreshCatalog(true)}
      />
    </div>
  )
}

/** The frame keeps passing its last target, even to a newly mounted explorer. */
let lastHandledSeq = 0

/**
 * Expands first and names the section afterwards, so that its rows can already be there when the
 * list is told to show it.
 */
const show = (sectionToShow: SectionKey, sections: readonly SectionKey[]) => {
  expandSections(...sections)
  useExplorerStore.setState({ sectionToShow })
}

/** Opens the section that was asked for and lets the list show it. */
const useSectionJump = (target: SidebarJumpTarget | null): void => {
  // Compares numbers, not sections: after a jump with number 3, a remount that passes 3 again does
  // nothing, while number 4 jumps even to the same section. Without this, a remount would wipe the
  // filter. A target numbered 0 counts as handled from the start.
  useEffect(() => {
    if (!target || target.seq === lastHandledSeq) return
    lastHandledSeq = target.seq
    // The tree is rendered only while the filter is blank, so a filter left standing would hide
    // the section.
    setFilter('')
    if (target.section === 'routines') {
      const { catalog } = useWorkbenchStore.getState()
      // Keeps the routine sections that hold something. Without a catalog the length is undefined,
      // nothing is kept, and `procedures` is expanded as the fallback. The section to show is
      // `procedures` in either case.
      const filled = ROUTINE_CATEGORIES.filter((section) => catalog?.[section].length)
      show('procedures', filled.length > 0 ? filled : ['procedures'])
    } else {
      show(target.section, [target.section])
    }
  }, [target])
}

const ExplorerTree = () => <ExplorerList rows={useTreeRows()} label="Explorer" />

const MenuAndDialogs = () => {
  // Subscribing here instead of in the sidebar means that opening a menu or a rename doesn't by
  // itself render the whole sidebar again.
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
  // Trimmed inside the selector: blank text keeps the tree, and a space typed after a word yields
  // the same string, so the sidebar doesn't render again for it.
  const filter = useExplorerStore((state) => state.filter.trim())
  // The effect below does nothing but return `restartExplorer`, which makes it a cleanup: it runs
  // when this id changes and when the sidebar unmounts.
  const connectionId = useWorkbenchStore((state) => state.activeConnectionId)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was looked for in one connection hides the next
  useEffect(() => restartExplorer, [connectionId])
  // React runs cleanups before new effects, so a jump that comes in the same render as another
  // connection isn't undone by the restart above.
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
