import { ChevronDown, ChevronUp } from 'lucide-react'
import { type ComponentProps, type KeyboardEvent, useState } from 'react'
import { explainMistyped, readTypedNumber, writeNumber } from '@/shared/typedValues'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import { toast } from './overlay/toast'
import { clampNumber, type NumberRange, stepNumber } from './steppedNumber'
import { textBox } from './textBox'

type Held =
  | { optional?: false; value: number; onChange: (value: number) => void }
  /** May be left empty, which is null. */
  | { optional: true; value: number | null; onChange: (value: number | null) => void }

type NumberFieldProps = Omit<
  ComponentProps<'input'>,
  'value' | 'onChange' | 'min' | 'max' | 'step' | 'type' | 'size'
> &
  NumberRange &
  Held & {
    /** The typed value applies only on Enter or on leaving the field: for a value that changes others. */
    waits?: boolean
  }

const keySteps: Record<string, number> = { ArrowUp: 1, ArrowDown: -1, PageUp: 10, PageDown: -10 }

/** Null for nothing, undefined for what is no number. */
const readBox = (text: string): number | null | undefined => {
  const bare = text.replace(/\s/g, '')
  if (bare === '') return null
  const number = readTypedNumber(bare)
  return number && Number(number)
}

/** Digits on the right; the class gives the width. Arrow keys go one step, with Shift or as page keys ten. */
export const NumberField = (props: NumberFieldProps) => {
  const { value, onChange: _, optional, min, max, step, waits, disabled, className, ...rest } = props
  const range = { min, max, step }
  // What is being typed may be no number yet, or outside the limits.
  const [draft, setDraft] = useState<string>()
  const [before, setBefore] = useState(value)

  const change = (next: number | null) => {
    if (next === value) return
    if (props.optional) props.onChange(next)
    else if (next !== null) props.onChange(next)
  }
  const type = (text: string) => {
    if (draft === undefined) setBefore(value)
    setDraft(text)
    if (waits) return
    const number = readBox(text)
    if (number === null || (number !== undefined && clampNumber(number, range) === number)) change(number)
  }
  const settle = () => {
    const number = draft === undefined ? undefined : readBox(draft)
    if (number !== undefined) change(number === null ? null : clampNumber(number, range))
    else if (draft !== undefined) {
      // Its beginning was a number, but none that was meant.
      change(before)
      toast.error(explainMistyped(draft, 'number'))
    }
    setDraft(undefined)
  }
  const go = (steps: number) => {
    const from = (draft === undefined ? undefined : readBox(draft)) ?? value ?? clampNumber(0, range)
    change(stepNumber(from, steps, range))
    setDraft(undefined)
  }
  const pressKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter') settle()
    const steps = keySteps[event.key]
    if (steps === undefined) return
    event.preventDefault()
    go(event.shiftKey && Math.abs(steps) === 1 ? steps * 10 : steps)
  }

  return (
    <span
      className={cx(
        'group relative flex items-center font-mono text-sm',
        disabled && 'opacity-45',
        className ?? 'w-28',
      )}
    >
      <input
        role="spinbutton"
        inputMode="decimal"
        autoComplete="off"
        aria-valuenow={value ?? undefined}
        aria-valuemin={min}
        aria-valuemax={max}
        disabled={disabled}
        value={draft ?? (value === null ? '' : writeNumber(value))}
        onChange={(event) => type(event.target.value)}
        onBlur={settle}
        onKeyDown={pressKey}
        className={cx(
          textBox.standard,
          'h-7 w-full min-w-0 pr-5.75 pl-2 text-right tabular-nums disabled:opacity-100',
        )}
        {...useFieldAria()}
        {...rest}
      />
      <span className="absolute inset-y-px right-px grid w-4.5 overflow-hidden rounded-r-[5px] text-muted">
        {[
          { name: 'Increase', icon: ChevronUp, steps: 1 },
          { name: 'Decrease', icon: ChevronDown, steps: -1 },
        ].map(({ name, icon: Icon, steps }) => (
          <button
            key={name}
            type="button"
            tabIndex={-1}
            aria-label={name}
            disabled={disabled}
            // The press leaves the focus in the field.
            onMouseDown={(event) => event.preventDefault()}
            onClick={() => go(steps)}
            className="grid place-items-center transition-colors enabled:hover:bg-hover enabled:hover:text-strong enabled:active:bg-pick"
          >
            <Icon className="size-2.5" />
          </button>
        ))}
      </span>
    </span>
  )
}
