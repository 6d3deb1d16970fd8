/*
 * Checks the two directions of the grid's geometry: from a point to what lies there, and from a
 * cell to the scroll position that shows it.
 */
import { expect, test } from 'vitest'
import { coordAt } from '@/frontend/worksheets/testing/testWorksheet'
import { type GridLayout, type GridSpot, placeSheetColumns, scrollCoordIntoView, spotAt } from './gridLayout'

/** Two frozen rows, and ten more scrolled under them; column A is half out of sight. */
const layout: GridLayout = {
  columns: placeSheetColumns(4, { 0: 100, 1: 100, 2: 100, 3: 100 }),
  rowCount: 20,
  frozenRows: 2,
  top: 250,
  left: 50,
  width: 244,
  height: 100,
}

// The points sit on both sides of an edge. At x 94 the offset is 94 - 44 + 50 = 100, where column
// B begins; at y 74 the frozen rows end, and (74 - 24 + 250) / 25 gives row index 12.
test.each<[number, number, GridSpot | undefined]>([
  [10, 10, { kind: 'corner' }],
  [94, 10, { kind: 'column', col: 1 }],
  [93, 73, { kind: 'cell', row: 1, col: 0 }],
  [93, 74, { kind: 'cell', row: 12, col: 0 }],
  [10, 173, { kind: 'row', row: 15 }],
  [93, 174, undefined],
  [244, 80, undefined],
])('at %i, %i lies %o', (x, y, spot) => expect(spotAt(layout, x, y)).toEqual(spot))

test.each([
  ['B14', { top: 250, left: 50 }],
  ['A12', { top: 225, left: 0 }],
  ['C17', { top: 275, left: 100 }],
  ['B2', { top: 0, left: 50 }],
])('%s is seen whole at %o', (address, place) =>
  expect(scrollCoordIntoView(layout, coordAt(address))).toEqual(place),
)
