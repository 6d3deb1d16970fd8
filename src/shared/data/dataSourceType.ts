/**
 * Names the kinds of data source and splits them into files and servers. The types are derived
 * from the lists, so a new kind is entered in a list and not in a type.
 */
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

/** These keep their data in one file; the others are servers. */
const FILE_BASED_DATA_SOURCE_TYPES = ['sqlite', 'csv', 'excel', 'access'] as const satisfies DataSourceType[]

export type FileBasedDataSourceType = (typeof FILE_BASED_DATA_SOURCE_TYPES)[number]

export const isFileBasedDataSource = (type: DataSourceType): type is FileBasedDataSourceType =>
  FILE_BASED_DATA_SOURCE_TYPES.some((fileBased) => fileBased === type)

/**
 * A server type added to the list above doesn't compile until it has a port here.
 */
export const DEFAULT_PORTS: Record<Exclude<DataSourceType, FileBasedDataSourceType>, number> = {
  sqlserver: 1433,
  postgres: 5432,
  mysql: 3306,
  oracle: 1521,
}
