/*
 * Shows the palette: one search field over a list made of the catalog's objects, connections,
 * commands and sample packs. The stores feed usePaletteItems, matchItems narrows its list by the
 * typed text, and Palette draws a Row for each match. Keys are handled in the field, which points
 * to the highlighted row by id, while pointer moves set the same highlight. Enter and a click both
 * end in run, which closes the palette before it acts.
 */
import { Search, X } from 'lucide-react'
import { type KeyboardEvent, useEffect, useId, useMemo, useRef, useState } from 'react'
import { selectActiveRoleMeta, useRoleStore } from '@/frontend/roles/roleStore'
import { useItemLists } from '@/frontend/state/items/useItemLists'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Kbd } from '@/frontend/ui/Kbd'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { useWallboardStore } from '@/frontend/wallboard/wallboardStore'
import { clamp } from '@/shared/clamp'
import { listCommandItems } from './commandItems'
import { connectionItem, listObjectItems, samplePackItem } from './objectItems'
import { type CommandPaletteItem, matchItems } from './paletteItem'

/**
 * Joins the four sources in a fixed order: objects, connections, commands, sample packs. The order
 * in which matches are shown is up to matchItems.
 */
const usePaletteItems = (): CommandPaletteItem[] => {
  // Taken without a selector, so each change in the workbench store draws the palette again and
  // rebuilds the joined list. The objects have a memo of their own, which such a change reuses as
  // long as the lists, the role's click habit and the capabilities stay the same.
  const state = useWorkbenchStore()
  const lists = useItemLists()
  const { id: role, defaultTableClickAction } = useRoleStore(selectActiveRoleMeta)
  const capabilities = useRoleStore((roles) => roles.capabilities)
  const kioskActive = useWallboardStore((wallboard) => wallboard.kioskActive)
  // Apart from the rest, for there may be thousands.
  const objects = useMemo(
    () =>
      listObjectItems(lists, {
        isDataFirst: defaultTableClickAction === 'data',
        showsSql: capabilities.showSqlEditor,
      }),
    [lists, defaultTableClickAction, capabilities],
  )
  return useMemo(
    () => [
      ...objects,
      ...state.connections.map(connectionItem),
      ...listCommandItems({ state, role, capabilities, kioskActive }),
      ...state.samplePacksCache.map(samplePackItem),
    ],
    [objects, state, role, capabilities, kioskActive],
  )
}

const close = () => useWorkbenchStore.getState().setCommandPaletteOpen(false)

/**
 * The palette is marked closed before the action runs, so an action that opens a dialog or a
 * popover finds the store without an open palette.
 */
const run = ({ onSelect }: CommandPaletteItem) => {
  close()
  onSelect()
}

interface RowProps {
  id: string
  item: CommandPaletteItem
  isHighlighted: boolean
  onPoint: () => void
}

/**
 * Not a tab stop: the highlight is moved from the search field. The ref changes from undefined to
 * bringIntoView when a row becomes highlighted, and React then calls it with the row's element,
 * which is how the list follows the arrow keys.
 */
const Row = ({ id, item, isHighlighted, onPoint }: RowProps) => (
  <button
    ref={isHighlighted ? bringIntoView : undefined}
    id={id}
    type="button"
    role="option"
    tabIndex={-1}
    aria-selected={isHighlighted}
    // Not on entering: rows that scroll under a resting pointer must not take the highlight from the keys.
    onPointerMove={onPoint}
    onClick={() => run(item)}
    className={cx(
      'flex h-11 w-full scroll-my-1.5 items-center gap-3 rounded-lg px-2.5 text-left',
      isHighlighted && 'accent-bar bg-pick',
    )}
  >
    <item.icon className={cx('size-4', isHighlighted ? 'text-accent' : 'text-muted')} />
    <span className="min-w-0 flex-1">
      <TruncateMiddle className="font-medium">{item.label}</TruncateMiddle>
      <Truncate className="text-secondary text-sm">{item.subtitle}</Truncate>
    </span>
    <span className="flex shrink-0 gap-1">
      {item.badge && <Tag tone={item.badge.tone}>{item.badge.label}</Tag>}
      <Tag writing="words">{item.category}</Tag>
    </span>
  </button>
)

