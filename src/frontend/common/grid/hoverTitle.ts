import type { PointerEvent, UIEvent } from 'react'

/**
 * The grid itself tells what is under the pointer. With a title of its own, every cell that scrolls in would be styled
 * anew by the browser.
 */
export const hoverTitle = (titleUnder: (event: PointerEvent<HTMLElement>) => string | undefined) => ({
  onPointerMove: (event: PointerEvent<HTMLElement>) => {
    const title = titleUnder(event) ?? ''
    if (event.currentTarget.title !== title) event.currentTarget.title = title
  },
  // Other cells have come under a pointer that rests.
  onScroll: ({ currentTarget }: UIEvent<HTMLElement>) => currentTarget.removeAttribute('title'),
})
