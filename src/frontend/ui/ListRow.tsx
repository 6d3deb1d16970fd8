import { ChevronRight } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { GivesWay } from './GivesWay'
import type { Icon } from './icon'
import { TruncateMiddle } from './TruncateMiddle'

interface ListRowProps extends Omit<ComponentProps<'div'>, 'onClick' | 'onToggle'> {
  /** The name. */
  children: string
  /** What was searched for: it stands out in the name. */
  found?: string
  icon?: Icon
  /** Shows the icon as the place to drag the row by, with this tooltip. */
  dragHint?: string | undefined
  /** How deep the row lies in its tree; the outermost is 0. */
  depth?: number
  /** A short word, figure or time at the end, which gives way to a long name. */
  badge?: ReactNode
  /** A sign before the badge. It stays beside a long name. */
  trailing?: ReactNode
  /** Small icon buttons that replace `badge` and `trailing` while the row is hovered or focused. */
  actions?: ReactNode
  selected?: boolean
  /** Selected, but drawn without the fill because another row has it. */
  unfilled?: boolean | undefined
  disabled?: boolean
  onClick?: () => void
  /** For a row that holds others. */
  open?: boolean
  onToggle?: (open: boolean) => void
}

/** Nested rows that can't open leave room for the chevron, so that the icons of siblings line up. */
const indent = (depth: number, opens: boolean) => 10 + depth * 16 + (depth > 0 && !opens ? 14 : 0)

/** A row of a list or tree. The list around it spreads `roving('vertical')` for the arrow keys. */
export const ListRow = ({
  icon: Icon,
  dragHint,
  depth = 0,
  found,
  badge,
  trailing,
  actions,
  selected,
  unfilled,
  disabled,
  onClick,
  open,
  onToggle,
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
        disabled && 'pointer-events-none opacity-45',
        className,
      )}
      {...rest}
    >
      <button
        type="button"
        data-roving={depth}
        aria-current={selected}
        aria-expanded={onToggle && open}
        disabled={disabled}
        onClick={onClick ?? (() => onToggle?.(!open))}
        onKeyDown={(event) => {
          const wanted = { ArrowRight: true, ArrowLeft: false }[event.key]
          if (!onToggle || wanted === undefined || wanted === open) return
          event.preventDefault()
          onToggle(wanted)
        }}
        style={{ paddingLeft: indent(depth, onToggle !== undefined) }}
        className="flex h-full min-w-0 flex-auto items-center gap-2 cover rounded-md text-left after:-outline-offset-2"
      >
        {onToggle && (
          // biome-ignore lint/a11y/noStaticElementInteractions: the row's own keys open and close it
          // biome-ignore lint/a11y/useKeyWithClickEvents: the row's own keys open and close it
          <span
            className="relative z-1 -mx-1 text-muted"
            onClick={(event) => {
              event.stopPropagation()
              onToggle(!open)
            }}
          >
            <ChevronRight className={cx('size-3.5 transition-transform', open && 'rotate-90')} />
          </span>
        )}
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
