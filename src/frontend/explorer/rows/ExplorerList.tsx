/*
 * Draws the explorer's rows and drives them from the keyboard. useShownRows picks the rows to draw
 * out of the full array, each is placed at its own top inside a nav of the full height, and
 * RowView chooses the component by kind. A key press is traced back to a row through data-row,
 * turned into a target by typed letters or by nextRow, and carried out by focusRow. Indexes
 * therefore refer to the full array throughout, not to the rows now drawn.
 */
import { ArrowRight, LayoutGrid, Plus } from 'lucide-react'
import { type KeyboardEvent, memo, useRef, useState } from 'react'
import { renameItem } from '@/frontend/explorer/actions/renameItem'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { handleNewSavedQueryAction } from '@/frontend/state/items/newQuery'
import { openItem } from '@/frontend/state/items/openItem'
import { openNewInsight } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { ListRow } from '@/frontend/ui/ListRow'
import { createTypeAhead } from '@/frontend/ui/overlay/typeAhead'
import { isCommand } from '@/frontend/ui/overlay/useOptionList'
import { roving } from '@/frontend/ui/roving'
import { formatCount } from '@/shared/counts'
import type { LibraryCategory } from '@/shared/library/libraryCategory'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { ExplorerItemRow } from './ExplorerItemRow'
import { type ExplorerRow, getTypedName } from './explorerRow'
import { nextRow } from './nextRow'
import { SectionHead } from './SectionHead'
import { useShownRows } from './useShownRows'

interface FirstStep {
  label: string
  run: () => void
}

/**
 * Gives undefined for a section without a first step, such as favorites, and EmptySection then
 * shows text.
 */
const firstStep = (section: SectionKey, capabilities: RoleCapabilities): FirstStep | undefined => {
  const { openBlankWorksheet, openConnectModal } = useWorkbenchStore.getState()
  const { showSqlEditor, showBrackwell } = capabilities
  switch (section) {
    case 'insights':
      return { label: 'Create first insight', run: () => openNewInsight('bar') }
    case 'worksheets':
      return { label: 'Create first worksheet', run: () => openBlankWorksheet() }
    case 'savedQueries':
      // Saved queries need at least one of the two editors. The label follows showSqlEditor, so
      // "Create visual query" appears only when showBrackwell is on by itself.
      return showSqlEditor || showBrackwell
        ? { label: showSqlEditor ? 'Create query' : 'Create visual query', run: handleNewSavedQueryAction }
        : undefined
    case 'localFiles':
      return { label: 'Add .xlsx, .csv, or .accdb…', run: () => openConnectModal('excel') }
    default:
      return undefined
  }
}

/** What an open section says when it holds nothing: the first step where there is one. */
const EmptySection = ({ section }: { section: SectionKey }) => {
  // The capabilities hook runs ahead of the branch below, so it is called on each render whichever
  // row results.
  const step = firstStep(section, useCapabilities())
  if (step) {
    return (
      <ListRow icon={Plus} onClick={step.run}>
        {step.label}
      </ListRow>
    )
  }
  return (
    <p
      // The arrow keys stop here, so that the text is read out.
      data-roving="0"
      tabIndex={-1}
      className="truncate rounded-md px-2.5 text-muted text-xs leading-6.5 -outline-offset-2"
    >
      {section === 'favorites'
        ? 'Right-click any item to add to Favorites'
        : `No ${getSectionLabel(section).toLowerCase()}`}
    </p>
  )
}

interface RestOfSectionProps {
  section: LibraryCategory
  count: number
}

