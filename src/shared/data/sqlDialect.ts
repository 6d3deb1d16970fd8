/** CSV, Excel and Access files and federation sessions speak `duckdb`. */
export type SqlDialect = 'tsql' | 'postgres' | 'mysql' | 'oracle' | 'sqlite' | 'duckdb'

export const DIALECT_DISPLAY_LABELS: Record<SqlDialect, string> = {
  tsql: 'SQL Server · T-SQL',
  postgres: 'PostgreSQL',
  mysql: 'MySQL / MariaDB',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  duckdb: 'Local File · DuckDB',
}
