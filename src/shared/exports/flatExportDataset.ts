import type { RowValues } from '@/shared/data/cellValue'

/** The data of a visual as one plain table. */
export interface FlatExportDataset {
  columns: { name: string; dataType: string; nullable?: boolean }[]
  rows: RowValues[]
}
