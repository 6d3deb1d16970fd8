import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { GivesWay } from './GivesWay'
import type { Icon } from './icon'
import { TruncateMiddle } from './TruncateMiddle'

interface ListRowProps extends Omit<ComponentProps<'div'>, 'onClick'> {
  /** The name. */
  children: string
  /** What was searched for: it stands out in the name. */
  found?: string
  icon?: Icon
  /** Shows the icon as the place to drag the row by, with this tooltip. */
  dragHint?: string | undefined
  /** A short word, figure or time at the end, which gives way to a long name. */
  badge?: ReactNode
  /** A sign before the badge. It stays beside a long name. */
  trailing?: ReactNode
  /** Small icon buttons that replace `badge` and `trailing` while the row is hovered or focused. */
  actions?: ReactNode
  selected?: boolean
  /** Selected, but drawn without the fill because another row has it. */
  unfilled?: boolean | undefined
  onClick: () => void
}

/** A row of a list. The list around it spreads `roving('vertical')` for the arrow keys. */
export const ListRow = ({
  icon: Icon,
  dragHint,
  found,
  badge,
  trailing,
  actions,
  selected,
  unfilled,
  onClick,
  className,
  children,
  ...rest
}: ListRowProps) => {
  const asideLook = cx(
    'font-normal text-xs tabular-nums',
    selected ? 'text-secondary' : 'text-muted group-hover:text-secondary',
    Boolean(actions) &&
      'group-focus-within:hidden group-hover:hidden [&:has(~*_[aria-expanded=true])]:hidden',
  )
  return (
    <div
      className={cx(
        'group relative flex h-6.5 items-center gap-2 rounded-md pr-2 text-secondary transition-colors',
        selected && 'font-medium text-strong',
        selected && !unfilled ? 'bg-pick' : 'hover:bg-hover hover:text-strong',
        className,
      )}
      {...rest}
    >
      <button
        type="button"
        data-roving="0"
        aria-current={selected}
        onClick={onClick}
        className="flex h-full min-w-0 flex-auto items-center gap-2 cover rounded-md pl-2.5 text-left after:-outline-offset-2"
      >
        {Icon && (
          <span
            title={dragHint}
            className={cx(selected ? 'text-accent' : 'text-muted', dragHint && 'relative z-1 cursor-grab')}
          >
            <Icon />
          </span>
        )}
        <TruncateMiddle found={found} className="relative z-1 flex-auto">
          {children}
        </TruncateMiddle>
      </button>
      {trailing !== undefined && <span className={cx('shrink-0', asideLook)}>{trailing}</span>}
      {badge !== undefined && (
        <GivesWay className={cx('-ml-2 *:pl-2', asideLook)}>
          <span>{badge}</span>
        </GivesWay>
      )}
      {actions && (
        // The buttons stay while a menu of theirs is open: the row then has neither the pointer nor the
        // focus.
        <span className="relative -mr-1.5 hidden shrink-0 group-focus-within:flex group-hover:flex has-aria-expanded:flex">
          {actions}
        </span>
      )}
    </div>
  )
}
