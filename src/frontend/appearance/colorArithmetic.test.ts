/*
 * Checks hue wrapping, the conversion from hex to HSL and back, and the choice of a readable text
 * colour.
 */
import { expect, test } from 'vitest'
import { hexToHsl, hslToHex, hueDistance, wrapHue } from './colorArithmetic'
import { resolveAccessibleFg } from './colors/readableColor'

test('hues go round', () => {
  expect([wrapHue(-30), wrapHue(725), hueDistance(350, 10), hueDistance(0, 180)]).toEqual([330, 5, 20, 180])
})

test.each(['#173F70', '#F5A623', '#00FF01', '#808080', '#FF00AA', '#FFFFFF'])(
  '%s survives the way to hue, saturation and lightness and back',
  (color) => {
    const { h, s, l } = hexToHsl(color)
    // Compared exactly: whatever the floating-point steps lose must vanish when the channels
    // become whole bytes again.
    expect(hslToHex(h, s, l)).toBe(color)
  },
)

test.each([
  ['#173F70', '#FFFFFF'],
  ['#F5A623', '#0A0E17'],
  ['#777777', '#000000'],
])('text on %s is %s', (ground, text) => {
  expect(resolveAccessibleFg(ground)).toBe(text)
})
