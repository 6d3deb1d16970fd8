import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { isFocusFree } from '@/frontend/ui/freeFocus'

const nameOf = ({ ariaLabel, textContent }: Element) => ariaLabel ?? textContent

/**
 * Running a query replaces the elements in here. If one of them had the focus, the new element of the same
 * name takes it, else the grid, so that the keys go on working.
 */
export const KeepsFocus = ({ children }: { children: ReactNode }) => {
  const pane = useRef<HTMLDivElement>(null)
  const focused = useRef<Element>(undefined)
  const handOver = () => {
    const { current: before } = focused
    if (!before || !(isFocusFree() || document.activeElement === pane.current)) return
    const controls = pane.current?.querySelectorAll<HTMLElement>('input, button') ?? []
    const successor = [...controls].find((control) => nameOf(control) === nameOf(before))
    const grid = pane.current?.querySelector<HTMLElement>('[role=grid]')
    ;(successor ?? grid ?? pane.current)?.focus({ preventScroll: true })
  }
  // A new grid first learns its size, and only then has a head.
  useLayoutEffect(() => queueMicrotask(handOver))
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only notes where the focus is
    <div
      ref={pane}
      tabIndex={-1}
      className="h-full outline-none"
      // The pane itself only stands in while a run lasts.
      onFocus={({ target }) => {
        if (target !== pane.current) focused.current = target
      }}
      // A removed element sends no blur event, so it is still known here.
      onBlur={() => {
        focused.current = undefined
      }}
    >
      {children}
    </div>
  )
}
