export type DataSourceType =
  'sqlserver' | 'postgres' | 'mysql' | 'sqlite' | 'csv' | 'excel' | 'oracle' | 'access'

/** These keep their data in one file; the others are servers. */
const FILE_BASED_DATA_SOURCE_TYPES = ['sqlite', 'csv', 'excel', 'access'] as const satisfies DataSourceType[]

export type FileBasedDataSourceType = (typeof FILE_BASED_DATA_SOURCE_TYPES)[number]

export const isFileBasedDataSource = (type: DataSourceType): type is FileBasedDataSourceType =>
  FILE_BASED_DATA_SOURCE_TYPES.some((fileBased) => fileBased === type)
