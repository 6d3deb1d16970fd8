/*
 * Explains why a visual has nothing to draw: its measures hold text or dates, which can't be
 * summed. The first measure decides and is the one named in the answer. Visuals that draw all
 * their measures are explained only if the others hold nothing but text as well.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { VisualType } from '@/shared/insights/visualType'
import type { VisualSettings } from './visualPatch'

/** Here a point is worth drawing without its number, or the measures lie elsewhere. */
const NEED_NO_NUMBER = new Set<VisualType>(['geo_points', 'scorecard'])
/**
 * One measure with numbers is enough to fill these, so here the others are checked too.
 */
const DRAW_ALL_MEASURES = new Set<VisualType>(['bar', 'horizontal_bar', 'stacked_bar', 'line', 'area', 'kpi'])

const holdsOnlyText = ({ field, aggregation = 'SUM' }: ShelfItem, rows: RowValues[]): boolean => {
  // Text can be counted, so a count is never the reason.
  if (aggregation === 'COUNT' || aggregation === 'COUNT_DISTINCT') return false
  const read = cellReader(field)
  let hasText = false
  // A single finite number settles it. Blank cells aren't text, so a field of nulls, or no rows at
  // all, gives false.
  for (const row of rows) {
    const cell = read(row)
    if (toFiniteNumber(cell) !== null) return false
    hasText ||= typeof cell === 'string' && !isBlank(cell)
  }
  return hasText
}

/** Why a visual would be empty although it has its measures and its rows. */
export const explainTextMeasure = (
  { visualType, encoding: { y } }: Pick<VisualSettings, 'visualType' | 'encoding'>,
  rows: RowValues[],
  fields: ClassifiedField[],
): string | undefined => {
  if (NEED_NO_NUMBER.has(visualType)) return undefined
  const [first, ...others] = y
  if (!first || !holdsOnlyText(first, rows)) return undefined
  if (DRAW_ALL_MEASURES.has(visualType) && !others.every((item) => holdsOnlyText(item, rows)))
    return undefined
  const isDate = fields.some(({ name, kind }) => name === first.field && kind === 'date')
  return `${first.field} holds ${isDate ? 'dates' : 'text'}: nothing to sum`
}
