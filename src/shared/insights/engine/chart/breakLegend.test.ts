/*
 * Checks how widths break into lines where 100 fit: 50 and 50 just share one, while 200 still gets
 * its own.
 */
import { expect, test } from 'vitest'
import { breakLegend } from './breakLegend'

test.each([
  [[], []],
  [[50, 50], [[50, 50]]],
  [
    [50, 51, 49, 1],
    [[50], [51, 49], [1]],
  ],
  [
    [200, 10],
    [[200], [10]],
  ],
])('a legend of entries %j wide breaks into %j where 100 fit', (widths, lines) => {
  const entries = widths.map((width) => ({ width }))
  expect(breakLegend(entries, 100).map((line) => line.map(({ width }) => width))).toEqual(lines)
})
