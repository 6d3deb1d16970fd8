import type { InsightDefinition } from '@/shared/insights/insightDefinition'
import type { VisualType } from '@/shared/insights/visualType'

/** What an insight or a tile shows, as far as its shelves tell. */
export interface Shelves extends Pick<InsightDefinition, 'encoding' | 'mapConfig' | 'scorecardConfig'> {
  visualType: VisualType
}

/**
 * Whether an insight or a tile still waits for the visual that its first rows give it. KPI cards are excepted: without
 * fields they count the rows.
 */
export const hasNoFields = ({
  visualType,
  encoding: { x, y },
  mapConfig,
  scorecardConfig,
}: Shelves): boolean => visualType !== 'kpi' && !x && y.length === 0 && !mapConfig && !scorecardConfig
