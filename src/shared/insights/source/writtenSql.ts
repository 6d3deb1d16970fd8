import type { InsightSource, TableSource } from '@/shared/insights/insightSource'

/** The user's own statement behind a source that isn't a table. */
export const writtenSql = (source: Exclude<InsightSource, TableSource>): string =>
  source.kind === 'saved_query' ? source.sqlSnapshot : source.sql
