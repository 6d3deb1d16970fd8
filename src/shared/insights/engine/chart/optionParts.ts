import { isRecord } from '@/shared/isRecord'

/** An option of the charting library, or one part of it. */
export type Part = Record<string, unknown>

/** An option holds one part, or a list of them. */
export const changeParts = (parts: unknown, change: (part: Part) => Part): unknown => {
  if (Array.isArray(parts)) return parts.map((part) => changeParts(part, change))
  return isRecord(parts) ? change(parts) : parts
}
