/*
 * Checks that a chart, a KPI, a pivot, a breakdown and the calendar's day buckets agree on what a
 * count takes in. Each case puts one measure on `y` and compares five results with the same
 * number, so a visual that treats empty cells in its own way fails here.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { bucketByDay } from '@/shared/insights/engine/calendar/bucketByDay'
import { measureRows, resolveMeasureContext } from '@/shared/insights/engine/decomp/decompGroups'
import { buildKpiData } from '@/shared/insights/engine/kpi/buildKpiData'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import { countRows, renameItem } from '@/shared/insights/recognition/countRows'
import type { ShelfItem } from '@/shared/insights/shelfItem'
import { buildChartData } from './buildChartData'

/**
 * Two of the four cells are empty, '' and null, so a count of the column gives 2 and a count of
 * rows 4. The shared `day` puts all four into one bucket.
 */
const rows: RowValues[] = ['2024-03-01', '', null, '2024-03-02'].map((done) => ({ day: '2024-01-01', done }))

test.each<[string, ShelfItem, number]>([
  ['a count of a column leaves out its empty cells', { field: 'done', aggregation: 'COUNT' }, 2],
  ['also under a name', { field: 'done', aggregation: 'COUNT', alias: 'Done' }, 2],
  ['"Count" counts rows', countRows('done'), 4],
  ['also when it is renamed', renameItem(renameItem(countRows('done'), undefined), 'Tasks'), 4],
  ['no column does, too', { field: '__rows__', aggregation: 'COUNT', alias: 'Tasks' }, 4],
])('%s, in every visual', (_, item, count) => {
  const encoding = { x: { field: 'day' }, y: [item] }
  const [day] = bucketByDay(rows, encoding).buckets.values()
  expect([
    buildChartData(rows, encoding).grandTotal,
    buildKpiData(rows, encoding).value,
    buildPivotMatrix(rows, encoding).grandTotal,
    measureRows(rows, resolveMeasureContext(encoding)),
    day?.accumulator.count,
  ]).toEqual([count, count, count, count, count])
})
