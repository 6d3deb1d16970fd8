import { type RefObject, useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'

/** Rows drawn beyond both edges. */
const beyond = 4

/** Which rows of a long list are on the screen: the first one, and the one after the last. */
export const useRowWindow = (list: RefObject<HTMLElement | null>, rowHeight: number, count: number) => {
  const [seen, setSeen] = useState({ first: 0, rows: 0 })
  useLayoutEffect(() => {
    const element = list.current
    if (!element) return
    const look = () => {
      const first = Math.floor(element.scrollTop / rowHeight)
      const rows = Math.ceil(element.clientHeight / rowHeight) + 1
      setSeen((before) => (before.first === first && before.rows === rows ? before : { first, rows }))
    }
    // Within the frame of the scroll, so that a jump shows no gap.
    const follow = () => flushSync(look)
    look()
    const size = new ResizeObserver(look)
    size.observe(element)
    element.addEventListener('scroll', follow, { passive: true })
    return () => {
      size.disconnect()
      element.removeEventListener('scroll', follow)
    }
  }, [list, rowHeight])
  const first = Math.max(0, Math.min(seen.first, count - seen.rows) - beyond)
  return [first, Math.min(count, first + seen.rows + 2 * beyond)] as const
}
