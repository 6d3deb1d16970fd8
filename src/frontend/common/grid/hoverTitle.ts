import type { PointerEvent, UIEvent } from 'react'

/**
 * Sets the tooltip on the grid itself. If each cell had a title, the browser would style every cell anew that
 * scrolls in.
 */
export const hoverTitle = (titleUnder: (event: PointerEvent<HTMLElement>) => string | undefined) => ({
  onPointerMove: (event: PointerEvent<HTMLElement>) => {
    const title = titleUnder(event) ?? ''
    if (event.currentTarget.title !== title) event.currentTarget.title = title
  },
  // Other cells have come under a pointer that rests.
  onScroll: ({ currentTarget }: UIEvent<HTMLElement>) => currentTarget.removeAttribute('title'),
})
