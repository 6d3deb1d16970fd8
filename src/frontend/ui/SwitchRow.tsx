import { type ReactNode, useId } from 'react'
import { cx } from './cx'
import type { Icon } from './icon'
import { Switch } from './Switch'

interface SwitchRowProps {
  icon?: Icon
  label: string
  /** The name of the switch, where the label doesn't say what it does. */
  switchLabel?: string
  /** Behind the label. */
  tag?: ReactNode
  description: string
  disabled?: boolean
  checked: boolean
  onChange: (checked: boolean) => void
  className?: string
}

/** A setting that needs a sentence to explain it. A press anywhere on the row switches it. */
export const SwitchRow = ({
  icon: Icon,
  label,
  switchLabel = label,
  tag,
  description,
  disabled,
  checked,
  onChange,
  className,
}: SwitchRowProps) => {
  const id = useId()
  return (
    <label htmlFor={id} className={cx('flex items-center justify-between gap-3 px-3 py-1.5', className)}>
      {Icon && <Icon className="size-4 shrink-0 text-muted" />}
      <span className={cx('grid flex-1', disabled && 'opacity-60')}>
        <span className="flex items-center gap-2 font-medium text-sm">
          {label}
          {tag}
        </span>
        <span id={`${id}-description`} className="text-muted text-xs">
          {description}
        </span>
      </span>
      <Switch
        id={id}
        aria-label={switchLabel}
        aria-describedby={`${id}-description`}
        disabled={disabled}
        checked={checked}
        onChange={onChange}
      />
    </label>
  )
}
