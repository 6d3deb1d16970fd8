import { type PointerEvent, useEffect, useRef } from 'react'
import type { Point } from './place'
import { isHeadingFor } from './travel'

/** Waits while the pointer crosses rows on its way to the submenu that `opener` has opened. */
export const useTravel = (opener: Element | undefined) => {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const leftAt = useRef<Point>({ x: 0, y: 0 })
  const cancel = () => clearTimeout(timer.current)
  useEffect(() => () => clearTimeout(timer.current), [])

  const soon = (delay: number, act: () => void) => {
    cancel()
    timer.current = setTimeout(act, delay)
  }

  /** The pointer is on a row. Acts at once, or after a pause if it seems on its way to the submenu. */
  const reach = ({ currentTarget: row, clientX: x, clientY: y }: PointerEvent, act: () => void) => {
    const submenu = opener !== row && opener?.parentElement?.querySelector(':scope > [role=menu]')
    if (submenu && isHeadingFor(submenu.getBoundingClientRect(), leftAt.current, { x, y }))
      return soon(160, act)
    leftAt.current = { x, y }
    act()
  }

  return { soon, reach, cancel }
}
