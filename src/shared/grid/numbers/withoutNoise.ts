/** Floats keep fifteen digits of a decimal. What a sum shows beyond them, as in 0.30000000000000004, is noise. */
export const withoutNoise = (value: number): number =>
  Number.isInteger(value) ? value : Number(value.toPrecision(15))
