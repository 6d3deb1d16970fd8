/*
 * Picks one message for a folder list without rows, by testing the causes in turn: a failure, a
 * search, the type filter, hidden files, and at last a folder that is really empty. Each test
 * relies on the earlier ones having returned. The buttons change the same folder store that the
 * list reads, so the message goes away by itself once rows appear.
 */
import { FolderOpen, FolderX, SearchX } from 'lucide-react'
import { useStore } from 'zustand'
import type { FileFilter } from '@/bridge/shell'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { formatCount } from '@/shared/counts'
import { takesEveryFile } from './fileFilter'
import type { FolderStore } from './folderStore'
import { parentOf } from './paths'

interface EmptyFolderProps {
  folder: FolderStore
  filters: readonly FileFilter[]
  /** Called after a press on a button, which disappears together with the message. */
  onLeave: () => void
}

/** Says why the list shows nothing, with the way out of it. */
export const EmptyFolder = ({ folder, filters, onLeave }: EmptyFolderProps) => {
  const { path, status, entries, rows, query, filter, showHidden, goTo, narrow } = useStore(folder)
  // A button that first changes the folder store and then calls `onLeave`, so the caller can place
  // the focus after the change.
  const way = (label: string, take: () => void) => (
    <Button
      onClick={() => {
        take()
        onLeave()
      }}
    >
      {label}
    </Button>
  )

  if (status.kind === 'failed') {
    // Null when there is no folder above, and then only Try Again is offered.
    const above = parentOf(path)
    return (
      <EmptyState
        icon={FolderX}
        title="This folder can’t be opened"
        actions={
          <>
            {above && way('Go to the Folder Above', () => goTo(above, path))}
            {way('Try Again', () => goTo(path))}
          </>
        }
      >
        <span className="wrap-anywhere select-text">{status.message}</span>
      </EmptyState>
    )
  }
  // While loading, the cause isn't known yet, so nothing is claimed.
  if (status.kind === 'loading' || rows.length > 0) return null
  if (query) {
    return (
      <EmptyState icon={SearchX} title="No match" actions={way('Show All', () => narrow({ query: '' }))}>
        No name here contains “{query}”.
      </EmptyState>
    )
  }
  // No search is active here, so entries that the hidden setting lets through can only be missing
  // because of their type. With three entries, one of them hidden and `showHidden` off, this is 2
  // and the text says “2 files are of another type”.
  const others = entries.filter(({ hidden }) => showHidden || !hidden).length
  if (others > 0) {
    // Without a filter that takes every file, the message stands without a button.
    const every = filters.find(takesEveryFile)
    return (
      <EmptyState
        icon={FolderOpen}
        title={`No ${filter?.name} here`}
        actions={every && way(`Show ${every.name}`, () => narrow({ filter: every }))}
      >
        {others === 1 ? 'One file is' : `${formatCount(others)} files are`} of another type.
      </EmptyState>
    )
  }
  // There are entries but none counted above, so all are hidden and `showHidden` is off.
  if (entries.length > 0) {
    return (
      <EmptyState
        icon={FolderOpen}
        title="Only hidden files here"
        actions={way('Show Hidden Files', () => narrow({ showHidden: true }))}
      />
    )
  }
  return <EmptyState icon={FolderOpen} title="This folder is empty" />
}
