import type { HTMLAttributes, ReactElement } from 'react'

/** A button of the kit, or anything that passes handlers and `aria-` properties on to its element. */
export type Trigger = ReactElement<HTMLAttributes<HTMLElement>>

/** One handler that runs the element's own first, then ours. */
export const both =
  <Event>(own: ((event: Event) => void) | undefined, ours: (event: Event) => void) =>
  (event: Event) => {
    own?.(event)
    ours(event)
  }
