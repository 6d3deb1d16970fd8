import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { IconTile } from './IconTile'
import type { Icon } from './icon'
import { TruncateMiddle } from './TruncateMiddle'

const heights = { small: 'h-13', normal: 'h-16 [@media(height<760px)]:h-13', tall: 'min-h-16 py-3' }

interface CardProps extends Omit<ComponentProps<'button'>, 'title'> {
  icon: Icon
  title: string
  /** At the end of the first line. */
  tag?: ReactNode
  /** The second line: tags and a few words. */
  detail?: ReactNode
  /** A tall one has room for a sentence. */
  size?: keyof typeof heights
  selected?: boolean
  /** A place to drop files or to add something, drawn with dashes. */
  dashed?: boolean
  /** A file is being dragged over the dashed card. */
  receiving?: boolean
  /** Icon buttons at the end. Pressing one doesn't press the card. */
  actions?: ReactNode
}

export const Card = ({
  icon,
  title,
  tag,
  detail,
  size = 'normal',
  selected,
  dashed,
  receiving,
  actions,
  className,
  ...rest
}: CardProps) => (
  <div
    className={cx(
      'kx-glass-row relative flex min-w-0 items-center gap-3 rounded-xl border px-3 transition-[border-color,background-color,box-shadow]',
      'has-[>button:enabled:hover]:bg-surface-hover has-[>button:enabled:hover:active]:bg-surface-press has-[>button:disabled]:opacity-45',
      heights[size],
      selected
        ? 'border-accent ring-1 ring-accent'
        : dashed
          ? cx('border-dashed', receiving ? 'border-accent bg-pick' : 'border-hairline')
          : 'border-line shadow-low has-[>button:enabled:hover]:border-hairline',
      !dashed && 'bg-surface',
      className,
    )}
  >
    <IconTile icon={icon} size="large" />
    <button
      type="button"
      aria-pressed={selected}
      className="min-w-0 flex-1 cover rounded-xl text-left after:outline-offset-3"
      {...rest}
    >
      <span className="flex items-center justify-between gap-2">
        <TruncateMiddle className="relative z-1 font-semibold">{title}</TruncateMiddle>
        {tag}
      </span>
      {detail && (
        <span
          className={cx(
            'flex min-w-0 items-center gap-1.5 overflow-hidden text-muted text-sm',
            size !== 'tall' && 'whitespace-nowrap',
          )}
        >
          {detail}
        </span>
      )}
    </button>
    {actions && <span className="relative flex gap-1">{actions}</span>}
  </div>
)
