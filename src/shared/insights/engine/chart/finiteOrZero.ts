/**
 * Replaces null, undefined, NaN and both infinities with 0.
 */
export const finiteOrZero = (value: number | null | undefined): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : 0
