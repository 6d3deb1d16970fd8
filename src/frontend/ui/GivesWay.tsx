import type { ReactNode } from 'react'
import { cx } from './cx'

/** Stands beside a name, and vanishes where it would take room that the name needs. */
export const GivesWay = ({ className, children }: { className?: string; children: ReactNode }) => (
  // Content that doesn't fit behind the empty first item wraps to a second line, out of sight. Only this
  // element shrinks: if the name shrank even a little, it would be cut.
  <span
    className={cx(
      'flex h-5 min-w-0 shrink-1000000 flex-wrap items-center overflow-clip whitespace-nowrap before:h-full',
      className,
    )}
  >
    {children}
  </span>
)
