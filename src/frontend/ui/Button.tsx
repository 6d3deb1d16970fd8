import { ChevronDown } from 'lucide-react'
import type { ComponentProps } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Kbd } from './Kbd'
import { Spinner } from './Spinner'
import { Truncate } from './Truncate'

const looks = {
  primary:
    'border-transparent bg-accent font-medium text-accent-fg enabled:hover:bg-accent-hover enabled:active:bg-accent-press',
  standard:
    'border-hairline bg-surface text-strong enabled:hover:bg-surface-hover enabled:active:bg-surface-press',
  quiet: 'border-transparent text-strong enabled:hover:bg-hover enabled:active:bg-pick',
  /** An invitation that stands out from quiet neighbours. */
  soft: 'border-transparent bg-track font-medium text-accent enabled:hover:bg-pick enabled:active:bg-pick',
  /** The main action of an item. It lights up while its `group/item` is hovered or focused. */
  lead: 'border-transparent bg-sky font-medium text-sky-fg group-focus-within/item:bg-accent group-focus-within/item:text-accent-fg group-hover/item:bg-accent group-hover/item:text-accent-fg enabled:hover:bg-accent-hover enabled:active:bg-accent-press',
  /** Shown for a moment after the action has succeeded. */
  done: 'border-mint-fg/20 bg-mint text-mint-fg',
  danger:
    'border-transparent bg-rose-fg font-medium text-rose enabled:hover:bg-rose-fg/90 enabled:active:bg-rose-fg/80',
  /** A quiet button that deletes or discards something. */
  quietDanger: 'border-transparent text-rose-fg enabled:hover:bg-rose enabled:active:bg-rose-fg/18',
  /** Less prominent than `quiet`, for minor actions. */
  muted: 'border-transparent text-secondary enabled:hover:bg-hover enabled:active:bg-pick',
  /** A place where one more can be added. */
  dashed: 'border-hairline border-dashed text-secondary enabled:hover:bg-hover enabled:active:bg-pick',
  /** A fact that asks for attention. */
  warning:
    'border-transparent bg-amber text-amber-fg enabled:hover:bg-amber-fg/18 enabled:active:bg-amber-fg/26',
  /** Its panel is open, or its mode is on. */
  active: 'border-accent bg-pick text-strong',
  /** Discards something, beside a main action that keeps it. */
  discard: 'border-transparent bg-rose text-rose-fg enabled:hover:bg-rose-fg/18 enabled:active:bg-rose-fg/26',
}

/** Limits of the toolbar's width. The toolbar must be a container. */
const iconOnlyWhen = {
  narrow: '@max-[1300px]:[&>span]:sr-only',
  small: '@max-[1100px]:[&>span]:sr-only',
  medium: '@max-[900px]:[&>span]:sr-only',
  compact: '@max-[790px]:[&>span]:sr-only',
  tiny: '@max-[660px]:[&>span]:sr-only',
  cramped: '@max-[520px]:[&>span]:sr-only',
}

interface ButtonProps extends ComponentProps<'button'> {
  variant?: keyof typeof looks
  size?: 'normal' | 'small'
  icon?: Icon
  /** In a toolbar narrower than this limit, only the icon shows. */
  iconWhen?: keyof typeof iconOnlyWhen
  pill?: boolean
  /** Shown behind the text, such as "CmdOrCtrl+Enter". Whoever owns the command listens for the keys. */
  shortcut?: string
  /** The button opens a menu and shows a chevron. */
  menu?: boolean
  /** Work is under way: the width and the focus stay, presses go nowhere. */
  busy?: boolean
}

export const Button = ({
  variant = 'standard',
  size = 'normal',
  icon: Icon,
  iconWhen,
  pill,
  shortcut,
  menu,
  busy,
  className,
  children,
  onClick,
  ...rest
}: ButtonProps) => (
  <button
    type="button"
    aria-busy={busy}
    aria-disabled={busy}
    onClick={busy ? (event) => event.preventDefault() : onClick}
    className={cx(
      'relative inline-flex max-w-full shrink-0 items-center justify-center gap-1.5 whitespace-nowrap border transition-colors disabled:opacity-45',
      size === 'small' ? 'h-6 px-2 text-sm' : 'h-7 px-2.5',
      pill ? 'rounded-full' : 'rounded-md',
      iconWhen && iconOnlyWhen[iconWhen],
      looks[variant],
      className,
    )}
    {...rest}
  >
    {busy && !Icon && <Spinner className="absolute inset-0 m-auto size-3.5" />}
    {Icon && (busy ? <Spinner /> : <Icon />)}
    <Truncate className={cx(busy && !Icon && 'opacity-0')}>{children}</Truncate>
    {shortcut && <Kbd keys={shortcut} />}
    {menu && <ChevronDown className="-mr-0.5 opacity-70" />}
  </button>
)