/** The way to the items that a section leaves out. */
const RestOfSection = ({ section, count }: RestOfSectionProps) => {
  const isInLibrary = useWorkbenchStore((state) => state.activeView === 'library')
  // The store hook has to stand to the left of the &&. With isInLibrary first, the hook would be
  // skipped whenever another view is active, and React needs the same hooks on each render. Both
  // halves count: the row is marked only while the library is in view and on this section.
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

/**
 * memo skips a row whose object is the same as last time, so a changed row must come as a new
 * object. One altered in place would keep its old look.
 */
const RowView = memo(({ row }: { row: ExplorerRow }) => {
  switch (row.kind) {
    case 'section':
      return <SectionHead section={row.section} count={row.count} />
    case 'item':
      return <ExplorerItemRow row={row} />
    case 'rest':
      return <RestOfSection section={row.section} count={row.count} />
    default:
      return <EmptySection section={row.section} />
  }
})

interface ExplorerListProps {
  rows: readonly ExplorerRow[]
  label: string
}

/**
 * Named keys such as "Enter" or "ArrowDown" are longer than one character, so a length of 1 leaves
 * the printable ones. Space is kept out of the search, and Shift isn't tested, so capitals count
 * as typing.
 */
const isTyping = ({ key, ctrlKey, metaKey, altKey }: KeyboardEvent) =>
  key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !altKey

/** The rows in sight, with one Tab stop, the keys of a tree, and letters that lead to names. */
export const ExplorerList = ({ rows, label }: ExplorerListProps) => {
  const scroller = useRef<HTMLDivElement>(null)
  // height is that of the whole list and goes on the nav, which keeps the scrollbar right although
  // only shownRows are in the page. keepRow is told which row holds the focus.
  const { shownRows, height, focusRow, keepRow } = useShownRows(scroller, rows)
  // Passed as an initializer and not called here, so React runs it once and the list keeps the
  // same type-ahead function between renders.
  const [typeAhead] = useState(createTypeAhead)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    // A key that something inside the row has already dealt with is left alone.
    if (event.defaultPrevented || !(event.target instanceof HTMLElement)) return
    // A button at the end of a row has keys of its own.
    const at = event.target.matches('[data-roving]') ? rowAt(event.target) : -1
    // An index of -1 finds no row, so keys pressed on a button inside a row end here.
    const row = rows[at]
    if (!row) return
    // A typed letter is matched against the names of all rows, drawn or not, starting from the
    // current index. Other keys go to nextRow, and undefined from either means no move.
    const target = isTyping(event)
      ? typeAhead(event, rows.map(getTypedName), at)
      : nextRow(rows, at, event.key)
    // The test is against undefined because 0, the first row, is a valid target. The order matters
    // too: a move comes first, then key presses that isCommand accepts are let go, and only after
    // that do Enter and F2 act on an item.
    if (target !== undefined) focusRow(target)
    else if (isCommand(event)) return
    else if (row.kind === 'item' && event.key === 'Enter') openItem(row.item)
    else if (row.kind === 'item' && event.key === 'F2') renameItem(row.item)
    else return
    // Reached only when the key was used. The branches that return leave the browser's own
    // handling in place.
    event.preventDefault()
  }

  return (
    <div ref={scroller} className="min-h-0 flex-1 overflow-y-auto">
      <nav
        ref={roving('vertical').ref}
        aria-label={label}
        className="relative"
        style={{ height }}
        onKeyDown={onKeyDown}
        onFocus={({ target }) => keepRow(rowAt(target))}
      >
        {shownRows.map(({ row, at, top }) => (
          <div
            key={row.key}
            data-row={at}
            className={cx(
              'absolute inset-x-0',
              row.kind === 'section' && row.startsBlock && at > 0 && 'explorer-rule',
            )}
            style={{ top }}
          >
            <RowView row={row} />
          </div>
        ))}
      </nav>
    </div>
  )
}

/**
 * Climbs to the nearest wrapper with data-row and reads its index, so an element inside the
 * wrapper with data-row="12" gives 12. Outside any row the result is -1. Being a const declared
 * below the component, it may be called from handlers but not while the module loads.
 */
const rowAt = (element: Element): number =>
  Number(element.closest<HTMLElement>('[data-row]')?.dataset.row ?? -1)
