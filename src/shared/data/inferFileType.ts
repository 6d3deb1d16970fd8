import type { FileBasedDataSourceType } from './dataSourceType'

const endings: Record<FileBasedDataSourceType, RegExp> = {
  excel: /\.xls[xm]$/i,
  csv: /\.[ct]sv$/i,
  access: /\.(accdb|mdb)$/i,
  sqlite: /\.(db|sqlite3?)$/i,
}

const types = ['excel', 'csv', 'access', 'sqlite'] as const

/** The source that reads a data file of this name. */
export const inferFileType = (fileName: string): FileBasedDataSourceType | undefined =>
  types.find((type) => endings[type].test(fileName))
