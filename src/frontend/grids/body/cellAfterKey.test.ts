/*
 * Tries keys from one cell in a grid of 10 rows and 4 columns. With 6 rows on a page, PageUp
 * reaches -1 and PageDown 11, so both also test the stop at the edge.
 */
import { expect, test } from 'vitest'
import { cellAfterKey } from './cellAfterKey'
import { displayedPosition } from './rowPlaces'

test.each([
  ['ArrowDown', '6 2'],
  ['ArrowRight', '5 3'],
  ['PageUp', '0 2'],
  ['PageDown', '9 2'],
  ['Home', '5 0'],
  ['End', '5 3'],
  ['Control+Home', '0 0'],
  ['Control+End', '9 3'],
  ['Control+ArrowUp', '0 2'],
  ['x', 'nowhere'],
])('%s leads from row 5, column 2 to %s', (keys, place) => {
  // A name that this shortens had the prefix, which is what sets `jump`.
  const key = keys.replace('Control+', '')
  const next = cellAfterKey(
    { key, jump: key !== keys },
    { position: displayedPosition(5), columnIndex: 2 },
    { rows: 10, columns: 4, rowsOnPage: 6 },
  )
  expect(next ? `${next.position} ${next.columnIndex}` : 'nowhere').toBe(place)
})
