import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Icon } from './icon'
import type { Option } from './option'
import { useRadios } from './useRadios'

interface Tile<Value extends string> extends Option<Value> {
  icon: Icon
  /** A second line, such as the ending of a kind of file. */
  detail?: string
  /** Shown when the pointer rests on the tile. */
  hint?: string
  /** A dot in the corner, for what is suggested. */
  marked?: boolean
  /** It suits badly, but can be chosen. */
  dimmed?: boolean
}

interface TilePickerProps<Value extends string> {
  'aria-label'?: string
  options: readonly Tile<Value>[]
  /** Undefined: none of them. */
  value: Value | undefined
  onChange: (value: Value) => void
  /** What the dot says, to a pointer that rests on it. */
  markHint?: string
  /** Else as many as fit. */
  columns?: number
  /** Low tiles; the labels name them. */
  iconsOnly?: boolean
  className?: string
}

/** Kinds of something as tiles with an icon, one of them chosen: chart types, layouts, themes. */
export const TilePicker = <Value extends string>({
  options,
  value,
  onChange,
  markHint,
  columns,
  iconsOnly,
  className,
  ...rest
}: TilePickerProps<Value>) => {
  const radio = useRadios(value, onChange)
  return (
    <div
      role="radiogroup"
      className={cx('grid gap-1.5', className)}
      style={{
        gridTemplateColumns: columns
          ? `repeat(${columns}, minmax(0, 1fr))`
          : 'repeat(auto-fill, minmax(var(--tile-width, 68px), 1fr))',
      }}
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, icon: Icon, detail, disabled, hint, marked, dimmed }) => (
        <label
          key={own}
          title={iconsOnly ? label : hint}
          className={cx(
            'relative grid place-content-center justify-items-center gap-0.5 text-secondary text-xs has-checked:font-medium has-checked:text-strong has-disabled:opacity-45',
            iconsOnly ? 'h-9' : detail ? 'h-18' : 'h-13.5',
            dimmed && 'not-hover:text-muted',
          )}
        >
          <input
            {...radio(own, disabled)}
            className={cx(
              'absolute inset-0 appearance-none rounded-lg border border-line transition-[border-color,background-color] enabled:hover:border-hairline enabled:hover:bg-surface-hover checked:border-accent checked:ring-1 checked:ring-accent enabled:checked:hover:border-accent',
              dimmed ? 'border-dashed' : 'bg-surface',
            )}
          />
          <span className={cx('pointer-events-none relative', dimmed && 'opacity-45')}>
            <Icon className="size-4" />
          </span>
          <span
            className={
              iconsOnly
                ? 'sr-only'
                : 'pointer-events-none relative line-clamp-2 max-w-full px-0.5 text-center leading-[1.15]'
            }
          >
            {label}
          </span>
          {detail && (
            <span className="pointer-events-none relative max-w-full truncate px-1 font-normal text-muted">
              {detail}
            </span>
          )}
          {marked && (
            <span
              aria-hidden="true"
              title={markHint}
              className="absolute top-1.5 right-1.5 size-1.5 rounded-full bg-warm"
            />
          )}
        </label>
      ))}
    </div>
  )
}
