import type { SqlDialect } from '@/shared/data/sqlDialect'
import { applySqlRowLimit } from './applySqlRowLimit'
import { detectSqlRowLimit } from './findTopLevelLimitClause'
import { DEFAULT_ROW_LIMIT } from './rowLimit'

/**
 * For a drawn query, whose limit the program itself has written: it gives way to the one wanted now; 0 means all
 * rows. A smaller one stays, as it is the user's "top ten".
 */
export const followRowLimit = (sql: string, limit: number, dialect: SqlDialect): string =>
  (detectSqlRowLimit(sql, dialect) ?? 0) >= DEFAULT_ROW_LIMIT
    ? applySqlRowLimit(sql, limit, dialect).sql
    : sql
