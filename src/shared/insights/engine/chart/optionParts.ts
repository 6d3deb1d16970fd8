import { isRecord } from '@/shared/isRecord'

/** An option of the charting library, or one part of it. */
export type Part = Record<string, unknown>

export interface Size {
  width: number
  height: number
}

/** The width of a text in the chart. */
export type MeasureText = (text: string) => number

/** Gives the parts of an option that change with the chart's size. */
export type Fit = (option: Part, size: Size, measure: MeasureText) => Part

/** An option holds one part, or a list of them. */
export const changeParts = (parts: unknown, change: (part: Part) => Part): unknown => {
  if (Array.isArray(parts)) return parts.map((part) => changeParts(part, change))
  return isRecord(parts) ? change(parts) : parts
}

export const listParts = (parts: unknown): Part[] => [parts].flat().filter(isRecord)

/** Without any, a part that says nothing. */
export const firstPart = (parts: unknown): Part => listParts(parts)[0] ?? {}
