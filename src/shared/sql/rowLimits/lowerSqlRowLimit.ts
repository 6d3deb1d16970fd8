import type { SqlDialect } from '@/shared/data/sqlDialect'
import { applySqlRowLimit } from './applySqlRowLimit'
import { detectSqlRowLimit } from './findTopLevelLimitClause'

/** Lowers a statement's own limit to a cap. A smaller limit stays, as it may mean "the latest month". */
export const lowerSqlRowLimit = (sql: string, cap: number, dialect: SqlDialect): string =>
  cap > 0 && (detectSqlRowLimit(sql, dialect) ?? 0) > cap ? applySqlRowLimit(sql, cap, dialect).sql : sql
