import type { DataSourceType } from '@/shared/data/dataSourceType'

/** The engines in one word each, for badges and cards. */
export const ENGINE_LABELS: Record<DataSourceType, string> = {
  sqlserver: 'SQL Server',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  excel: 'Excel',
  csv: 'CSV',
  access: 'Access',
}

/** The engine in running text, where "Access" alone would read as a verb. */
export const formatTypeLabel = (type: DataSourceType): string | undefined =>
  type === 'access' ? 'MS Access' : ENGINE_LABELS[type]
