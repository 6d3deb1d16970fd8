/*
 * Checks what is reported about values that a visual can't draw: a problem if nothing is left to
 * draw, otherwise notes on what is left out. A table runs measures against rows of mixed cells,
 * and a second test covers rows without a date.
 */
import { expect, test } from 'vitest'
import type { Aggregation } from '@/shared/insights/aggregation'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { VisualType } from '@/shared/insights/visualType'
import { findUnshownValues } from './findUnshownValues'

/**
 * Sales has one number and '7,25', which counts as its one text value. The '-' in Price brings no
 * note.
 */
const ROWS = [
  { City: null, Price: '-', Day: '2024-03-05', Sales: 950, Flag: true, Gap: null },
  { City: 'Rome', Price: 5, Day: null, Sales: '7,25', Flag: false, Gap: null },
]
const CITY = 'City holds text: nothing to sum'

// A case without a fourth entry expects no notes. Sales as SUM and as AVG gives the same note
// twice, which is reported once.
test.each<[VisualType, [field: string, aggregation?: Aggregation][], string | undefined, string[]?]>([
  ['bar', [['City']], CITY],
  ['kpi', [['Day', 'MAX']], 'Day holds dates: nothing to sum'],
  ['pivot_grid', [['City'], ['Price']], CITY],
  ['pivot_grid', [['Price'], ['Sales']], undefined, ['Not shown in a pivot: SUM(Sales)']],
  ['bar', [['City'], ['Price']], undefined, [CITY]],
  ['bar', [['Sales'], ['Sales', 'AVG'], ['Price']], undefined, ['Sales: 1 text value left out']],
  ['bar', [['City', 'COUNT']], undefined],
  ['bar', [['Gap']], undefined],
  ['bar', [['Flag']], undefined],
  ['geo_points', [['City']], undefined, [CITY]],
  ['bar', [], undefined],
])('a %s of %j: %s', (visualType, measures, problem, leftOut = []) => {
  const y = measures.map(([field, aggregation]) => ({ field, ...(aggregation && { aggregation }) }))
  expect(findUnshownValues({ visualType, encoding: { y } }, ROWS)).toEqual({ problem, leftOut })
})

test('a line says how many rows have no date, and bars show them', () => {
  const rows = [{ paid: '2024-03-05' }, { paid: null }, { paid: '' }]
  // There is no measure, so the note can only come from the dates.
  const encoding: InsightEncoding = { x: { field: 'paid', dateBucket: 'iso_month' }, y: [] }
  expect(findUnshownValues({ visualType: 'line', encoding }, rows).leftOut).toEqual([
    'paid: 2 rows without a date left out',
  ])
  expect(findUnshownValues({ visualType: 'bar', encoding }, rows).leftOut).toEqual([])
})
