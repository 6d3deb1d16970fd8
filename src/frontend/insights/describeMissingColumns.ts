import { findMissingFields } from '@/frontend/insights/studio/shelves/shelfBindings'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'

/** Names missing columns: a visual draws them as if all their values were blank. */
export const describeMissingColumns = (
  drawn: VisualSettings & Pick<InsightRecord, 'filters'>,
  dataset: Pick<InsightDataset, 'columns'> | null | undefined,
): string | undefined => {
  try {
    if (!dataset?.columns.length || isMultiMetricScorecard(drawn)) return undefined
    const missing = findMissingFields(drawn, dataset.columns)
    return missing.length > 0 ? `No longer among the columns: ${missing.join(', ')}` : undefined
  } catch {
    // A damaged file may hold anything. Only its own visual may fail, not the dashboard or an export.
    return undefined
  }
}
