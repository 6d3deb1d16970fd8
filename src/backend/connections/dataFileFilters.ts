/*
 * Gives a file dialog its two filters for a source type: first the one of that kind, then one that
 * admits every file.
 */
import type { FileFilter } from '@/bridge/shell'

export const ALL_FILES: FileFilter = { name: 'All Files', extensions: ['*'] }

/**
 * Partial, so a type without an entry, such as 'mysql', reads as undefined and gets ANY_DATA_FILE
 * instead.
 */
const FILTERS: Partial<Record<string, FileFilter>> = {
  sqlite: { name: 'SQLite Databases', extensions: ['sqlite', 'sqlite3', 'db', 'db3'] },
  csv: { name: 'CSV / TSV Files', extensions: ['csv', 'tsv'] },
  excel: { name: 'Excel Workbooks', extensions: ['xlsx', 'xlsm'] },
  access: { name: 'Microsoft Access Databases', extensions: ['accdb', 'mdb'] },
}

const ANY_DATA_FILE: FileFilter = {
  name: 'Supported Data Files',
  extensions: ['sqlite', 'sqlite3', 'db', 'xlsx', 'xlsm', 'csv', 'tsv', 'accdb', 'mdb'],
}

/** For the choice of a data file of this source type. */
export const getFileDialogFilters = (sourceType: string | undefined): FileFilter[] => [
  FILTERS[sourceType ?? ''] ?? ANY_DATA_FILE,
  ALL_FILES,
]
