/*
 * Gives each result column a reader for its cells and a flag for figures, which takes a look at
 * the rows as well as at the declared type.
 */
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { isNumericSqlType } from '@/shared/grid/numbers/sqlTypes'
import { type CellReader, cellReader } from '@/shared/grid/rows/cellText'

export interface ResultsColumn extends ResultColumn {
  read: CellReader
  /** Its head stands above figures. */
  isNumeric: boolean
}

/** Expressions often come without a type: then the first rows tell. */
const ROWS_ASKED = 20

export const describeColumns = ({ columns, rows }: Pick<ResultSet, 'columns' | 'rows'>): ResultsColumn[] => {
  const asked = rows.slice(0, ROWS_ASKED)
  return columns.map((column) => {
    const read = cellReader(column.name)
    // Nulls are passed over, so null, null, 7 makes a numeric column whatever its type says. The
    // type decides only when the asked rows hold no value, as in an empty result.
    const first = asked.map(read).find((value) => value !== null && value !== undefined)
    return {
      ...column,
      read,
      isNumeric: typeof first === 'number' || (first === undefined && isNumericSqlType(column.dataType)),
    }
  })
}
