import type { SqlDialect } from '@/shared/data/sqlDialect'

/** Where the database is one file, every table reports the size of that file as its own. */
export const reportsFileSize = (dialect: SqlDialect): boolean => dialect === 'sqlite' || dialect === 'duckdb'
