/*
 * Renders a row of buttons that share one `MenuList`, shown for the menu that `open` points at.
 * Mouse presses, pointer moves and keys all end in `setOpen`, and the list calls back into `step`
 * when an arrow key should leave it. `fromBar` is carried along from menu to menu, so a bar opened
 * by mouse does not pull the focus to its buttons.
 */
import { useRef, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { MenuList } from './MenuList'
import type { MenuEntries } from './menuEntry'

interface BarMenu {
  label: string
  entries: MenuEntries
}

interface OpenMenu {
  at: number
  anchor: HTMLElement
  byKeyboard: boolean
  /** The bar had the focus. Otherwise the focus stays where the user is working. */
  fromBar: boolean
}

/** File, Edit, View … side by side. While one is open, the pointer and the arrow keys open its neighbours. */
export const MenuBar = ({ menus, className }: { menus: readonly BarMenu[]; className?: string }) => {
  const bar = useRef<HTMLDivElement>(null)
  const [open, setOpen] = useState<OpenMenu | null>(null)
  // Just one button is reachable with Tab, the one that had the focus last. The arrow keys reach
  // the others.
  const [tabStop, setTabStop] = useState(0)
  const close = () => setOpen(null)
  const shown = open ? menus[open.at] : undefined

  const step = (from: number, by: 1 | -1) => {
    // Adding the length keeps the index from going negative: with four menus, a step of -1 from 0
    // gives (0 - 1 + 4) % 4 = 3, and a step of 1 from 3 gives 0.
    const at = (from + by + menus.length) % menus.length
    const anchor = bar.current?.querySelectorAll<HTMLElement>(':scope > button')[at]
    if (!anchor) return
    if (!open || open.fromBar) anchor.focus()
    // With no menu open, a step moves the focus alone.
    if (open) setOpen({ ...open, at, anchor, byKeyboard: true })
  }

  return (
    <div ref={bar} role="menubar" className={cx('flex items-center', className)}>
      {menus.map(({ label }, at) => (
        <button
          key={label}
          type="button"
          role="menuitem"
          aria-haspopup="menu"
          aria-expanded={open?.at === at}
          tabIndex={at === tabStop ? 0 : -1}
          className="h-7 rounded-md px-2 text-secondary transition-colors hover:bg-hover hover:text-strong aria-expanded:bg-pick aria-expanded:text-strong"
          onFocus={() => setTabStop(at)}
          onMouseDown={(event) => {
            // Without this the press would move the focus to the button.
            event.preventDefault()
            const { currentTarget: anchor, button } = event
            if (button === 0) setOpen(open ? null : { at, anchor, byKeyboard: false, fromBar: false })
          }}
          onPointerEnter={({ currentTarget: anchor }) => {
            if (open && open.at !== at) setOpen({ ...open, at, anchor, byKeyboard: false })
          }}
          onClick={({ currentTarget: anchor, detail }) => {
            // Clicks by mouse have a `detail` of at least 1 and were dealt with on mouse down.
            // Taking them here too would reopen a menu that the same press has just closed.
            if (detail === 0) setOpen({ at, anchor, byKeyboard: true, fromBar: true })
          }}
          onKeyDown={(event) => {
            if (event.key === 'ArrowRight') step(at, 1)
            else if (event.key === 'ArrowLeft') step(at, -1)
            else if (event.key === 'ArrowDown')
              setOpen({ at, anchor: event.currentTarget, byKeyboard: true, fromBar: true })
            else return
            event.preventDefault()
          }}
        >
          {label}
        </button>
      ))}
      {open && shown && (
        <MenuList
          key={shown.label}
          anchor={open.anchor}
          entries={shown.entries}
          label={shown.label}
          byKeyboard={open.byKeyboard}
          onClose={close}
          onDone={close}
          onStep={(by) => step(open.at, by)}
        />
      )}
    </div>
  )
}
