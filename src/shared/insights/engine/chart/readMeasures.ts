/*
 * Turns the items on `y` into measures that can take in rows. `measureReader` settles what a row
 * contributes, and `readMeasure` binds that reader to an accumulator. A caller gets an accumulator
 * from `start` and hands it to `add` row by row; the measure itself holds no running result, so
 * one measure can serve several groups.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import type { Aggregation } from '@/shared/insights/aggregation'
import {
  type AggregateAccumulator,
  createAccumulator,
  updateAccumulator,
} from '@/shared/insights/engine/rows/accumulator'
import { formatShelfLabel } from '@/shared/insights/engine/shelf/formatShelfLabel'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { countRows, isRowCount, ROW_COUNT } from '@/shared/insights/recognition/countRows'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import type { ValueFormat } from '@/shared/insights/valueFormat'

/** A measure of a chart, ready to take in rows. */
export interface Measure {
  name: string
  field: string
  aggregation: Aggregation
  format?: ValueFormat
  start: () => AggregateAccumulator
  add: (accumulator: AggregateAccumulator, row: RowValues) => void
}

/** Reads what a measure takes in of a row. */
export const measureReader = (item: ShelfItem): ((row: RowValues) => unknown) =>
  isRowCount(item) ? () => 1 : cellReader(item.field)

const readMeasure = (item: ShelfItem): Measure => {
  // The label below gets the same default, so an item without an aggregation is named after the
  // sum that is taken.
  const { field, aggregation = 'SUM', format } = item
  const read = measureReader(item)
  return {
    name: formatShelfLabel(item, 'SUM'),
    field,
    aggregation,
    ...(format && { format }),
    start: () => createAccumulator(aggregation === 'COUNT_DISTINCT'),
    add: (accumulator, row) => updateAccumulator(accumulator, read(row)),
  }
}

/** At least one: without measures a chart counts rows. */
export const readMeasures = ({ x, y }: InsightEncoding): [Measure, ...Measure[]] => {
  // With an empty `y`, `first` is undefined and a row count takes its place.
  const [first, ...others] = y.map(readMeasure)
  return first ? [first, ...others] : [readMeasure(countRows(x?.field ?? ROW_COUNT.field))]
}
