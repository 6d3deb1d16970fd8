import type { InsightSource } from '@/shared/insights/insightSource'
import { normalizeRowLimit } from '@/shared/sql/rowLimits/rowLimit'

/** The source's own limit, else the one the user prefers. 0 means all rows. */
export const getSourceRowLimit = ({ maxRows }: InsightSource, preferredLimit: number): number =>
  normalizeRowLimit(maxRows ?? preferredLimit)
