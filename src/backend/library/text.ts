/** What is no text counts as empty. */
export const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/** A stored time stays as it was written. */
export const timeOr = (value: unknown, fallback: string): string =>
  typeof value === 'string' && value ? value : fallback
