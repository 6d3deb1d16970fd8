import type { DataSourceType } from '@/shared/data/dataSourceType'

const LABELS: Record<DataSourceType, string> = {
  sqlserver: 'SQL Server',
  postgres: 'PostgreSQL',
  mysql: 'MySQL',
  oracle: 'Oracle',
  sqlite: 'SQLite',
  excel: 'Excel',
  csv: 'CSV',
  access: 'MS Access',
}

/** The engine in as few words as a row has room for. */
export const formatTypeLabel = (type: DataSourceType): string | undefined => LABELS[type]
