/*
 * Draws a native checkbox with its own tick or dash on top, inside a label that also holds the
 * text. The caller owns the value: a press only reports the wanted state through `onChange`, and
 * the box changes when a new `checked` comes back.
 */
import { Check, Minus } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'

/**
 * `ref` is left out because the component needs the input's ref for the mixed state.
 */
interface CheckboxProps extends Omit<ComponentProps<'input'>, 'checked' | 'onChange' | 'type' | 'ref'> {
  /** "mixed" stands for several things of which only some are checked. */
  checked: boolean | 'mixed'
  /**
   * A press on a mixed box reports `true`, since the input underneath counts as unchecked.
   */
  onChange: (checked: boolean) => void
  /**
   * Shown only together with children.
   */
  hint?: ReactNode
  /** A row of a list: all of its width takes the press. */
  row?: boolean
}

export const Checkbox = ({ checked, onChange, hint, row, className, children, ...rest }: CheckboxProps) => {
  // Used only without children. With them, the text inside the label names the input.
  const field = useFieldAria()
  const Mark = checked === 'mixed' ? Minus : Check
  return (
    <label
      className={cx(
        'flex items-start gap-2 has-disabled:opacity-45',
        row ? 'rounded-md px-2 py-0.75 hover:bg-hover' : 'w-fit',
        className,
      )}
    >
      <span className="relative my-0.5 grid size-4 shrink-0 place-items-center text-accent-fg">
        <input
          type="checkbox"
          ref={(input) => {
            // HTML has no attribute for this state, so it must be set on the element. The callback
            // closes over `checked`, so a new value makes React run it again.
            if (input) input.indeterminate = checked === 'mixed'
          }}
          checked={checked === true}
          onChange={(event) => onChange(event.target.checked)}
          className="peer absolute inset-0 appearance-none rounded-sm border border-edge bg-surface transition-colors checked:border-accent checked:bg-accent indeterminate:border-accent indeterminate:bg-accent enabled:hover:border-accent aria-invalid:border-rose-fg"
          {...(!children && field)}
          {...rest}
        />
        {checked && <Mark className="pointer-events-none relative size-3 stroke-3" />}
      </span>
      {children && (
        <span className="min-w-0 flex-1">
          {children}
          {hint && <span className="block text-secondary text-sm">{hint}</span>}
        </span>
      )}
    </label>
  )
}
