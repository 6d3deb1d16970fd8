import { expect, test } from 'vitest'
import { readShownNumber } from './readShownNumber'

test.each([
  ['en', '1,000', '1000'],
  ['en', '-1,234.50', '-1234.50'],
  ['en', '9,007,199,254,740,993', '9007199254740993'],
  ['en', '1,00', undefined],
  ['en', '1,2,3', undefined],
  ['en', '5%', undefined],
  ['de', '1.234,5', '1234.5'],
  ['de', '1.5', undefined],
  ['fr', '1 234,5', '1234.5'],
  ['sv', '-1 000', '-1000'],
  ['hi', '12,34,567', '1234567'],
])('in %s, %j is %j', (locale, text, plain) => {
  expect(readShownNumber(text, locale)).toBe(plain)
})
