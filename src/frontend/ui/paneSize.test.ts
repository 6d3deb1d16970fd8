/*
 * Checks pane sizes after dragging and after keys, with one pair of limits.
 */
import { expect, test } from 'vitest'
import { keyedPane, movedPane } from './paneSize'

const limits = { min: 180, max: 480 }

// 240 + 30.4 is rounded to 270; behind the splitter the sign turns, so -900 gives 1140, cut to
// 480.
test('the pane follows the splitter, from either side, as far as its limits', () => {
  expect(movedPane(240, 30.4, 'before', limits)).toBe(270)
  expect(movedPane(240, 30, 'after', limits)).toBe(210)
  expect(movedPane(240, -100, 'before', limits)).toBe(180)
  expect(movedPane(240, -900, 'after', limits)).toBe(480)
})

// A key moves the splitter by 16 pixels, so ArrowUp enlarges a pane that lies after it.
test('arrow keys move the splitter, Home and End go to the limits', () => {
  expect(keyedPane('ArrowRight', 240, 'before', limits)).toBe(256)
  expect(keyedPane('ArrowUp', 240, 'after', limits)).toBe(256)
  expect(keyedPane('Home', 240, 'before', limits)).toBe(180)
  expect(keyedPane('End', 240, 'after', limits)).toBe(480)
  expect(keyedPane('a', 240, 'before', limits)).toBeUndefined()
})
