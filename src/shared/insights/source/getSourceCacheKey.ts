import type { InsightSource } from '@/shared/insights/insightSource'
import { getSourceRowLimit } from './getSourceRowLimit'

/** Sources of one connection with the same key have the same rows, so that one run serves them all. */
export const getSourceCacheKey = (source: InsightSource, preferredLimit: number): string =>
  `${source.kind}:${identify(source)}:${getSourceRowLimit(source, preferredLimit)}${source.isLimitChosen ? '!' : ''}`

const identify = (source: InsightSource): string => {
  if (source.kind === 'table') return source.fullName
  if (source.kind === 'saved_query') return source.savedQueryId
  const sql = source.sql.trim()
  return source.kind === 'sql' && source.resultSetIndex ? `${source.resultSetIndex}:${sql}` : sql
}
