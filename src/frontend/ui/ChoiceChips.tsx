import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Option } from './option'
import { useRadios } from './useRadios'

interface ChoiceChipsProps<Value extends string> {
  /** Needed where no Field names the control. */
  'aria-label'?: string
  options: readonly (Option<Value> & { /** Follows the label, in a lighter ink. */ detail?: string })[]
  /** May be none of the options. */
  value: string
  onChange: (value: Value) => void
  /** Chips of one width in a grid. Else each is as wide as its text, and the row wraps. */
  columns?: number
  /** The labels are names from the data, shown in the code font. */
  code?: boolean
}

/** One choice among values too many or too long for a segmented control. All stay in view. */
export const ChoiceChips = <Value extends string>({
  options,
  value,
  onChange,
  columns,
  code,
  ...rest
}: ChoiceChipsProps<Value>) => {
  const radio = useRadios(options.find((option) => option.value === value)?.value, onChange)
  return (
    <div
      role="radiogroup"
      className={cx('gap-1.5', columns ? 'grid' : 'flex flex-wrap', code ? 'font-mono text-xs' : 'text-sm')}
      style={columns ? { gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` } : undefined}
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, detail, icon: Icon, disabled }) => (
        <label
          key={own}
          title={label}
          className={cx(
            'relative flex min-w-0 items-center justify-center gap-1.5 text-secondary has-checked:text-strong has-disabled:opacity-45',
            columns ? 'h-7 px-1' : 'h-6 px-2',
          )}
        >
          <input
            {...radio(own, disabled)}
            className="absolute inset-0 appearance-none rounded-md border border-hairline bg-surface transition-colors checked:border-accent checked:bg-pick enabled:not-checked:hover:bg-surface-hover"
          />
          {Icon && (
            <span className="pointer-events-none relative">
              <Icon />
            </span>
          )}
          <span className={cx('pointer-events-none relative truncate', detail && 'font-semibold')}>
            {label}
          </span>
          {detail && <span className="pointer-events-none relative text-muted">{detail}</span>}
        </label>
      ))}
    </div>
  )
}
