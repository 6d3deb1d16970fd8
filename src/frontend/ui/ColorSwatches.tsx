import { Check } from 'lucide-react'
import { useFieldAria } from './fieldAria'
import { useRadios } from './useRadios'

interface ColorSwatchesProps {
  'aria-label'?: string
  /** Any CSS colour with the name it is called by. */
  colors: readonly { value: string; label: string }[]
  value: string
  onChange: (value: string) => void
}

/** A row of coloured dots; the chosen one has a ring and a tick. */
export const ColorSwatches = ({ colors, value, onChange, ...rest }: ColorSwatchesProps) => {
  const radio = useRadios(value, onChange)
  return (
    <div role="radiogroup" className="-mx-0.5 flex flex-wrap" {...useFieldAria()} {...rest}>
      {colors.map((color) => (
        <label
          key={color.value}
          title={color.label}
          className="relative grid size-6.5 place-items-center has-disabled:opacity-45"
        >
          <input
            {...radio(color.value)}
            aria-label={color.label}
            className="peer absolute inset-0 appearance-none rounded-full border-[1.5px] border-transparent transition-colors checked:border-accent"
          />
          <span
            style={{ background: color.value }}
            className="pointer-events-none size-4.5 rounded-full inset-ring inset-ring-strong/20 transition-[scale] peer-enabled:peer-hover:not-peer-checked:scale-110"
          />
          {color.value === value && (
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
