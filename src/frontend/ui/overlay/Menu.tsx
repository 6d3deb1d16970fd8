/*
 * Clones the trigger element with handlers that open a `MenuList`, merged with its own through
 * `both`. One state object holds the anchor and how the menu was opened, and `null` means closed.
 * While it is set, window listeners watch for scrolling and resizing.
 */
import { cloneElement, useEffect, useState } from 'react'
import { MenuList } from './MenuList'
import type { MenuEntries } from './menuEntry'
import type { Align, Side } from './place'
import { both, type Trigger } from './trigger'

interface MenuProps {
  trigger: Trigger
  entries: MenuEntries
  side?: Side
  align?: Align
}

/**
 * A menu that opens from a button: on a press, Enter, Space or the arrow down. It closes when the button moves away
 * from under it.
 */
export const Menu = ({ trigger, entries, side, align }: MenuProps) => {
  const [open, setOpen] = useState<{ anchor: Element; byKeyboard: boolean } | null>(null)
  const close = () => setOpen(null)

  useEffect(() => {
    if (!open) return
    // Scroll events of inner elements do not bubble, so the listener has to sit in the capture
    // phase. Scrolling the menu's own list does not close it, because that list does not contain
    // the anchor.
    const onScroll = ({ target }: Event) => {
      if (target instanceof Node && target.contains(open.anchor)) setOpen(null)
    }
    const onResize = () => setOpen(null)
    window.addEventListener('scroll', onScroll, true)
    window.addEventListener('resize', onResize)
    return () => {
      window.removeEventListener('scroll', onScroll, true)
      window.removeEventListener('resize', onResize)
    }
  }, [open])

  return (
    <>
      {cloneElement(trigger, {
        'aria-haspopup': 'menu',
        'aria-expanded': open !== null,
        onClick: both(trigger.props.onClick, ({ currentTarget, detail }) =>
          setOpen(open ? null : { anchor: currentTarget, byKeyboard: detail === 0 }),
        ),
        onKeyDown: both(trigger.props.onKeyDown, (event) => {
          // An `aria-disabled` button still receives keys, so it is turned away here.
          if (event.key !== 'ArrowDown' || event.currentTarget.ariaDisabled === 'true') return
          event.preventDefault()
          event.stopPropagation()
          setOpen({ anchor: event.currentTarget, byKeyboard: true })
        }),
      })}
      {open && (
        <MenuList
          {...open}
          entries={entries}
          label={open.anchor.ariaLabel ?? open.anchor.textContent}
          side={side}
          align={align}
          onClose={close}
          onDone={close}
        />
      )}
    </>
  )
}
