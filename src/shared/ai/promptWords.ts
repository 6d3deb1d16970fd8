import type { SqlDialect } from '@/shared/data/sqlDialect'

/** How a prompt names each dialect. */
export const PROMPT_DIALECT_LABELS: Record<SqlDialect, string> = {
  tsql: 'T-SQL (SQL Server)',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle SQL',
  duckdb: 'DuckDB SQL',
  sqlite: 'SQL',
}

/** Linked tables, functions and the text operator of Access. */
export const looksLikeAccessSql = (sql: string): boolean =>
  /\bdbo_\w+|\b(first|last|iif|nz)\s*\(|\s&\s/i.test(sql)
