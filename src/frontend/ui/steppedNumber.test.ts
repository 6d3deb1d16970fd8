import { expect, test } from 'vitest'
import { shownNumber, stepNumber, typedNumber } from './steppedNumber'

test.each([
  [7, 1, { step: 5 }, 10],
  [7, -1, { step: 5 }, 5],
  [10, 10, { step: 5 }, 60],
  [0.3, 1, { step: 0.1 }, 0.4],
  [0.7, -1, { step: 0.1 }, 0.6],
  [-3, -1, {}, -4],
  [98, 10, { max: 100 }, 100],
  [3, -1, { min: 3 }, 3],
])('%d goes %d steps within %o to %d', (value, steps, range, expected) => {
  expect(stepNumber(value, steps, range)).toBe(expected)
})

test.each([
  ['5,000', 5000],
  ['-1.5', -1.5],
  ['.5', 0.5],
  ['  ', null],
  ['-', undefined],
  ['12px', undefined],
  ['7,25', undefined],
])('typing "%s" means %s', (text, expected) => {
  expect(typedNumber(text, 'en')).toBe(expected)
})

test.each([
  ['de', '50.000.000,5', 50_000_000.5],
  ['de', '1.200', 1200],
  ['de', '1200,5', 1200.5],
  ['de', '0.5', 0.5],
  ['de', '1200.50', 1200.5],
  ['fr', '1 200,5', 1200.5],
  ['de-CH', "1'200.5", 1200.5],
])('in "%s", typing "%s" means %d', (locale, text, expected) => {
  expect(typedNumber(text, locale)).toBe(expected)
})

test('what a field shows is read as the same number', () => {
  for (const locale of ['en', 'de', 'fr', 'de-CH'])
    for (const value of [1.234, 1234.567, -0.5, 1_200_000])
      expect(typedNumber(shownNumber(value, locale), locale)).toBe(value)
})
