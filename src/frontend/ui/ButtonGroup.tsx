import type { ReactNode } from 'react'

/**
 * Buttons joined into one piece, such as an action with the menu of its variants. The open menu and the tooltips stand
 * beside them and keep their own corners.
 */
export const ButtonGroup = ({ children }: { children: ReactNode }) => (
  <div className="inline-flex *:focus-visible:z-1 *:not-first-of-type:rounded-l-none *:not-last-of-type:rounded-r-none *:not-last-of-type:border-r-0 *:not-first-of-type:border-l-current/25">
    {children}
  </div>
)
