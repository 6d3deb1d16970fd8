/*
 * Checks the scale on both sides of the height limit, and with rows that don't fill the view.
 */
import { expect, test } from 'vitest'
import { scrollScale } from './scrollScale'

const VIEW = 600

test('rows that an element can hold move with the scroll bar', () => {
  expect(scrollScale(100_000 * 31, VIEW)).toEqual({ canvasHeight: 3_100_000, ratio: 1, lastTop: 3_099_400 })
  expect(scrollScale(31, VIEW)).toEqual({ canvasHeight: 31, ratio: 1, lastTop: 0 })
})

test('the end of the scroll bar is the end of two million rows', () => {
  // 62,000,000 pixels of rows are capped at 8,000,000, so each pixel of the bar moves them by
  // about 7.75.
  const { canvasHeight, ratio, lastTop } = scrollScale(2_000_000 * 31, VIEW)
  // A page zoomed to 400% still keeps below the browser's 33 million.
  expect(canvasHeight * 4).toBeLessThan(33_000_000)
  expect((canvasHeight - VIEW) * ratio).toBeCloseTo(lastTop)
  expect(lastTop + VIEW).toBe(62_000_000)
})
