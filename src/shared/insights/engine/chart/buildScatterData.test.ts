/*
 * Checks which rows become points, how these are grouped by colour, and which fields serve as axes
 * when none is given for x.
 */
import { expect, test } from 'vitest'
import { buildScatterData } from './buildScatterData'

const rows = [
  { price: 10, sold: 1200, margin: 0.2, segment: 'SMB' },
  { price: 12, sold: null, margin: 0.4, segment: 'SMB' },
  { price: 20, sold: 300, margin: null, segment: '' },
  { price: 30, sold: 100, margin: 0.5, segment: 'SMB' },
]

test('each row with both numbers is a point, in the series of its colour', () => {
  const data = buildScatterData(rows, {
    x: { field: 'price' },
    y: [{ field: 'sold', alias: 'Sold' }],
    size: { field: 'margin' },
    color: { field: 'segment' },
    tooltip: [{ field: 'constructor' }],
  })
  // The second row has no `sold`, so its margin of 0.4 isn't used; the third lacks only a size and
  // stays a point.
  expect(data).toMatchObject({ xLabel: 'price', yLabel: 'Sold', minSize: 0.2, maxSize: 0.5, pointCount: 3 })
  expect(data.series.map(({ name, points }) => [name, points.map(({ x, y, size }) => [x, y, size])])).toEqual(
    [
      [
        'SMB',
        [
          [10, 1200, 0.2],
          [30, 100, 0.5],
        ],
      ],
      ['(Blank)', [[20, 300, undefined]]],
    ],
  )
  // No row has this field, so the lookup must not find the `constructor` that objects inherit.
  expect(data.series[0]?.points[0]?.tooltipValues?.get('constructor')).toBeUndefined()
})

// All four rows have a price, but only three have both numbers.
test.each([
  ['two measures against each other', [{ field: 'price' }, { field: 'sold' }], ['price', 'sold', 3]],
  ['a single one against itself', [{ field: 'price' }], ['price', 'price', 4]],
  ['nothing without a measure', [], ['X', 'Y', 0]],
])('without an x: %s', (_, y, expected) => {
  const { xLabel, yLabel, pointCount } = buildScatterData(rows, { y })
  expect([xLabel, yLabel, pointCount]).toEqual(expected)
})
