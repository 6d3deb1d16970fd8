import { useInsightScope } from '@/frontend/insights/insightScope'
import type { InsightRecord } from '@/shared/insights/insightRecord'

/** The saved insights that can become a tile. */
export const useSingleSavedInsights = (): InsightRecord[] =>
  useInsightScope().savedInsights.filter(({ visualType }) => visualType !== 'dashboard')
