import type { Comparison } from '@/shared/comparison'

/** What the text in a column's filter box asks for. */
export type ColumnFilterRule =
  | { kind: 'none' }
  | { kind: 'empty' }
  | { kind: 'filled' }
  | { kind: 'comparison'; operator: Comparison; operand: string }
  | { kind: 'search'; text: string }

const COMPARISON_RE = /^(>=|<=|<>|!=|=|>|<)\s*(\S.*)/s

/** The filter language, which the grid and the SQL written from it both speak. */
export const parseColumnFilter = (filterText: string): ColumnFilterRule => {
  const text = filterText.trim()
  const keyword = text.toLowerCase()
  if (keyword === '') return { kind: 'none' }
  if (keyword === 'is:null' || keyword === '=null') return { kind: 'empty' }
  if (keyword === 'is:notnull' || keyword === '!null') return { kind: 'filled' }
  const [, sign, operand] = COMPARISON_RE.exec(text) ?? []
  if (!sign || !operand) return { kind: 'search', text }
  return { kind: 'comparison', operator: sign === '!=' ? '<>' : (sign as Comparison), operand }
}
