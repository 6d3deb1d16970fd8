import type { ReactNode } from 'react'
import { cx } from './cx'
import { roving } from './roving'
import './tabTrack.css'

interface TabStripProps {
  'aria-label': string
  /** At the bottom, the strip lies below the content and the tabs hang from its upper edge. */
  edge?: 'top' | 'bottom'
  /** A `Tab` that stays at the start when the others scroll. */
  first?: ReactNode
  /** Icon buttons behind the last tab; they stay in sight too. */
  actions?: ReactNode
  /** At the far end of the strip. */
  end?: ReactNode
  /** The open things, each a `Tab`. */
  children: ReactNode
}

/** The row of open tabs at the edge of a workspace. */
export const TabStrip = ({ edge = 'top', first, actions, end, children, ...rest }: TabStripProps) => (
  <div
    data-edge={edge}
    className={cx(
      'flex shrink-0 items-stretch border-line bg-subtle px-1.5',
      edge === 'top' ? 'h-9.5 border-b' : 'h-8 border-t text-sm',
    )}
  >
    <div
      role="tablist"
      className={cx('flex min-w-0', edge === 'top' ? '-mb-px' : '-mt-px')}
      {...roving('horizontal')}
      {...rest}
    >
      {first}
      <div
        role="presentation"
        // A strip that overflows would be a stop of its own for the Tab key.
        tabIndex={-1}
        className="tab-track relative flex min-w-0 overflow-x-auto overflow-y-hidden"
        onWheel={({ currentTarget: track, deltaX, deltaY }) => {
          // A mouse wheel scrolls only up and down, the strip only sideways.
          if (deltaX === 0) track.scrollLeft += deltaY
        }}
      >
        {children}
      </div>
    </div>
    {actions && <div className="flex shrink-0 items-center px-1">{actions}</div>}
    {end && <div className="ml-auto flex shrink-0 items-center pl-1">{end}</div>}
  </div>
)
