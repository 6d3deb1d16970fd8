import type { ReactNode } from 'react'
import { roving } from './roving'

interface TabStripProps {
  'aria-label': string
  /** Icon buttons behind the last tab; they stay when the tabs scroll. */
  actions?: ReactNode
  /** The open things, each a `Tab`. */
  children: ReactNode
}

/** The row of open tabs at the top of a workspace. */
export const TabStrip = ({ actions, children, ...rest }: TabStripProps) => (
  <div className="flex h-9.5 items-stretch border-line border-b bg-subtle px-1.5">
    <div
      role="tablist"
      className="relative -mb-px flex min-w-0 overflow-x-auto overflow-y-hidden [scrollbar-width:none]"
      {...roving('horizontal')}
      {...rest}
    >
      {children}
    </div>
    {actions && <div className="flex shrink-0 items-center px-1">{actions}</div>}
  </div>
)
