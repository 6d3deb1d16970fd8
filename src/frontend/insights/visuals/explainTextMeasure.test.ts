/*
 * Runs a table of visuals and measures against two rows of mixed cells and checks the sentence
 * that explains an empty visual, or its absence. The field list marks only Day as a date, so its
 * cells are reported as dates and those of City as text.
 */
import { expect, test } from 'vitest'
import type { Aggregation } from '@/shared/insights/aggregation'
import { fieldOf } from '@/shared/insights/testing/testFields'
import type { VisualType } from '@/shared/insights/visualType'
import { explainTextMeasure } from './explainTextMeasure'

const ROWS = [
  { City: null, Price: '-', Day: '2024-03-05', Flag: true, Gap: null },
  { City: 'Rome', Price: '$5.00', Day: null, Flag: false, Gap: null },
]

test.each<[VisualType, [field: string, aggregation?: Aggregation][], string | undefined]>([
  ['bar', [['City']], 'City holds text: nothing to sum'],
  ['kpi', [['Day', 'MAX']], 'Day holds dates: nothing to sum'],
  ['bar', [['City'], ['Price']], undefined],
  ['pivot_grid', [['City'], ['Price']], 'City holds text: nothing to sum'],
  ['bar', [['City', 'COUNT']], undefined],
  ['bar', [['Price']], undefined],
  ['bar', [['Gap']], undefined],
  ['bar', [['Flag']], undefined],
  ['geo_points', [['City']], undefined],
  ['bar', [], undefined],
])('a %s of %j: %s', (visualType, measures, problem) => {
  // Leaves the key out where a case names no aggregation, so that the default of SUM applies.
  const y = measures.map(([field, aggregation]) => ({ field, ...(aggregation && { aggregation }) }))
  expect(explainTextMeasure({ visualType, encoding: { y } }, ROWS, [fieldOf('Day', 'date')])).toBe(problem)
})
