import type { ReactNode } from 'react'

/** Buttons joined into one piece, such as an action with the menu of its variants. */
export const ButtonGroup = ({ children }: { children: ReactNode }) => (
  <div className="inline-flex *:focus-visible:z-1 *:not-first:rounded-l-none *:not-last:rounded-r-none *:not-last:border-r-0 *:not-first:border-l-current/25">
    {children}
  </div>
)
