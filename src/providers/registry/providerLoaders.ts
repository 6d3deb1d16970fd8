/*
 * Maps data source types to functions that import a provider's module and construct the provider.
 * The imports at the top are types only and vanish when compiled, so loading this table loads no
 * driver.
 */
import type { DataSourceProvider } from '@/providers/dataSourceProvider'
import type { DataSourceType } from '@/shared/data/dataSourceType'

/**
 * Partial lets a caller pass a table that lacks some types, while the full table below is
 * Required, so a new type without a loader doesn't compile.
 */
export type ProviderLoaders = Readonly<Partial<Record<DataSourceType, () => Promise<DataSourceProvider>>>>

/** Each driver is imported with the first connection of its type, to save time and memory. */
export const PROVIDER_LOADERS: Required<ProviderLoaders> = {
  sqlserver: async () => new (await import('@/providers/sqlServer/sqlServerProvider')).SqlServerProvider(),
  postgres: async () => new (await import('@/providers/postgres/postgresProvider')).PostgresProvider(),
  mysql: async () => new (await import('@/providers/mysql/mysqlProvider')).MysqlProvider(),
  oracle: async () => new (await import('@/providers/oracle/oracleProvider')).OracleProvider(),
  sqlite: async () => new (await import('@/providers/sqlite/sqliteProvider')).SqliteProvider(),
  // Both kinds of local files share one module, and the argument tells the provider which it
  // serves.
  csv: async () => new (await import('@/providers/localFiles/localFilesProvider')).LocalFilesProvider('csv'),
  excel: async () =>
    new (await import('@/providers/localFiles/localFilesProvider')).LocalFilesProvider('excel'),
  access: async () => new (await import('@/providers/access/accessProvider')).AccessProvider(),
}
