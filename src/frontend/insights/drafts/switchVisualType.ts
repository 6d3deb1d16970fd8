import { findVisual } from '@/frontend/insights/insightVisuals'
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { InsightVisualType } from '@/shared/insights/visualType'

/** Scatter charts plot single rows. Elsewhere such a measure would show its first row as the total. */
const withTotals = (
  { encoding, ...draft }: InsightRecord,
  { classifiedFields }: VisualContext,
): InsightRecord => {
  const y = encoding.y.map((item): ShelfItem => {
    const field = classifiedFields.find(({ name }) => name === item.field)
    return item.aggregation === 'NONE' ? { ...item, aggregation: field?.meaning.adds ?? 'SUM' } : item
  })
  return { ...draft, encoding: { ...encoding, y } }
}

/** Shelves and settings in the shape that the visual needs. None is dropped, so that switching back finds them. */
export const switchVisualType = (
  draft: InsightRecord,
  visualType: InsightVisualType,
  context: VisualContext,
): InsightRecord => {
  const from = draft.visualType === 'scatter' && visualType !== 'scatter' ? withTotals(draft, context) : draft
  return { ...from, ...findVisual(visualType)?.adapt?.(from, context), visualType }
}
