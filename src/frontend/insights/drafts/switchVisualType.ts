import { findVisual } from '@/frontend/insights/insightVisuals'
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'

/** Shelves and settings in the shape that the visual needs. None is dropped, so that switching back finds them. */
export const switchVisualType = (
  draft: InsightRecord,
  visualType: InsightVisualType,
  context: VisualContext,
): InsightRecord => ({ ...draft, ...findVisual(visualType)?.adapt?.(draft, context), visualType })
