import { countOf } from '@/shared/counts'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { InsightSource } from '@/shared/insights/insightSource'

/** Blank SQL stands for a source that is still to be chosen. */
export const hasOwnRows = (source: InsightSource): boolean =>
  source.kind !== 'sql' || source.sql.trim() !== ''

/** Says what an insight without rows of its own is made from. */
export const describeMetrics = ({ scorecardConfig }: InsightRecord): string =>
  scorecardConfig?.metrics?.length ? countOf(scorecardConfig.metrics.length, 'metric') : 'No data source yet'
