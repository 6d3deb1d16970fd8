import type { SqlDialect } from '@/shared/data/sqlDialect'
import { detectSqlRowLimit } from './findTopLevelLimitClause'
import { DEFAULT_ROW_LIMIT, normalizeRowLimit } from './rowLimit'

/** The most rows to fetch: enough for every row that the statement itself asks for. */
export const rowLimitToSend = (
  sql: string,
  tabLimit: number = DEFAULT_ROW_LIMIT,
  dialect?: SqlDialect,
): number =>
  tabLimit === 0 ? 0 : normalizeRowLimit(Math.max(tabLimit, detectSqlRowLimit(sql, dialect) ?? 0))
