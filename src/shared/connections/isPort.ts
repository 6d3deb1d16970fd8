/**
 * Accepts whole numbers from 1 to 65535; 0, 1.5, NaN and the text "5432" fail.
 */
export const isPort = (value: unknown): value is number =>
  typeof value === 'number' && Number.isInteger(value) && value >= 1 && value <= 65_535
