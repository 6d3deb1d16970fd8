import type { FocusEvent, KeyboardEvent } from 'react'

const itemsIn = (group: HTMLElement) => [
  ...group.querySelectorAll<HTMLElement>('[data-roving]:not(:disabled)'),
]

const tabStop = (items: HTMLElement[]) =>
  items.find((item) => item === document.activeElement) ??
  items.find((item) => item.matches('[aria-selected=true], [aria-current=true]')) ??
  items[0]

/** Leaves one item of the group reachable with Tab. */
const settle = (group: HTMLElement, stop = tabStop(itemsIn(group))) => {
  for (const item of itemsIn(group)) item.tabIndex = item === stop ? 0 : -1
}

const watch = (group: HTMLElement | null) => {
  if (!group) return
  settle(group)
  const observer = new MutationObserver(() => settle(group))
  observer.observe(group, {
    subtree: true,
    childList: true,
    attributeFilter: ['aria-selected', 'aria-current', 'disabled'],
  })
  return () => observer.disconnect()
}

const steps = { vertical: { ArrowUp: -1, ArrowDown: 1 }, horizontal: { ArrowLeft: -1, ArrowRight: 1 } }

const level = (item: HTMLElement) => Number(item.dataset.roving)

const target = (event: KeyboardEvent<HTMLElement>, axis: keyof typeof steps) => {
  const items = itemsIn(event.currentTarget)
  const at = items.findIndex((item) => item.matches(':focus'))
  if (at < 0) return
  if (event.key === 'Home') return items[0]
  if (event.key === 'End') return items.at(-1)
  // Left goes to the row that holds this one.
  if (axis === 'vertical' && event.key === 'ArrowLeft')
    return items.slice(0, at).findLast((item) => level(item) < level(items[at] ?? item))
  const step = Object.entries(steps[axis]).find(([key]) => key === event.key)?.[1]
  return step === undefined ? undefined : items[at + step]
}

/**
 * One Tab stop for a whole list, arrow keys, Home and End inside it. Spread the result on the element around the
 * rows. Rows, section heads and tabs of the kit take part by themselves; anything else does with `data-roving`,
 * whose value is its depth.
 */
export const roving = (axis: 'vertical' | 'horizontal') => ({
  ref: watch,
  onFocus: (event: FocusEvent<HTMLElement>) => {
    if (event.target.dataset.roving !== undefined) settle(event.currentTarget, event.target)
  },
  onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
    if (event.defaultPrevented) return
    const next = target(event, axis)
    if (!next) return
    event.preventDefault()
    next.focus()
  },
})
