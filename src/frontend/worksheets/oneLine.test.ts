/*
 * Checks that line breaks and the signs that replace them survive the way there and back, at equal
 * length.
 */
import { expect, test } from 'vitest'
import { fromOneLine, toOneLine } from './oneLine'

test('a text of several lines comes back from a field of one, also when it holds the signs itself', () => {
  const text = 'Press ↵ or ⏎\r\nthen\u2060wait\n'
  const line = toOneLine(text)
  expect(line).not.toMatch(/[\r\n]/)
  expect(line).toHaveLength(text.length)
  expect(fromOneLine(line)).toBe(text)
})
