import type { SqlDialect } from '@/shared/data/sqlDialect'
import { applySqlRowLimit } from './applySqlRowLimit'
import { detectSqlRowLimit } from './findTopLevelLimitClause'

/** Takes a statement's own limit down to a cap. A smaller one is part of what it means: "the latest month". */
export const lowerSqlRowLimit = (sql: string, cap: number, dialect: SqlDialect): string =>
  cap > 0 && (detectSqlRowLimit(sql, dialect) ?? 0) > cap ? applySqlRowLimit(sql, cap, dialect).sql : sql
