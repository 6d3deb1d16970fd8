/*
 * Maps each kind of data source to one SQL dialect; CSV, Excel and Access sources share DuckDB's,
 * and an undefined type stays undefined.
 */
import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { SqlDialect } from '@/shared/data/sqlDialect'

const DIALECTS: Record<DataSourceType, SqlDialect> = {
  sqlserver: 'tsql',
  postgres: 'postgres',
  mysql: 'mysql',
  oracle: 'oracle',
  sqlite: 'sqlite',
  csv: 'duckdb',
  excel: 'duckdb',
  access: 'duckdb',
}

export const inferSqlDialectFromSourceType = (type: DataSourceType | undefined): SqlDialect | undefined =>
  type && DIALECTS[type]
