import type { CellValue } from '@/shared/data/cellValue'
import { withoutNoise } from '@/shared/grid/numbers/withoutNoise'
import type { FlatExportDataset } from './insightExport'

const clean = (value: CellValue = null): CellValue =>
  typeof value === 'number' ? withoutNoise(value) : value

/**
 * The table of a visual that computes its figures: a sum of 0.1 and 0.2 has digits that no value had. The cells of
 * a line are in the order of the columns.
 */
export const computedTable = (
  columns: FlatExportDataset['columns'],
  lines: (CellValue | undefined)[][],
): FlatExportDataset => ({
  columns,
  rows: lines.map((cells) => Object.fromEntries(columns.map(({ name }, at) => [name, clean(cells[at])]))),
})

/** Shares and changes need no more. */
export const twoDecimals = (value: number | null): number | null =>
  value === null ? null : Number(value.toFixed(2))
