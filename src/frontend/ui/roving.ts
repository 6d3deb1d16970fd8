import type { KeyboardEvent } from 'react'
import { isFocusFree } from './freeFocus'

const itemsIn = (group: HTMLElement) => [
  ...group.querySelectorAll<HTMLElement>('[data-roving]:not(:disabled)'),
]

const isFocused = (item: HTMLElement) => item === document.activeElement

/** Leaves one item reachable with Tab: the focused one, else the selected one, else the first. */
const settle = (items: HTMLElement[]) => {
  const stop =
    items.find(isFocused) ??
    items.find((item) => item.matches('[aria-selected=true], [aria-current=true]')) ??
    items[0]
  for (const item of items) item.tabIndex = item === stop ? 0 : -1
}

const watch = (group: HTMLElement | null) => {
  if (!group) return
  let last: { item: HTMLElement; at: number } | undefined
  const follow = () => {
    const items = itemsIn(group)
    const at = items.findIndex(isFocused)
    const item = items[at]
    if (item) last = { item, at }
    settle(items)
  }
  const refresh = () => {
    const items = itemsIn(group)
    // What had the focus is gone: its neighbour takes it, so that the keys go on working.
    if (last && !last.item.isConnected && isFocusFree()) items[Math.min(last.at, items.length - 1)]?.focus()
    last = items.some(isFocused) ? last : undefined
    settle(items)
  }
  settle(itemsIn(group))
  group.addEventListener('focusin', follow)
  const observer = new MutationObserver(refresh)
  observer.observe(group, {
    subtree: true,
    childList: true,
    attributeFilter: ['aria-selected', 'aria-current', 'disabled'],
  })
  return () => {
    observer.disconnect()
    group.removeEventListener('focusin', follow)
  }
}

const steps = { vertical: { ArrowUp: -1, ArrowDown: 1 }, horizontal: { ArrowLeft: -1, ArrowRight: 1 } }

const depth = (item: HTMLElement) => Number(item.dataset.roving)

const target = (event: KeyboardEvent<HTMLElement>, axis: keyof typeof steps) => {
  const items = itemsIn(event.currentTarget)
  const at = items.findIndex(isFocused)
  const item = items[at]
  if (!item) return
  if (event.key === 'Home') return items[0]
  if (event.key === 'End') return items.at(-1)
  // Left goes to the row that holds this one.
  if (axis === 'vertical' && event.key === 'ArrowLeft')
    return items.slice(0, at).findLast((other) => depth(other) < depth(item))
  const step = Object.entries(steps[axis]).find(([key]) => key === event.key)?.[1]
  return step === undefined ? undefined : items[at + step]
}

/**
 * One Tab stop for a whole list, and arrow keys, Home and End inside it. Spread the result on the element around
 * the items. Rows, section heads and tabs of the kit take part by themselves; anything else does with
 * `data-roving`, whose value is its depth.
 */
export const roving = (axis: keyof typeof steps) => ({
  ref: watch,
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
    if (event.defaultPrevented) return
    const next = target(event, axis)
    if (!next) return
    event.preventDefault()
    next.focus()
  },
})
