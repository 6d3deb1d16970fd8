/*
 * Checks `place` with plain numbers and no DOM: one window of 1000 by 600 serves all cases, and
 * only anchor, size and placement vary. The table uses `toMatchObject`, so it leaves `maxHeight`
 * to the scrolling test.
 */
import { describe, expect, test } from 'vitest'
import { type Placement, place } from './place'

const room = { width: 1000, height: 600 }
const menu = { width: 200, height: 300 }
const below: Placement = { side: 'bottom', align: 'start', gap: 4 }
const beside: Placement = { side: 'right', align: 'start', gap: 0 }
const button = (x: number, y: number) => ({ x, y, width: 80, height: 28 })

describe('place', () => {
  // For the flip up, below leaves 600 - 500 - 28 - 4 - 10 = 58 and above 500 - 4 - 10 = 486; 300
  // fits only above, so y is 500 - 4 - 300 = 196.
  test.each([
    ['goes below its button', button(100, 50), menu, below, { side: 'bottom', x: 100, y: 82 }],
    ['flips up where only above has room', button(100, 500), menu, below, { side: 'top', x: 100, y: 196 }],
    ['shifts in at the right edge', button(900, 50), menu, below, { side: 'bottom', x: 790, y: 82 }],
    [
      'ends with its button',
      button(500, 50),
      menu,
      { ...below, align: 'end' },
      { side: 'bottom', x: 380, y: 82 },
    ],
    ['centres', button(500, 50), menu, { ...below, align: 'center' }, { side: 'bottom', x: 440, y: 82 }],
    ['flips a submenu to the left', button(850, 50), menu, beside, { side: 'left', x: 650, y: 50 }],
    ['moves a submenu up at the bottom', button(100, 500), menu, beside, { side: 'right', x: 180, y: 290 }],
  ] as const)('%s', (_, anchor, size, placement, expected) => {
    expect(place(anchor, size, room, placement)).toMatchObject(expected)
  })

  test('takes the larger side and scrolls where neither has the room', () => {
    // Above has 386 and below 158, so the height is cut to 386 and y becomes 400 - 4 - 386 = 10.
    const placed = place(button(100, 400), { width: 200, height: 900 }, room, below)
    expect(placed).toEqual({ side: 'top', x: 100, y: 10, maxHeight: 386 })
  })

  test('keeps the start of a part that is wider than the window', () => {
    // 1000 - 1400 - 10 is negative, so the upper limit falls back to the margin.
    expect(place(button(500, 50), { width: 1400, height: 100 }, room, below).x).toBe(10)
  })
})
