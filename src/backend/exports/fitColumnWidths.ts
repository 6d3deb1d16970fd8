/*
 * Measures heading and cell texts in characters to find a width for each column of an export.
 */
import { letOthersIn } from '@/providers/sqlite/letOthersIn'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, plainCellText } from '@/shared/grid/rows/cellText'

const MIN = 10
const MAX = 60

/** As wide as the longest text of each column, within limits. */
export const fitColumnWidths = async (columns: readonly string[], rows: RowValues[]): Promise<number[]> => {
  // The heading sets the starting width: "id" gives 2 + 3 = 5, which the last line raises to 10 if
  // no value is longer.
  const fitted = columns.map((name) => ({ read: cellReader(name), width: name.length + 3 }))
  await letOthersIn(rows, (row) => {
    for (const column of fitted) {
      // A column at the limit can't grow further, so its remaining texts needn't be made.
      if (column.width >= MAX) continue
      const value = column.read(row)
      if (value === null || value === undefined) continue
      column.width = Math.max(column.width, plainCellText(value).length + 2)
    }
  })
  return fitted.map(({ width }) => Math.max(MIN, Math.min(MAX, width)))
}
