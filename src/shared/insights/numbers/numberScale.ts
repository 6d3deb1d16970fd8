import { clamp } from '@/shared/clamp'
import { MAX_DECIMALS } from './numberFormats'

/** How the numbers of one axis are written: settled once, so that its ticks, labels and tooltips agree. */
export interface NumberScale {
  /** Whether a percent value of 0.5 is a half or half a percent. */
  isFraction: boolean
  /** Whether thousands may be written as "12.5K". */
  isShort: boolean
  /** As many as tell its steps apart. */
  decimals: number
}

/** A larger value of the percent style is a percentage already. */
export const LARGEST_FRACTION = 2
const SHORT_FROM = 10_000
/** A short number has one decimal: what differs by less would look the same. */
const LEAST_SPREAD = 1 / 50
/** What differs by less, as a share of the number, differs by a rounding error. */
const ROUNDING = 1e-9

/** The decimals up to a number's second digit. */
export const countDecimals = (magnitude: number): number =>
  magnitude > 0 ? clamp(1 - Math.floor(Math.log10(magnitude)), 0, MAX_DECIMALS) : 0

export interface Extent {
  min: number
  max: number
}

/** The extent includes zero if the axis does. `name` is the field's: "Growth %" holds percentages. */
export const fitNumberScale = ({ min, max }: Extent, name = ''): NumberScale => {
  const largest = Math.max(Math.abs(min), Math.abs(max))
  const spread = max - min
  return {
    isFraction: largest <= LARGEST_FRACTION && !name.trimEnd().endsWith('%'),
    isShort: largest >= SHORT_FROM && spread >= largest * LEAST_SPREAD,
    decimals: countDecimals(spread > largest * ROUNDING ? spread : largest),
  }
}

const widen = ({ min, max }: Extent, values: Iterable<number | null>): Extent => {
  for (const value of values) {
    if (value === null || !Number.isFinite(value)) continue
    min = Math.min(min, value)
    max = Math.max(max, value)
  }
  return { min, max }
}

/** Without any value, `min` is larger than `max`. */
export const measureRange = (values: Iterable<number | null>): Extent =>
  widen({ min: Infinity, max: -Infinity }, values)

/** From zero to the furthest values on either side of it. */
export const measureExtent = (values: Iterable<number | null>): Extent => widen({ min: 0, max: 0 }, values)
