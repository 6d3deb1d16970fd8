import { useFieldAria } from './fieldAria'
import { useRadios } from './useRadios'

interface ColorSwatchesProps {
  'aria-label'?: string
  /** Any CSS colour with the name it is called by. */
  colors: readonly { value: string; label: string }[]
  value: string
  onChange: (value: string) => void
}

/** A row of colours, one of them chosen. */
export const ColorSwatches = ({ colors, value, onChange, ...rest }: ColorSwatchesProps) => {
  const radio = useRadios(value, onChange)
  return (
    <div role="radiogroup" className="-mx-0.5 flex flex-wrap" {...useFieldAria()} {...rest}>
      {colors.map((color) => (
        <label key={color.value} title={color.label} className="relative grid size-5 place-items-center">
          <input
            {...radio(color.value)}
            aria-label={color.label}
            className="peer absolute inset-0 appearance-none rounded-md border-[1.5px] border-transparent transition-colors checked:border-strong"
          />
          <span
            style={{ background: color.value }}
            className="pointer-events-none size-4 rounded-sm transition-[scale] peer-checked:scale-[0.7] peer-hover:not-peer-checked:scale-110"
          />
        </label>
      ))}
    </div>
  )
}
