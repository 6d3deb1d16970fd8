import { Check } from 'lucide-react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'
import { useRadios } from './useRadios'

interface ColorSwatchesProps {
  'aria-label'?: string
  /** Any CSS colour with the name it is called by. */
  colors: readonly { value: string; label: string }[]
  value: string
  onChange: (value: string) => void
  /** Dots with a ring and a tick for the chosen one, for a handful of colours. */
  round?: boolean
}

/** A row of colours, one of them chosen. */
export const ColorSwatches = ({ colors, value, onChange, round, ...rest }: ColorSwatchesProps) => {
  const radio = useRadios(value, onChange)
  return (
    <div role="radiogroup" className="-mx-0.5 flex flex-wrap" {...useFieldAria()} {...rest}>
      {colors.map((color) => (
        <label
          key={color.value}
          title={color.label}
          className={cx(
            'relative grid place-items-center has-disabled:opacity-45',
            round ? 'size-6.5' : 'size-5',
          )}
        >
          <input
            {...radio(color.value)}
            aria-label={color.label}
            className={cx(
              'peer absolute inset-0 appearance-none border-[1.5px] border-transparent transition-colors',
              round ? 'rounded-full checked:border-accent' : 'rounded-md checked:border-strong',
            )}
          />
          <span
            style={{ background: color.value }}
            className={cx(
              'pointer-events-none transition-[scale] peer-enabled:peer-hover:not-peer-checked:scale-110',
              round
                ? 'size-4.5 rounded-full inset-ring inset-ring-strong/20'
                : 'size-4 rounded-sm peer-checked:scale-[0.7]',
            )}
          />
          {round && color.value === value && (
            <Check
              // Black on a light colour, white on a dark one.
              style={{ color: `oklch(from ${color.value} clamp(0, (0.65 - l) * 1000, 1) 0 0)` }}
              className="pointer-events-none absolute size-3 stroke-3"
            />
          )}
        </label>
      ))}
    </div>
  )
}
