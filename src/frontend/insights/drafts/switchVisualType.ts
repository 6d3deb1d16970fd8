import { findVisual } from '@/frontend/insights/insightVisuals'
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { InsightVisualType } from '@/shared/insights/visualType'

/** Scatter charts plot single rows. Elsewhere such a measure would show its first row as the total. */
const withTotals = ({ encoding, ...draft }: InsightRecord): InsightRecord => {
  const y = encoding.y.map(
    (item): ShelfItem => (item.aggregation === 'NONE' ? { ...item, aggregation: 'SUM' } : item),
  )
  return { ...draft, encoding: { ...encoding, y } }
}

/** Shelves and settings in the shape that the visual needs. None is dropped, so that switching back finds them. */
export const switchVisualType = (
  draft: InsightRecord,
  visualType: InsightVisualType,
  context: VisualContext,
): InsightRecord => {
  const from = draft.visualType === 'scatter' && visualType !== 'scatter' ? withTotals(draft) : draft
  return { ...from, ...findVisual(visualType)?.adapt?.(from, context), visualType }
}
