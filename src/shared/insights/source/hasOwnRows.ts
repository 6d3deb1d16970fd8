import type { InsightSource } from '@/shared/insights/insightSource'

/** Blank SQL stands for a source that is still to be chosen. */
export const hasOwnRows = (source: InsightSource): boolean =>
  source.kind !== 'sql' || source.sql.trim() !== ''
