/*
 * Renders the buttons in a section's head. Sections other than localFiles get one that opens their
 * library, and insights, worksheets and saved queries add their own for creating something new.
 * The library button follows two stores to show whether its list is on screen, and the query
 * button depends on the user's capabilities.
 */
import { LayoutDashboard, LayoutGrid, Plus } from 'lucide-react'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { handleNewSavedQueryAction } from '@/frontend/state/items/newQuery'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'

const OpenLibraryButton = ({ category }: { category: LibraryViewCategory }) => {
  const isInLibrary = useWorkbenchStore((state) => state.activeView === 'library')
  // The category alone isn't enough, as another view may be active. The hook comes before the &&
  // so that it runs on each render; the other way round, it would be skipped outside the library
  // and upset React's hook order.
  const isShown = useLibraryStore((state) => state.activeCategory === category) && isInLibrary
  return (
    <IconButton
      icon={LayoutGrid}
      label={`Open ${getSectionLabel(category)} Library`}
      size="small"
      variant={isShown ? 'accent' : 'quiet'}
      onClick={() => useWorkbenchStore.getState().openLibraryTab(category)}
    />
  )
}

const NewQueryButton = () => {
  // With neither capability the result below is false, which React draws as nothing. With both,
  // the label is "Create query", as showSqlEditor alone decides the wording.
  const { showSqlEditor, showBrackwell } = useCapabilities()
  const label = showSqlEditor ? 'Create query' : 'New visual query'
  return (
    (showSqlEditor || showBrackwell) && (
      <IconButton icon={Plus} label={label} size="small" data-once onClick={handleNewSavedQueryAction} />
    )
  )
}

/** The buttons in the head of a section. */
export const SectionActions = ({ section }: { section: SectionKey }) => (
  <>
    {section !== 'localFiles' && <OpenLibraryButton category={section} />}
    {section === 'insights' && (
      <IconButton
        icon={LayoutDashboard}
        label="New Dashboard"
        size="small"
        data-once
        onClick={() => void startDashboard()}
      />
    )}
    {section === 'insights' && (
      <IconButton
        icon={Plus}
        label="New Insight"
        size="small"
        data-once
        onClick={() => openNewInsight('bar')}
      />
    )}
    {section === 'worksheets' && (
      <IconButton
        icon={Plus}
        label="New Blank Worksheet"
        size="small"
        data-once
        onClick={() => useWorkbenchStore.getState().openBlankWorksheet()}
      />
    )}
    {section === 'savedQueries' && <NewQueryButton />}
  </>
)
