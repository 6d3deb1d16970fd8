import type { Aggregation } from './aggregation'
import type { DateBucket } from './dateBucket'
import type { ValueFormat } from './valueFormat'

export interface ShelfItem {
  /** The column's name, or `__rows__` for the row count. */
  field: string
  /** Absent on a measure: `SUM`. */
  aggregation?: Aggregation
  dateBucket?: DateBucket
  alias?: string
  /** A count of rows that was renamed. */
  countsRows?: boolean
  format?: ValueFormat
}
