import type { ReactNode } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Option } from './option'
import { Tag } from './Tag'
import { useRadios } from './useRadios'

interface RadioGroupProps<Value extends string> {
  'aria-label'?: string
  options: readonly (Omit<Option<Value>, 'icon'> & { hint?: ReactNode; tag?: string })[]
  /** Side by side, each in a frame: for options that take some reading. */
  cards?: boolean
  value: Value
  onChange: (value: Value) => void
  className?: string
}

const card =
  'rounded-lg border border-line px-3 py-2.5 transition-colors hover:bg-hover has-checked:border-accent has-checked:bg-pick'

export const RadioGroup = <Value extends string>({
  options,
  cards,
  value,
  onChange,
  className,
  ...rest
}: RadioGroupProps<Value>) => {
  const radio = useRadios(value, onChange)
  return (
    <div
      role="radiogroup"
      className={cx('grid content-start', cards ? 'auto-cols-fr grid-flow-col gap-2' : 'gap-1.5', className)}
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, hint, tag, disabled }) => (
        <label
          key={own}
          className={cx('flex items-start gap-2 has-disabled:opacity-45', cards ? card : 'w-fit')}
        >
          <input
            {...radio(own, disabled)}
            className="my-0.5 size-4 shrink-0 appearance-none rounded-full border border-edge bg-surface transition-[border] checked:border-5 checked:border-accent enabled:hover:border-accent"
          />
          <span className="min-w-0">
            <span className={cx(cards && 'mb-0.5 inline-block font-medium')}>{label}</span>
            {tag && (
              <span className="ml-2">
                <Tag tone="mint">{tag}</Tag>
              </span>
            )}
            {hint && <span className="block text-secondary text-sm">{hint}</span>}
          </span>
        </label>
      ))}
    </div>
  )
}
