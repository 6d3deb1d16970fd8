import { ChevronDown, X } from 'lucide-react'
import { type ComponentProps, useId } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Truncate } from './Truncate'
import { type Tone, toneLook } from './tone'

interface PillProps extends Omit<ComponentProps<'span'>, 'onClick'> {
  /** Coloured for a field placed somewhere; without a tone the pill is an outline, as filters are. */
  tone?: Tone
  icon?: Icon
  /** Opens what the pill stands for. */
  onClick?: ComponentProps<'button'>['onClick']
  menu?: boolean
  /** For one that opens a panel: whether it is open. */
  expanded?: boolean
  onRemove?: () => void
  /** The name of the cross. Absent: "Remove" and the pill's text. */
  removeLabel?: string
  /** Shown when the pointer rests on the cross. */
  removeHint?: string
  /** It is switched off, but can still be opened. */
  dimmed?: boolean
  /** In a narrow container the text stands alone. */
  iconsWhenRoomy?: boolean
}

const press = 'flex h-full min-w-0 items-center gap-1.5'

/** One of several things that were picked. Delete removes it, like the cross. */
export const Pill = ({
  tone,
  icon: Icon,
  onClick,
  menu,
  expanded,
  onRemove,
  removeLabel,
  removeHint,
  dimmed,
  iconsWhenRoomy,
  className,
  children,
  ...rest
}: PillProps) => {
  const id = useId()
  const iconLook = cx(iconsWhenRoomy && '@max-lg:hidden')
  const content = (
    <>
      {Icon && <Icon className={iconLook} />}
      <Truncate id={id}>{children}</Truncate>
      {menu && <ChevronDown className={cx('-mr-0.5 opacity-80', iconLook)} />}
    </>
  )
  return (
    <span
      className={cx(
        'relative inline-flex h-6 min-w-0 max-w-full items-center text-sm',
        tone
          ? cx('rounded-md font-medium', toneLook[tone])
          : cx('rounded-full border', dimmed ? 'border-line' : 'border-hairline bg-surface'),
        onRemove ? 'pr-0.5 pl-2' : 'px-2',
        expanded && 'ring-1 ring-accent',
        dimmed && (tone ? 'opacity-60' : 'border-dashed text-muted'),
        className,
      )}
      {...rest}
    >
      {onClick ? (
        <button
          type="button"
          aria-haspopup={expanded === undefined ? undefined : 'dialog'}
          aria-expanded={expanded}
          onClick={onClick}
          onKeyDown={(event) => {
            if (event.key === 'Delete' || event.key === 'Backspace') onRemove?.()
          }}
          className={cx(press, 'cover rounded-[inherit] after:transition-colors hover:after:bg-hover')}
        >
          {content}
        </button>
      ) : (
        <span className={press}>{content}</span>
      )}
      {onRemove && (
        <button
          type="button"
          id={`${id}-remove`}
          data-series="remove-pill"
          aria-label={removeLabel ?? 'Remove'}
          aria-labelledby={removeLabel ? undefined : `${id}-remove ${id}`}
          title={removeHint}
          onClick={onRemove}
          className="relative ml-0.5 grid size-4.5 shrink-0 place-items-center rounded-full opacity-70 transition hover:bg-pick hover:opacity-100 focus-visible:opacity-100"
        >
          <X className="size-3" />
        </button>
      )}
    </span>
  )
}
