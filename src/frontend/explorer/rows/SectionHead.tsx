/*
 * Renders the head of an explorer section: title, count, open state, buttons and context menu.
 * Whether the section is open lives in the explorer store, which the toggle changes. The items
 * aren't nested here: Section gets null as its content, since they come as rows of their own in
 * the list. The count serves the title, the hint and the link to the library, which localFiles
 * goes without.
 */
import { LayoutDashboard, LayoutGrid, Plus, Star } from 'lucide-react'
import type { ComponentProps } from 'react'
import { toggleSection, useExplorerStore } from '@/frontend/explorer/explorerStore'
import { sectionMenu } from '@/frontend/explorer/menus/sectionMenu'
import { openExplorerMenu } from '@/frontend/explorer/openExplorerMenu'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { SIDEBAR_TOP_LIMIT } from '@/frontend/library/recencyRanking'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { handleNewSavedQueryAction } from '@/frontend/state/items/newQuery'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Section } from '@/frontend/ui/Section'
import { tinted } from '@/frontend/ui/tinted'
import { formatCount } from '@/shared/counts'
import type { LibraryViewCategory } from '@/shared/library/libraryCategory'

const OpenLibraryButton = ({ category }: { category: LibraryViewCategory }) => {
  const isInLibrary = useWorkbenchStore((state) => state.activeView === 'library')
  // True only while the library is the active view and on this category. The hook must come before
  // the &&, or it would be skipped in other views and change the order of hooks between renders.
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

/**
 * The props are spread last, so a caller can override the defaults: New Dashboard passes its own
 * icon, while the other buttons keep the plus. An icon passed explicitly as undefined would also
 * replace the plus.
 */
const NewButton = (props: Omit<ComponentProps<typeof IconButton>, 'icon'> & { icon?: Icon }) => (
  <IconButton icon={Plus} size="small" data-once {...props} />
)

const NewQueryButton = () => {
  // One of the two capabilities is enough for the button. Without either, the component returns
  // false and React draws nothing.
  const { showSqlEditor, showBrackwell } = useCapabilities()
  const label = showSqlEditor ? 'Create query' : 'New visual query'
  return (showSqlEditor || showBrackwell) && <NewButton label={label} onClick={handleNewSavedQueryAction} />
}

/** The buttons in the head of a section. */
const SectionActions = ({ section }: { section: SectionKey }) => (
  <>
    {section !== 'localFiles' && <OpenLibraryButton category={section} />}
    {section === 'insights' && (
      <>
        <NewButton icon={LayoutDashboard} label="New Dashboard" onClick={() => void startDashboard()} />
        <NewButton label="New Insight" onClick={() => openNewInsight('bar')} />
      </>
    )}
    {section === 'worksheets' && (
      <NewButton
        label="New Blank Worksheet"
        onClick={() => useWorkbenchStore.getState().openBlankWorksheet()}
      />
    )}
    {section === 'savedQueries' && <NewQueryButton />}
  </>
)

/**
 * Made once, outside the component, so that the icon stays the same component between renders. A
 * fresh one on each render would make React remount it.
 */
const WarmStar = tinted(Star, 'text-warm')

/** Only of sections that don't list everything. */
const hintFor = (section: SectionKey, count: number): string | undefined => {
  // A count equal to the limit still fits, so the hint starts at one above it. Favorites and
  // localFiles get none, however many items they hold.
  if (section === 'favorites' || section === 'localFiles' || count <= SIDEBAR_TOP_LIMIT) return undefined
  return `Showing ${SIDEBAR_TOP_LIMIT} most recently accessed of ${formatCount(count)} · Open Library to browse all`
}

export const SectionHead = ({ section, count }: { section: SectionKey; count: number }) => {
  // Selects this section's flag alone, so toggling another section doesn't redraw this head.
  const isOpen = useExplorerStore((state) => state.expandedSections[section])
  const label = getSectionLabel(section)
  // Undefined for localFiles, matching SectionActions, which gives that section no library button
  // either.
  const countAction =
    section !== 'localFiles'
      ? {
          label: `Open ${label} Library (${formatCount(count)})`,
          run: () => useWorkbenchStore.getState().openLibraryTab(section),
        }
      : undefined
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu key works on the head's button
    <div
      title={hintFor(section, count)}
      onContextMenu={(event) => openExplorerMenu(event, label, sectionMenu(section, count))}
    >
      <Section
        title={label}
        icon={section === 'favorites' ? WarmStar : undefined}
        count={count}
        countAction={countAction}
        actions={<SectionActions section={section} />}
        open={isOpen}
        onToggle={() => toggleSection(section)}
      >
        {null}
      </Section>
    </div>
  )
}
