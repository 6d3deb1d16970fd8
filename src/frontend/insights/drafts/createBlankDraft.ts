/*
 * Makes a draft with an empty SQL source and no fields, named and set up by the starter of the
 * chosen visual where it has one.
 */
import { findVisual } from '@/frontend/insights/insightVisuals'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightVisualType } from '@/shared/insights/visualType'
import { newDraft } from './newDraft'

/** An insight whose source is still to be chosen. */
export const createBlankDraft = (connectionId: string, visualType: InsightVisualType): InsightRecord => {
  const starter = findVisual(visualType)?.starter
  // The starter's values are spread last, so an encoding of its own replaces the plain one as a
  // whole.
  return newDraft({
    connectionId,
    name: starter?.blankName ?? 'Untitled Insight',
    visualType,
    source: { kind: 'sql', sql: '', title: 'Select a Data Source' },
    encoding: { y: [], showLegend: true },
    ...starter?.blank(),
  })
}
