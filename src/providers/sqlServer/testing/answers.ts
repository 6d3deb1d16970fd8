/*
 * Builds answer parts for scripted replies; each row lists its values in the order of the types'
 * keys.
 */
import type { AnswerPart } from './tdsTokens'
import type { TDS_TYPES } from './tdsTypes'

export const rowsOf = (types: Record<string, keyof typeof TDS_TYPES>, ...rows: unknown[][]): AnswerPart => ({
  kind: 'rows',
  columns: Object.entries(types).map(([name, type]) => ({ name, type })),
  rows,
})

export const changed = (count: number): AnswerPart => ({ kind: 'change', count })
