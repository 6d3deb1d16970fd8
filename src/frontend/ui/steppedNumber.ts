import { clamp } from '@/shared/clamp'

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
