import type { ReactNode } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import type { Option } from './option'
import { useRadios } from './useRadios'

interface RadioGroupProps<Value extends string> {
  'aria-label'?: string
  options: readonly (Omit<Option<Value>, 'icon'> & { hint?: ReactNode })[]
  value: Value
  onChange: (value: Value) => void
  className?: string
}

export const RadioGroup = <Value extends string>({
  options,
  value,
  onChange,
  className,
  ...rest
}: RadioGroupProps<Value>) => {
  const radio = useRadios(value, onChange)
  return (
    <div
      role="radiogroup"
      className={cx('grid content-start gap-1.5', className)}
      {...useFieldAria()}
      {...rest}
    >
      {options.map(({ value: own, label, hint, disabled }) => (
        <label key={own} className="flex w-fit items-start gap-2 has-disabled:opacity-45">
          <input
            {...radio(own, disabled)}
            className="my-0.5 size-4 shrink-0 appearance-none rounded-full border border-edge bg-surface transition-[border] checked:border-5 checked:border-accent enabled:hover:border-accent"
          />
          <span className="min-w-0">
            {label}
            {hint && <span className="block text-muted text-sm">{hint}</span>}
          </span>
        </label>
      ))}
    </div>
  )
}
