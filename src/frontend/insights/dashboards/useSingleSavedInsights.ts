import { useShallow } from 'zustand/react/shallow'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'

/** Those that can become a tile. */
export const useSingleSavedInsights = (): InsightRecord[] =>
  useInsightsStore(
    useShallow(({ savedInsights }) => savedInsights.filter(({ visualType }) => visualType !== 'dashboard')),
  )
