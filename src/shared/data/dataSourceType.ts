export const ALL_DATA_SOURCE_TYPES = [
  'sqlserver',
  'postgres',
  'mysql',
  'sqlite',
  'csv',
  'excel',
  'oracle',
  'access',
] as const

export type DataSourceType = (typeof ALL_DATA_SOURCE_TYPES)[number]
