import type { FileFilter } from '@/bridge/shell'

const NAMES: Partial<Record<string, string>> = {
  xlsx: 'Excel Workbook',
  csv: 'CSV (Comma-Separated Values)',
  json: 'JSON File',
  sql: 'SQL Script',
}

/** None for a format that isn't one of a result's. */
export const getExportDialogFilters = (format: string): FileFilter[] => {
  const name = NAMES[format]
  return name ? [{ name: `${name} (*.${format})`, extensions: [format] }] : []
}
