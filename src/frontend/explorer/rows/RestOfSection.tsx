import { ArrowRight, ChevronDown, ChevronUp, LayoutGrid } from 'lucide-react'
import { toggleWholeSection } from '@/frontend/explorer/explorerStore'
import { getSectionLabel } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { isHere } from '@/frontend/shell/coming'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ListRow } from '@/frontend/ui/ListRow'
import { formatCount } from '@/shared/counts'
import type { LibraryCategory } from '@/shared/library/libraryCategory'

interface RestOfSectionProps {
  section: LibraryCategory
  count: number
  isWhole: boolean
}

const allOf = (section: LibraryCategory, count: number) =>
  `All ${formatCount(count)} ${getSectionLabel(section)}`

const LibraryLink = ({ section, count }: Omit<RestOfSectionProps, 'isWhole'>) => {
  const isInLibrary = useWorkbenchStore((state) => state.activeView === 'library')
  const isShown = useLibraryStore((state) => state.activeCategory === section) && isInLibrary
  const label = getSectionLabel(section)
  return (
    <ListRow
      icon={LayoutGrid}
      selected={isShown}
      title={`Open ${label} Library (${count} items)`}
      trailing={
        <ArrowRight className="transition-transform group-hover:translate-x-0.5 motion-reduce:transform-none" />
      }
      className={isShown ? 'explorer-shown' : undefined}
      onClick={() => useWorkbenchStore.getState().openLibraryTab(section)}
    >
      {allOf(section, count)}
    </ListRow>
  )
}

/** The way to the items that a section leaves out: into the library, or here as long as there is none. */
export const RestOfSection = ({ section, count, isWhole }: RestOfSectionProps) =>
  isHere('library') ? (
    <LibraryLink section={section} count={count} />
  ) : (
    <ListRow icon={isWhole ? ChevronUp : ChevronDown} onClick={() => toggleWholeSection(section)}>
      {isWhole ? 'Show the most recent' : allOf(section, count)}
    </ListRow>
  )
