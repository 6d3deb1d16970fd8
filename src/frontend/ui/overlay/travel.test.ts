/*
 * Checks `isHeadingFor` for submenus on both sides of the pointer.
 */
import { expect, test } from 'vitest'
import { isHeadingFor } from './travel'

const submenu = { x: 200, y: 100, width: 150, height: 120 }

// In the first row the triangle is (100, 110), (200, 100), (200, 220): the turns for (150, 150)
// are 4500, 6000 and 1500, one sign, so it is inside.
test.each([
  ['down towards its far corner', submenu, { x: 100, y: 110 }, { x: 150, y: 150 }, true],
  ['straight down the menu', submenu, { x: 100, y: 110 }, { x: 105, y: 150 }, false],
  ['back', submenu, { x: 100, y: 110 }, { x: 80, y: 115 }, false],
  ['towards one that opened on the left', submenu, { x: 450, y: 110 }, { x: 400, y: 130 }, true],
  ['away from one on the left', submenu, { x: 450, y: 110 }, { x: 460, y: 130 }, false],
])('%s', (_, target, left, pointer, expected) => {
  expect(isHeadingFor(target, left, pointer)).toBe(expected)
})
