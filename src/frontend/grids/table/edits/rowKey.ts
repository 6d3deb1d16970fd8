import type { RowValues } from '@/shared/data/cellValue'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'

export const primaryKeyColumnsOf = ({ columns }: CatalogTable): string[] =>
  columns.filter(({ isPrimaryKey }) => isPrimaryKey).map(({ name }) => name)

/** A key column that the row lacks is left out, so that the back end refuses instead of looking for NULL. */
export const keyOfRow = (table: CatalogTable, row: RowValues): RowValues =>
  Object.fromEntries(
    primaryKeyColumnsOf(table).flatMap((name) => {
      const value = cellReader(name)(row)
      return value === undefined ? [] : [[name, value]]
    }),
  )

export const hasKey = (row: RowValues, key: RowValues): boolean =>
  Object.entries(key).every(([name, value]) => row[name] === value)

/** "order_id = 7, line_no = 2" */
export const formatRowKeySummary = (key: RowValues): string =>
  Object.entries(key)
    .map(([name, value]) => `${name} = ${formatCellRawText(value)}`)
    .join(', ')
