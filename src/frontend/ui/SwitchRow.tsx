import { useId } from 'react'
import { cx } from './cx'
import { Switch } from './Switch'

interface SwitchRowProps {
  label: string
  /** The name of the switch, where the label doesn't say what it does. */
  switchLabel?: string
  description: string
  checked: boolean
  onChange: (checked: boolean) => void
  className?: string
}

/** A setting that needs a sentence to explain it. A press anywhere on the row switches it. */
export const SwitchRow = ({
  label,
  switchLabel = label,
  description,
  checked,
  onChange,
  className,
}: SwitchRowProps) => {
  const id = useId()
  return (
    <label htmlFor={id} className={cx('flex items-center justify-between gap-3 px-3 py-1.5', className)}>
      <span className="grid">
        <span className="font-medium text-sm">{label}</span>
        <span id={`${id}-description`} className="text-muted text-xs">
          {description}
        </span>
      </span>
      <Switch
        id={id}
        aria-label={switchLabel}
        aria-describedby={`${id}-description`}
        checked={checked}
        onChange={onChange}
      />
    </label>
  )
}
