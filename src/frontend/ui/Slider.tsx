/*
 * Lays an invisible native range input over a drawn track and thumb. The input takes pointer and
 * keys and reports through `onChange`; the drawn parts follow only from the `value` that the
 * caller passes back. The input must stay before the thumb among its siblings, since the `peer-`
 * classes style the thumb by the state of the input.
 */
import type { ComponentProps } from 'react'
import { cx } from './cx'
import { useFieldAria } from './fieldAria'

interface SliderProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'min' | 'max' | 'type'> {
  value: number
  onChange: (value: number) => void
  min: number
  max: number
  /** Writes the value behind the track: `(value) => `${value}%``. */
  format?: (value: number) => string
}

export const Slider = ({ value, onChange, min, max, format, className, ...rest }: SliderProps) => {
  // With 30 between 20 and 60 this is 10 / 40 = 0.25: the fill is 25% wide, and on a track of 116
  // px the thumb starts at 0.25 * 100 + 1 = 26 px. `|| 1` avoids dividing by zero when both limits
  // are equal.
  const share = (value - min) / (max - min || 1)
  return (
    <span className={cx('flex h-7 min-w-0 items-center gap-2 has-disabled:opacity-45', className)}>
      <span className="relative flex h-4 min-w-16 flex-1 items-center">
        <input
          type="range"
          value={value}
          min={min}
          max={max}
          onChange={(event) => onChange(event.target.valueAsNumber)}
          aria-valuetext={format?.(value)}
          className="peer absolute inset-0 z-1 m-0 w-full opacity-0"
          {...useFieldAria()}
          {...rest}
        />
        <span className="h-1 flex-1 overflow-hidden rounded-full bg-muted/30">
          <span className="block h-full bg-accent" style={{ width: `${share * 100}%` }} />
        </span>
        {/* The browser's own thumb, which takes the pointer, is 16 px wide. */}
        <span
          style={{ left: `calc(${share} * (100% - 16px) + 1px)` }}
          className="absolute size-3.5 rounded-full border-[1.5px] border-accent bg-surface shadow-low transition-[scale] peer-enabled:peer-hover:scale-110 peer-focus-visible:outline-2 peer-focus-visible:outline-accent peer-focus-visible:outline-offset-2 peer-enabled:peer-active:scale-115"
        />
      </span>
      {format && (
        <output className="min-w-9 text-right font-mono text-secondary text-sm tabular-nums">
          {format(value)}
        </output>
      )}
    </span>
  )
}
