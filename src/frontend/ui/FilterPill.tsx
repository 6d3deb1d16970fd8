import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { Tag } from './Tag'
import { type Tone, toneLook } from './tone'

interface FilterPillProps extends Omit<ComponentProps<'button'>, 'children'> {
  label: string
  count?: number
  /** Its colours while it is pressed, in place of the accent. */
  tone?: Tone
  /** A dot or a small icon before the label. */
  mark?: ReactNode
  pressed: boolean
  /** Says what a drop would do, while something is dragged over the pill. */
  dropLabel?: string
}

/** Narrows a list to one part of it, and tells how much is there. */
export const FilterPill = ({
  label,
  count,
  tone = 'accent',
  mark,
  pressed,
  dropLabel,
  ...rest
}: FilterPillProps) => (
  <button
    type="button"
    data-roving="0"
    aria-pressed={pressed}
    className={cx(
      'flex h-6 shrink-0 items-center gap-1.5 whitespace-nowrap rounded-full border px-2.5 text-sm transition-colors *:pointer-events-none',
      pressed || dropLabel
        ? cx('border-current', toneLook[tone])
        : 'border-line bg-surface text-secondary hover:border-hairline hover:text-strong',
      dropLabel && 'border-transparent outline-dashed outline-2 outline-accent -outline-offset-1',
    )}
    {...rest}
  >
    {mark}
    <span className="max-w-44 truncate font-medium">{label}</span>{' '}
    {count !== undefined && <span className="-ml-0.5 text-xs font-normal tabular-nums">({count})</span>}
    {dropLabel && <Tag tone="accent">{dropLabel}</Tag>}
  </button>
)
