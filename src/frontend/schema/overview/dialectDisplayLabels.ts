/*
 * Names each SQL dialect for display; the `Record` type makes a missing one a compile error.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'

export const DIALECT_DISPLAY_LABELS: Record<SqlDialect, string> = {
  tsql: 'SQL Server · T-SQL',
  postgres: 'PostgreSQL',
  mysql: 'MySQL / MariaDB',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  duckdb: 'Local File · DuckDB',
}
