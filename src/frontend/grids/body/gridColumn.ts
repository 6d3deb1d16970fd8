import type { CellValue, RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { type CellReader, cellReader } from '@/shared/grid/rows/cellText'

/** A column as a grid is given it. */
export type NamedColumn = Pick<ResultColumn, 'name' | 'dataType'> & GridNumberOptions

export interface GridColumn extends NamedColumn {
  read: CellReader
  /** Its head stands above figures. */
  isNumeric: boolean
  /** The first value that isn't empty, which shows how the others are written. */
  sample: CellValue | undefined
  /** Words such as "Paid" are drawn as pills. */
  hasStatusPills: boolean
}

/** Expressions often come without a type: then the first rows tell. */
const ROWS_ASKED = 20

export const describeColumns = <Column extends NamedColumn>(
  columns: readonly Column[],
  rows: RowValues[],
  { hasStatusPills = false } = {},
): (Column & GridColumn)[] => {
  const asked = rows.slice(0, ROWS_ASKED)
  return columns.map((column) => {
    const read = cellReader(column.name)
    const sample = asked.map(read).find((value) => value !== null && value !== undefined)
    return {
      ...column,
      read,
      isNumeric: typeof sample === 'number' || isNumericSqlType(column.dataType),
      sample,
      hasStatusPills,
    }
  })
}
