import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Option } from './option'
import { useRadios } from './useRadios'

interface SegmentedControlProps<Value extends string> {
  /** Needed where no Field names the control. */
  'aria-label'?: string
  options: readonly (Option<Value> & {
    /** Shown when the pointer rests on it. */ hint?: string
  })[]
  value: Value
  onChange: (value: Value) => void
  size?: 'normal' | 'small'
  /** Icons alone; the labels name them. */
  iconsOnly?: boolean
  /** In a narrow container the icons stand alone. */
  labelsWhenRoomy?: boolean
  /** As wide as its place, which the options share. */
  fills?: boolean
}

/** A few values side by side, one of them chosen. Radio buttons underneath, so the arrow keys choose. */
export const SegmentedControl = <Value extends string>({
  options,
  value,
  onChange,
  size = 'normal',
  iconsOnly,
  labelsWhenRoomy,
  fills,
  ...rest
}: SegmentedControlProps<Value>) => {
  const radio = useRadios(value, onChange)
  return (
    <div
      role="radiogroup"
      className={cx(
        'rounded-lg bg-track p-0.5',
        fills ? 'flex' : 'inline-flex w-fit',
        size === 'small' && 'text-sm',
      )}
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, icon: Icon, hint, disabled }) => (
        <label
          key={own}
          title={iconsOnly ? label : hint}
          className={cx(
            'relative inline-flex items-center justify-center gap-1.5 whitespace-nowrap text-secondary transition-colors',
            'has-checked:font-medium has-checked:text-strong has-disabled:opacity-45 has-enabled:hover:text-strong',
            size === 'small' ? 'h-5' : 'h-6',
            fills ? 'flex-auto' : iconsOnly ? (size === 'small' ? 'w-6' : 'w-7') : 'px-2.25',
          )}
        >
          <input
            {...radio(own, disabled)}
            aria-label={label}
            className="absolute inset-0 appearance-none rounded-md transition-colors checked:bg-pill checked:shadow-low dark:checked:inset-ring dark:checked:inset-ring-strong/15"
          />
          {Icon && (
            <span className="pointer-events-none relative">
              <Icon />
            </span>
          )}
          {!iconsOnly && (
            // The bold copy keeps the width, so that nothing moves when the choice does.
            <span
              data-label={label}
              className={cx(
                'pointer-events-none relative grid after:invisible after:h-0 after:font-medium after:content-[attr(data-label)]',
                labelsWhenRoomy && '@max-[1100px]:hidden',
              )}
            >
              {label}
            </span>
          )}
        </label>
      ))}
    </div>
  )
}
