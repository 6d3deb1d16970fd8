/*
 * Renders the row that leads from a section to its full list in the library, with the total in its
 * text. It reads two stores to tell whether that list is already on screen and marks itself if so.
 */
import { ArrowRight, LayoutGrid } from 'lucide-react'
import { getSectionLabel } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ListRow } from '@/frontend/ui/ListRow'
import { formatCount } from '@/shared/counts'
import type { LibraryCategory } from '@/shared/library/libraryCategory'

interface RestOfSectionProps {
  section: LibraryCategory
  count: number
}

/** The way to the items that a section leaves out. */
export const RestOfSection = ({ section, count }: RestOfSectionProps) => {
  const isInLibrary = useWorkbenchStore((state) => state.activeView === 'library')
  // Keep the hook on the left of the &&: behind isInLibrary it would be skipped on some renders,
  // which React's hook order doesn't allow.
  const isShown = useLibraryStore((state) => state.activeCategory === section) && isInLibrary
  const label = getSectionLabel(section)
  return (
    <ListRow
      icon={LayoutGrid}
      selected={isShown}
      title={`Open ${label} Library (${formatCount(count)} items)`}
      trailing={
        <ArrowRight className="transition-transform group-hover:translate-x-0.5 motion-reduce:transform-none" />
      }
      className={isShown ? 'explorer-shown' : undefined}
      onClick={() => useWorkbenchStore.getState().openLibraryTab(section)}
    >
      {`All ${formatCount(count)} ${label}`}
    </ListRow>
  )
}
