import { findVisual } from '@/frontend/insights/insightVisuals'
import type { VisualContext } from '@/frontend/insights/visuals/visual'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { buildFirstVisual } from './buildFirstVisual'
import { tryVisualType } from './tryVisualType'

/**
 * The draft with its first visual, now that there are rows. `opened` is the draft as it was when the load began:
 * a name or a kind of visual that the user has chosen since then stays.
 */
export const shapeByFirstRows = (
  draft: InsightRecord,
  opened: InsightRecord,
  rows: RowValues[],
  context: VisualContext,
): ReturnType<typeof tryVisualType> => {
  const isKept = findVisual(opened.visualType)?.starter !== undefined
  const { title, ...visual } = buildFirstVisual(opened.source, rows, context, opened)
  const isNamed = isKept || (opened.source.kind !== 'table' && opened.name !== '')
  const isSaved = draft.id !== opened.id
  const name = isNamed || isSaved || draft.name !== opened.name ? draft.name : title
  const settings = { decompConfig: undefined, calendarConfig: undefined, scorecardConfig: undefined }
  const shaped = { ...draft, mapConfig: undefined, ...settings, ...visual, name }
  const { visualType } = draft
  return visualType === opened.visualType || visualType === 'dashboard'
    ? { draft: shaped, tried: null }
    : tryVisualType(shaped, null, visualType, context)
}
