import { clamp } from '@/shared/clamp'
import { numberSigns } from '@/shared/numberSigns'

export interface NumberRange {
  min?: number
  max?: number
  /** The distance from one press of an arrow to the next; 1 unless given. */
  step?: number
}

export const clampNumber = (value: number, { min = -Infinity, max = Infinity }: NumberRange) =>
  clamp(value, min, max)

const decimals = (step: number) => `${step}`.split('.')[1]?.length ?? 0

/** Goes `steps` steps up or down along the multiples of the step, so that 7 goes to 10 by fives. */
export const stepNumber = (value: number, steps: number, range: NumberRange) => {
  const { step = 1 } = range
  // 0.3 / 0.1 is a little less than 3.
  const at = Number((value / step).toFixed(6))
  const next = (steps > 0 ? Math.floor(at) : Math.ceil(at)) + steps
  return clampNumber(Number((next * step).toFixed(decimals(step))), range)
}

/** A number as a field shows it: like all others in the window, but without marks between thousands. */
export const shownNumber = (value: number, locale?: string) =>
  `${value}`.replace('.', numberSigns(locale).decimal)

const readPlain = (text: string) => {
  // A comma stands only before groups of three: "7,25" is not 725.
  const isNumber = /^[-+]?((\d+|\d{1,3}(,\d{3})+)\.?\d*|\.\d+)$/.test(text)
  return isNumber ? Number(text.replaceAll(',', '')) : undefined
}

/**
 * What was typed: a number, null for nothing, undefined for what is no number. "1.200" is twelve hundred where the
 * window writes it like that, and "0.5" is a half everywhere.
 */
export const typedNumber = (text: string, locale?: string) => {
  const bare = text.replace(/[\s_'’]/g, '')
  if (bare === '') return null
  const { group, decimal } = numberSigns(locale)
  const plain = Array.from(bare, (sign) => (sign === decimal ? '.' : sign === group ? ',' : sign)).join('')
  return readPlain(plain) ?? readPlain(bare)
}
