/*
 * Checks which bare text in a row's criteria is picked out as the likely cause of a server's
 * error, and when none is.
 */
import { expect, test } from 'vitest'
import { findUnquotedText } from './findUnquotedText'

// Whole words are compared without regard to case, so b isn't found in bills, while a trailing %
// is enough without any match.
test.each([
  ['München', 'Referenced column "München" not found', 'München'],
  ['= New York', 'near "York": syntax error', 'New York'],
  ["<> O'Brien", 'unrecognized token: "\'Brien"', "O'Brien"],
  ['like Mün%', 'near ";": syntax error', 'Mün%'],
  ['Rome or Bern', 'column "rome" does not exist', 'Rome'],
  ['= b', 'no such table: bills', undefined],
  ["= 'München'", 'no such column: München', undefined],
  ['is null', 'this column is missing', undefined],
  ['> 5', 'no such column: a5', undefined],
  ['> b.price', 'no such column: b.price', undefined],
  ['= price', 'Connection lost', undefined],
])('of the criteria "%s", "%s" complains about %s', (criteria, error, text) => {
  const row = { id: 'a', expression: 'a', aggregate: 'NONE', show: true, criteria } as const
  expect(findUnquotedText({ columns: [row] }, error)).toBe(text)
})
