/*
 * Draws an on/off switch from a single native checkbox, with the knob as its `before`
 * pseudo-element. Other props are spread last, so a caller's attribute wins over one from
 * `useFieldAria`.
 */
import type { ComponentProps } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'

interface SwitchProps extends Omit<ComponentProps<'input'>, 'checked' | 'onChange' | 'type'> {
  /**
   * The caller owns the state: unless it passes the reported value back, React keeps the old one.
   */
  checked: boolean
  onChange: (checked: boolean) => void
}

/** Takes effect at once. A Field names it, usually an inline one. */
export const Switch = ({ checked, onChange, className, ...rest }: SwitchProps) => (
  <input
    type="checkbox"
    role="switch"
    aria-checked={checked}
    checked={checked}
    onChange={(event) => onChange(event.target.checked)}
    className={cx(
      'relative h-4 w-7 shrink-0 appearance-none rounded-full bg-edge transition-colors enabled:hover:bg-muted checked:bg-accent enabled:checked:hover:bg-accent-hover disabled:opacity-45',
      'before:absolute before:top-0.5 before:left-0.5 before:size-3 before:rounded-full before:bg-accent-fg before:transition-transform checked:before:translate-x-3',
      className,
    )}
    {...useFieldAria()}
    {...rest}
  />
)
