import { ChevronDown } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Tooltip } from './overlay/Tooltip'
import { Spinner } from './Spinner'

const looks = {
  primary:
    'border-transparent bg-accent text-accent-fg enabled:hover:bg-accent-hover enabled:active:bg-accent-press',
  standard:
    'border-hairline bg-surface text-secondary enabled:hover:bg-surface-hover enabled:active:bg-surface-press',
  quiet:
    'border-transparent text-secondary enabled:hover:bg-hover enabled:hover:text-strong enabled:active:bg-pick',
  /** What the button opens is on the screen. */
  accent: 'border-transparent text-accent enabled:hover:bg-hover enabled:active:bg-pick',
  /** The mode that the button stands for is on. */
  warm: 'border-warm/40 bg-warm-soft text-amber-fg',
  danger: 'border-transparent text-rose-fg enabled:hover:bg-rose enabled:active:bg-rose-fg/18',
}

const sizes = {
  normal: 'size-7 rounded-md',
  small: 'size-6 rounded-sm',
  /** The chevron beside another small button. */
  narrow: 'h-6 w-5 rounded-sm',
  /** Within a pill. */
  round: 'size-6 rounded-full',
}

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'children' | 'title'> {
  icon: Icon
  /** The accessible name, also shown when the pointer rests on the button. */
  label: string
  /** The tooltip, when the label alone says too little. */
  tooltip?: string
  variant?: keyof typeof looks
  size?: keyof typeof sizes
  shortcut?: string
  /** For a button that switches something: whether it is on. */
  pressed?: boolean
  /** The button opens a menu and shows a chevron. */
  menu?: boolean
  busy?: boolean
}

export const IconButton = ({
  icon: Icon,
  label,
  tooltip = label,
  variant = 'quiet',
  size = 'normal',
  shortcut,
  pressed,
  menu,
  busy,
  className,
  onClick,
  ...rest
}: IconButtonProps) => (
  <Tooltip text={tooltip} shortcut={shortcut}>
    <button
      type="button"
      aria-label={label}
      aria-pressed={pressed}
      aria-busy={busy}
      aria-disabled={busy}
      onClick={busy ? (event) => event.preventDefault() : onClick}
      className={cx(
        'relative inline-grid shrink-0 place-items-center border transition-colors disabled:opacity-45',
        sizes[size],
        menu && 'min-w-10 grid-flow-col place-content-center gap-0.5',
        pressed ? 'border-transparent bg-pick text-strong' : looks[variant],
        className,
      )}
      {...rest}
    >
      {busy ? <Spinner /> : <Icon className={size === 'normal' ? 'size-4' : 'size-3.5'} />}
      {menu && <ChevronDown className="size-3 opacity-70" />}
    </button>
  </Tooltip>
)
