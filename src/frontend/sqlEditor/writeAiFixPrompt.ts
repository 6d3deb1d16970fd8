import type { SqlDialect } from '@/shared/data/sqlDialect'

const dialectNames: Record<SqlDialect, string> = {
  tsql: 'T-SQL (SQL Server)',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle SQL',
  duckdb: 'DuckDB SQL',
  sqlite: 'SQL',
}

/** Linked tables, functions and the text operator of Access. */
const ACCESS_SQL = /\bdbo_\w+|\b(first|last|iif|nz)\s*\(|\s&\s/i

export const writeAiFixPrompt = (title: string, sql: string, dialect: SqlDialect): string => {
  const task = ACCESS_SQL.test(sql)
    ? `convert this MS Access query to valid ${dialectNames[dialect]} using the actual database schema`
    : `fix the query for ${dialectNames[dialect]} using the database schema`
  return `Please take a look at the SQL error in ${title} and ${task}.`
}
