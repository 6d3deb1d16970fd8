/*
 * Gives each SQL dialect its badge text; the Record type demands every entry.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'

export const DIALECT_BADGE_LABELS: Record<SqlDialect, string> = {
  tsql: 'T-SQL',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  duckdb: 'DuckDB',
}
