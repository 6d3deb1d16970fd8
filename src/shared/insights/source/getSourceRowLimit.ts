import type { InsightSource } from '@/shared/insights/insightSource'
import { DEFAULT_ROW_LIMIT, normalizeRowLimit } from '@/shared/sql/rowLimits/rowLimit'

/** The source's own limit, else the one the user prefers. 0 means all rows. */
export const getSourceRowLimit = ({ maxRows }: InsightSource, preferredLimit: number): number =>
  normalizeRowLimit(maxRows ?? preferredLimit)

/** Whether a table or a saved query may be read whole: nobody has chosen its limit. */
export const isLimitOpen = (source: InsightSource, preferredLimit: number): boolean =>
  (source.kind === 'table' || source.kind === 'saved_query') &&
  !source.isLimitChosen &&
  getSourceRowLimit(source, preferredLimit) === DEFAULT_ROW_LIMIT
