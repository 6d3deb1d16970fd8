/*
 * Shows the entries of a menu in a `Floating` and renders itself again for an open submenu. The
 * focus doubles as the highlight: pointer moves and keys both focus a row, and the next key starts
 * from the focused one. A chosen row goes through `choose`, which opens a submenu, puts a question
 * in the row's place, or hands over to `run`. `run` closes the whole menu through `onDone` before
 * it calls the entry's `onSelect`, while `onClose` takes away one level.
 */
import { Fragment, type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { cx } from '@/frontend/ui/cx'
import { Floating } from './Floating'
import { MenuItem } from './MenuItem'
import { MenuPillRow } from './MenuPillRow'
import { MenuQuestion } from './MenuQuestion'
import { type MenuAction, type MenuEntries, type MenuRow, shownEntries } from './menuEntry'
import type { Placement } from './place'
import { createTypeAhead } from './typeAhead'
import type { Anchor } from './usePlaced'
import { useTravel } from './useTravel'

interface MenuListProps extends Partial<Placement> {
  entries: MenuEntries
  anchor: Anchor
  label: string | undefined
  /** Opened with the keyboard: the first item takes the focus. */
  byKeyboard: boolean
  /** Closes this list alone. */
  onClose: () => void
  /** An item was chosen: closes the whole menu. */
  onDone: () => void
  /** The left or right key, when no submenu uses it: goes to the next menu of a menu bar. */
  onStep?: ((step: 1 | -1) => void) | undefined
  nested?: boolean
}

/**
 * Finds the rows in document order, pills included. A submenu's rows lie deeper in their own list
 * and a question's buttons lie in a `div`, so neither is counted.
 */
const rowsOf = (list: Element) => [
  ...list.querySelectorAll<HTMLElement>(':scope > button, :scope > fieldset button'),
]

interface OpenSubmenu {
  row: HTMLElement
  /**
   * Index into `shown`, which also counts headings and separators. It is not the index used in
   * `onKeyDown`: after a heading, an action and a separator, the next action is 3 here but 1 among
   * the rows.
   */
  at: number
  byKeyboard: boolean
}

export const MenuList = ({
  entries,
  anchor,
  label,
  byKeyboard,
  onClose,
  onDone,
  onStep,
  nested = false,
  ...placement
}: MenuListProps) => {
  const shown = shownEntries(entries)
  const first = shown.findIndex(({ kind }) => kind !== 'heading' && kind !== 'separator' && kind !== 'notice')
  // One entry with an icon is enough to indent every item.
  const indented = shown.some((entry) => 'icon' in entry && entry.icon)
  const [open, setOpen] = useState<OpenSubmenu | null>(null)
  const submenu = open ? shown[open.at] : undefined
  // Index into `shown` of the action whose question stands in its place, or `undefined` while
  // nothing is asked.
  const [askedAt, setAskedAt] = useState<number>()
  const [typeAhead] = useState(createTypeAhead)
  const travel = useTravel(open?.row)
  // Tells whether the press began on an item. If it began elsewhere, letting go over an item has
  // to click it by code; otherwise the browser's own click follows, and a second one would choose
  // twice.
  const pressed = useRef(false)

  const choose = (entry: MenuRow, row: HTMLElement, at: number, withKeyboard: boolean) => {
    // Disabled rows are still clickable elements, so this check is what keeps them from acting.
    if (entry.disabled) return
    travel.cancel()
    if (entry.kind === 'menu') return setOpen({ row, at, byKeyboard: withKeyboard })
    // Nothing runs yet. `MenuQuestion` calls `run` directly once it is confirmed, since coming
    // back through here would only ask again.
    if (entry.kind === undefined && entry.question) return setAskedAt(at)
    run(entry)
  }

  const run = (entry: Pick<MenuAction, 'onSelect'>) => {
    // The focus is back where it was before the command runs: "Paste" needs it there.
    flushSync(onDone)
    entry.onSelect()
  }

  const enter = (entry: MenuRow, row: HTMLElement, at: number) => {
    const isOpen = open?.at === at
    // Pointer moves come in a stream, so a row that is already focused is left alone unless
    // another row's submenu is open. That submenu still has to be closed below.
    if (row.matches(':focus') && (isOpen || !open)) return
    travel.cancel()
    row.focus({ preventScroll: true })
    // Back on the row whose submenu is open: the row takes the focus again and the submenu stays.
    if (isOpen) return
    setOpen(null)
    // The delay lets the pointer cross a row without opening its submenu. Each newly entered row
    // cancels the one that was waiting.
    if (entry.kind === 'menu') travel.soon(90, () => choose(entry, row, at, false))
  }

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const rows = rowsOf(event.currentTarget)
    // This is -1 when the list itself has the focus, as after the pointer has left it.
    const at = rows.findIndex((row) => row.matches(':focus'))
    const go = (to: number) => {
      // An open submenu belongs to the row being left, so it closes before the focus moves.
      setOpen(null)
      rows.at(to)?.focus()
    }
    const row = rows[at]
    const keys: Record<string, () => void> = {
      ArrowDown: () => go((at + 1) % rows.length),
      // -1 means the last row to `rows.at`. Both the first row (0) and no row (-1) go there. In
      // `ArrowDown`, no row gives (-1 + 1) = 0, the first, and the last of five gives (4 + 1) % 5
      // = 0.
      ArrowUp: () => go(at <= 0 ? -1 : at - 1),
      Home: () => go(0),
      End: () => go(-1),
      // A click made by code has a `detail` of 0, so `choose` treats it as coming from the
      // keyboard and the submenu's first item gets the autofocus mark.
      ArrowRight: () => (row?.ariaHasPopup && !row.ariaDisabled ? row.click() : onStep?.(1)),
      // Only in the outermost list does the left key reach the menu bar. In a submenu it goes back
      // one level.
      ArrowLeft: () => (nested ? onClose() : onStep?.(-1)),
      Tab: onDone,
    }
    const act = keys[event.key]
    if (act) {
      event.preventDefault()
      act()
    } else if (event.key.length === 1 && event.key !== ' ' && !event.ctrlKey && !event.metaKey) {
      event.preventDefault()
      const found = typeAhead(
        event,
        rows.map((row) => row.textContent),
        at,
      )
      // A negative result means that no label matches, and the focus stays put.
      if (found >= 0) go(found)
    }
  }

  return (
    <Floating
      role="menu"
      aria-label={label}
      anchor={anchor}
      {...placement}
      // A submenu's first row lies level with the row that opened it.
      className={cx('min-w-49 max-w-96 p-1', nested && '-mt-1.25')}
      onDismiss={onClose}
      onKeyDown={onKeyDown}
      // A click inside a label must not press the label's control.
      onClick={(event) => {
        event.preventDefault()
        event.stopPropagation()
      }}
      // Arrived in the submenu: the rows crossed on the way no longer count.
      onPointerMove={({ target, currentTarget }) => {
        if (target instanceof Element && target.closest('[role=menu]') !== currentTarget) travel.cancel()
      }}
      onPointerLeave={(event) => {
        travel.cancel()
        // Focusing the list takes the highlight off the row and keeps the keys working. With a
        // submenu open, its row stays as it is.
        if (!open && event.currentTarget.contains(document.activeElement)) event.currentTarget.focus()
      }}
    >
      {shown.map((entry, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: labels may repeat, and an open menu keeps its order
        <Fragment key={at}>
          {entry.kind === 'separator' ? (
            <hr className="-mx-1 my-1 border-line border-t" />
          ) : entry.kind === 'heading' ? (
            <div role="presentation" className="px-2 py-1.25 text-muted text-xs">
              <span className="block truncate font-semibold">{entry.label}</span>
              {entry.note}
            </div>
          ) : entry.kind === 'notice' ? (
            <div className="mb-1 flex h-6.5 items-center gap-2 rounded-md bg-amber px-2 text-amber-fg text-sm">
              <entry.icon className="mx-px" />
              {entry.label}
            </div>
          ) : entry.kind === 'pills' ? (
            <MenuPillRow entry={entry} onChoose={run} />
          ) : entry.kind === undefined && at === askedAt ? (
            <MenuQuestion entry={entry} onCancel={() => setAskedAt(undefined)} onConfirm={() => run(entry)} />
          ) : (
            <MenuItem
              entry={entry}
              indented={indented}
              data-autofocus={byKeyboard && at === first ? '' : undefined}
              aria-expanded={entry.kind === 'menu' ? open?.at === at : undefined}
              onPointerMove={(event) => {
                const row = event.currentTarget
                travel.reach(event, () => enter(entry, row, at))
              }}
              onPointerDown={() => {
                pressed.current = true
              }}
              // Pressing the trigger, dragging to an item and letting go chooses the item too.
              onPointerUp={(event) => {
                if (!pressed.current && event.button === 0) event.currentTarget.click()
                pressed.current = false
              }}
              onClick={(event) => choose(entry, event.currentTarget, at, event.detail === 0)}
            />
          )}
        </Fragment>
      ))}
      {open && submenu?.kind === 'menu' && (
        <MenuList
          entries={submenu.entries}
          anchor={open.row}
          label={submenu.label}
          byKeyboard={open.byKeyboard}
          onClose={() => setOpen(null)}
          onDone={onDone}
          onStep={onStep}
          nested
          side="right"
          gap={0}
        />
      )}
    </Floating>
  )
}
