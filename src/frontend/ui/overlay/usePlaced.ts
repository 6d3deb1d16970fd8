import { type RefObject, useLayoutEffect } from 'react'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { type Placement, type Point, place } from './place'

/** What a floating part belongs to: an element, or the place of the pointer. */
export type Anchor = Element | Point

const boxOf = (anchor: Anchor, zoom: number) => {
  const box = anchor instanceof Element ? anchor.getBoundingClientRect() : { ...anchor, width: 0, height: 0 }
  return { x: box.x / zoom, y: box.y / zoom, width: box.width / zoom, height: box.height / zoom }
}

interface SizeLimits {
  matchWidth?: boolean | undefined
  maxHeight?: number | undefined
}

/** Shows an element of `popover="manual"` beside its anchor and keeps it there. */
export const usePlaced = (
  ref: RefObject<HTMLElement | null>,
  anchor: Anchor,
  { side, align, gap }: Placement,
  { matchWidth = false, maxHeight = Number.POSITIVE_INFINITY }: SizeLimits = {},
) => {
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    // Once placed it keeps its side, so that a list doesn't jump while it is filtered.
    let current = side
    const update = () => {
      const zoom = pageZoom()
      const box = boxOf(anchor, zoom)
      if (matchWidth) element.style.minWidth = `${box.width}px`
      const size = {
        width: element.offsetWidth,
        height: Math.min(element.scrollHeight + element.offsetHeight - element.clientHeight, maxHeight),
      }
      const room = { width: window.innerWidth / zoom, height: window.innerHeight / zoom }
      const placed = place(box, size, room, { side: current, align, gap })
      current = placed.side
      element.style.left = `${placed.x}px`
      element.style.top = `${placed.y}px`
      element.style.maxHeight = `${Math.min(placed.maxHeight, maxHeight)}px`
    }
    const onScroll = (event: Event) => {
      if (event.target instanceof Node && !element.contains(event.target)) update()
    }
    if (!element.matches(':popover-open')) element.showPopover()
    update()
    const sizes = new ResizeObserver(update)
    sizes.observe(element)
    // Reports a new size of the window and a new zoom of the page.
    sizes.observe(document.documentElement)
    if (anchor instanceof Element) sizes.observe(anchor)
    window.addEventListener('scroll', onScroll, true)
    return () => {
      sizes.disconnect()
      window.removeEventListener('scroll', onScroll, true)
    }
  }, [ref, anchor, side, align, gap, matchWidth, maxHeight])
}