/**
 * Mounted only while the palette is open, so the text and the highlight start afresh at each
 * opening.
 */
const Palette = () => {
  const id = useId()
  const { searchPlaceholder } = useRoleStore(selectActiveRoleMeta)
  const [query, setQuery] = useState('')
  // The place last asked for. It may lie beyond the end once the items change, so read highlighted
  // instead.
  const [wanted, setWanted] = useState(0)
  const list = useRef<HTMLDivElement>(null)
  const items = usePaletteItems()
  const shown = useMemo(() => matchItems(items, query), [items, query])
  // Keeps the highlight within what is shown: with 5 wanted and 3 rows it is 2. With no rows it is
  // -1, so no item is found and the field names no active row.
  const highlighted = Math.min(wanted, shown.length - 1)
  // The packs join the list when they reach the store. The void matters, for React would take a
  // returned value as the effect's cleanup.
  useEffect(() => void useWorkbenchStore.getState().loadSamplePacksCache(), [])

  const onKeyDown = (event: KeyboardEvent) => {
    // An Enter that only confirms a character in an input method must not run the highlighted
    // item.
    if (event.nativeEvent.isComposing) return
    const item = shown[highlighted]
    // Enter counts as a step of 0, so only undefined means that the key is left to the field.
    const step = { ArrowDown: 1, ArrowUp: -1, Enter: 0 }[event.key]
    if (step === undefined) return
    // Otherwise the arrows would also move the text cursor. This holds for an empty list too, so
    // it comes before the check for an item.
    event.preventDefault()
    if (!item) return
    // The highlight stops at both ends and doesn't wrap: from row 2 of 0 to 2, ArrowDown stays on
    // 2.
    if (step === 0) run(item)
    else setWanted(clamp(highlighted + step, 0, shown.length - 1))
  }

  return (
    <ModalSurface
      id={id}
      onClose={close}
      className="top-[min(12%,96px)] mx-auto mb-auto max-h-[min(520px,76%)] w-160 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <h2 id={`${id}-title`} className="sr-only">
        Command palette
      </h2>
      <header className="flex h-12 shrink-0 items-center gap-3 border-line border-b pr-2.5 pl-4 dark:border-hairline">
        <Search className="size-4 text-muted" />
        <input
          type="text"
          role="combobox"
          aria-label="Search"
          data-search
          aria-expanded
          aria-controls={`${id}-list`}
          aria-activedescendant={highlighted < 0 ? undefined : `${id}-${highlighted}`}
          autoComplete="off"
          spellCheck={false}
          placeholder={searchPlaceholder}
          value={query}
          onChange={({ target }) => {
            setQuery(target.value)
            setWanted(0)
            // Needed apart from the highlight: if row 0 was highlighted already, its ref doesn't
            // run again, and a list scrolled by wheel would stay where it was.
            list.current?.scrollTo({ top: 0 })
          }}
          onKeyDown={onKeyDown}
          className="h-full min-w-0 flex-1 text-lg outline-none"
        />
        <IconButton icon={X} label="Close" onClick={close} />
      </header>
      <div
        ref={list}
        id={`${id}-list`}
        role="listbox"
        aria-label="Results"
        tabIndex={-1}
        className="min-h-0 overflow-y-auto p-1.5 empty:hidden"
      >
        {shown.map((item, at) => (
          <Row
            // biome-ignore lint/suspicious/noArrayIndexKey: changing the text of a row is faster than drawing a new one
            key={at}
            id={`${id}-${at}`}
            item={item}
            isHighlighted={at === highlighted}
            onPoint={() => setWanted(at)}
          />
        ))}
      </div>
      {shown.length === 0 && (
        <p role="status" className="py-8 text-center text-secondary">
          No matching tables, connections, or commands.
        </p>
      )}
      <footer className="flex items-center justify-between border-line border-t bg-subtle px-4 py-1.5 text-muted text-xs dark:border-hairline">
        ↑↓ Navigate · ↵ Open · Esc Close
        <Kbd keys="CmdOrCtrl+K" />
      </footer>
    </ModalSurface>
  )
}

/** Part of the first load: the keys that follow its shortcut must find the field there. */
export const CommandPaletteModal = () => useWorkbenchStore((state) => state.commandPaletteOpen) && <Palette />
