import type { RowValues } from '@/shared/data/cellValue'
import type { ResultColumn } from '@/shared/data/queryResult'
import type { GridNumberOptions } from '@/shared/grid/numbers/gridNumberOptions'
import { isDateSqlType, isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { type CellReader, cellReader } from '@/shared/grid/rows/cellText'
import { ISO_DAY_RE } from '@/shared/insights/engine/values/writtenDays'

/** A column as a grid is given it. */
export type NamedColumn = Pick<ResultColumn, 'name' | 'dataType'> & GridNumberOptions

export interface GridColumn extends NamedColumn {
  read: CellReader
  /** Its head stands above figures. */
  isNumeric: boolean
  holdsDays: boolean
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
    const first = asked.map(read).find((value) => value !== null && value !== undefined)
    return {
      ...column,
      read,
      isNumeric: typeof first === 'number' || isNumericSqlType(column.dataType),
      holdsDays: first === undefined ? isDateSqlType(column.dataType) : ISO_DAY_RE.test(String(first)),
      hasStatusPills,
    }
  })
}
