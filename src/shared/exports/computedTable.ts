import type { RowValues } from '@/shared/data/cellValue'
import { withoutNoise } from '@/shared/grid/numbers/withoutNoise'
import type { FlatExportDataset } from './insightExport'

const cleanRow = (row: RowValues): RowValues =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name,
      typeof value === 'number' ? withoutNoise(value) : value,
    ]),
  )

/** The table of a visual that computes its figures: a sum of 0.1 and 0.2 has digits that no value had. */
export const computedTable = ({ columns, rows }: FlatExportDataset): FlatExportDataset => ({
  columns,
  rows: rows.map(cleanRow),
})
