import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { buildPivotMatrix } from './buildPivotMatrix'

const rows: RowValues[] = [
  { region: 'West', city: 'Reno', day: '2025-01-05', sales: -40 },
  { region: 'East', city: 'York', day: '2024-03-01', sales: 10 },
  { region: 'East', city: 'Bath', day: '2024-03-09', sales: 30 },
  { region: 'East', city: 'Bath', day: '2024-03-20', sales: 20 },
  { region: 'constructor', city: null, day: '2025-01-06', sales: 1 },
]
const [region, city] = [{ field: 'region' }, { field: 'city' }]
const y = [{ field: 'sales' }]
const linesOf = (encoding: InsightEncoding) =>
  buildPivotMatrix(rows, encoding).rows.map(({ rowValues, cells, rowTotal }) =>
    [rowValues.join('/'), ...cells.map(String), rowTotal].join(' '),
  )

test('without shelves the rows are counted', () => {
  expect(buildPivotMatrix(rows, { y: [] })).toMatchObject({
    rowFieldLabels: ['Total'],
    columnKeys: ['Count'],
    rows: [{ id: 'leaf:All', cells: [5] }],
  })
})

test('a subtotal stands before its leaves and averages their records; an empty cell is not 0', () => {
  const encoding: InsightEncoding = {
    pivotRows: [region, city],
    pivotColumns: [
      { field: 'day', dateBucket: 'year' },
      { field: 'day', dateBucket: 'iso_month' },
    ],
    y: [{ field: 'sales', aggregation: 'AVG' }],
  }
  expect(linesOf(encoding)).toEqual([
    'constructor/Subtotal null 1 1',
    'constructor/(Blank) null 1 1',
    'East/Subtotal 20 null 20',
    'East/Bath 25 null 25',
    'East/York 10 null 10',
    'West/Subtotal null -40 -40',
    'West/Reno null -40 -40',
  ])
  expect(buildPivotMatrix(rows, encoding)).toMatchObject({
    columnKeys: ['2024 / Mar', '2025 / Jan'],
    columnTotals: [20, -19.5],
    grandTotal: 4.2,
    maxCellValue: 40,
  })
})

test.each<[string, Partial<InsightEncoding>, string]>([
  ['by value', { x: region, sortBy: { target: 'y', direction: 'desc' } }, 'East constructor West'],
  ['by label', { x: region, sortBy: { target: 'x', direction: 'desc' } }, 'West East constructor'],
  [
    'by label when a value would tear groups apart',
    {
      xLevels: [region, city],
      sortBy: { target: 'y', direction: 'desc' },
      pivotOptions: { showSubtotals: false },
    },
    'constructor/(Blank) East/Bath East/York West/Reno',
  ],
])('rows are sorted %s', (_, shelves, order) => {
  const labels = linesOf({ y, ...shelves }).map((line) => line.split(' ')[0])
  expect(labels.join(' ')).toBe(order)
})

test('no records make no rows and no columns', () => {
  expect(buildPivotMatrix([], { y: [] })).toMatchObject({ rows: [], columnKeys: [], grandTotal: 0 })
  expect(buildPivotMatrix([], { y }).grandTotal).toBeNull()
})
