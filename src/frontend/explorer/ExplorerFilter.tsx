/*
 * Renders the explorer's filter box next to a button that reloads the catalog. The typed text
 * lives in the explorer store instead of local state, so other readers of that store follow it as
 * it changes. Arrow down and Enter hand the focus over to the list.
 */
import { RefreshCw } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { SearchField } from '@/frontend/ui/SearchField'
import { setFilter, useExplorerStore } from './explorerStore'

/** Moves the focus from the filter to its first match. */
const enterList = (event: KeyboardEvent<HTMLElement>) => {
  if (event.key !== 'ArrowDown' && event.key !== 'Enter') return
  event.preventDefault()
  // Goes through the DOM, so the field and the list need a common `aside` around them; with
  // nothing to focus in its `nav`, the focus stays in the field.
  event.currentTarget.closest('aside')?.querySelector<HTMLElement>('nav [data-roving]')?.focus()
}

export const ExplorerFilter = () => {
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
