import { TextField } from './TextField'

interface ColorFieldProps {
  /** The accessible name of the picker. A Field names the text. */
  pickerLabel: string
  /** The picker's colour, as "#RRGGBB". `value` may be half typed. */
  color: string
  value: string
  onChange: (value: string) => void
}

/** Any colour, picked or typed. */
export const ColorField = ({ pickerLabel, color, value, onChange }: ColorFieldProps) => (
  <span className="flex gap-1.5">
    <input
      type="color"
      aria-label={pickerLabel}
      value={color.toLowerCase()}
      onChange={(event) => onChange(event.target.value.toUpperCase())}
      className="h-7 w-10 shrink-0 appearance-none overflow-hidden rounded-md border border-edge [&::-webkit-color-swatch-wrapper]:p-0 [&::-webkit-color-swatch]:border-none"
    />
    <TextField value={value} onChange={onChange} placeholder="RRGGBB" className="flex-1 font-mono" />
  </span>
)
