import { isRecord } from './isRecord'

/** Anything but a text counts as empty. */
export const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/** A stored time stays as it was written. */
export const timeOr = (value: unknown, fallback: string): string =>
  typeof value === 'string' && value ? value : fallback

export const booleanOr = (value: unknown, fallback: boolean): boolean =>
  typeof value === 'boolean' ? value : fallback

export const oneOf = <T>(values: readonly T[], value: unknown, fallback: T): T =>
  values.find((known) => known === value) ?? fallback

/**
 * For an object that was written as a `T`, perhaps by hand or by another version: any member may be missing,
 * and those that matter are examined one by one. The others are taken at their word.
 */
export const isStored = <T extends object>(value: unknown): value is Partial<T> => isRecord(value)

export const withoutAbsent = <T extends object>(record: T): T => {
  const copy = { ...record }
  for (const key in copy) if (copy[key] === undefined) delete copy[key]
  return copy
}

/** Each member of a stored record is read by itself. What reads as nothing is left out. */
export const readMembers = <T>(
  stored: unknown,
  read: (raw: unknown, name: string) => T | null | undefined,
): Record<string, T> =>
  Object.fromEntries(
    Object.entries(isRecord(stored) ? stored : {}).flatMap(([name, raw]) => {
      const member = read(raw, name)
      return member === null || member === undefined ? [] : [[name, member] as const]
    }),
  )
