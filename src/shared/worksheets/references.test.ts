/*
 * Pins down how A1 text, column letters and sheet names are read and written. Much of it parses
 * text, writes it back and compares that with the expected spelling, so parser and formatter have
 * to agree on "$" marks and quotes. The failing inputs sit just past a limit or break one rule of
 * the notation.
 */
import { expect, test } from 'vitest'
import { parseCellKey } from './cellRange'
import {
  a1ToCoord,
  colIndexToLetter,
  formatCellRef,
  formatRangeRef,
  letterToColIndex,
  parseCellPart,
  parseQualifiedCellRef,
  parseQualifiedRangeRef,
} from './references'
import { sanitizeSheetName } from './sheetNames'

test.each([
  ['A', 0],
  ['Z', 25],
  ['AA', 26],
  ['ZZ', 701],
  ['AAA', 702],
  ['XFD', 16_383],
])('column %s is %i', (letters, col) => {
  expect(letterToColIndex(letters.toLowerCase())).toBe(col)
  expect(colIndexToLetter(col)).toBe(letters)
})

test('what names no cell gives nothing', () => {
  expect(['', 'A1', 'É'].map(letterToColIndex)).toEqual([-1, -1, -1])
  for (const key of [':5', '5:', '5', '-1:0']) expect(parseCellKey(key)).toBeUndefined()
  // Rows start with 1 to 9, and at most four letters may come before them.
  for (const text of ['A0', 'A01', 'ABCDE1', '1A']) expect(a1ToCoord(text)).toBeUndefined()
  // These have the shape of a cell but lie past XFD1048576, so only the bounds check turns them
  // down.
  for (const text of ['XFE1', 'A1048577', 'ABCD1']) expect(parseCellPart(text)).toBeUndefined()
  for (const text of ["'Sheet1!A1", "'Sheet1'A1"]) expect(parseQualifiedCellRef(text)).toBeUndefined()
  expect(parseQualifiedRangeRef('A1')).toBeUndefined()
})

test.each([
  [' b$7 ', 'B$7'],
  ["'It''s Q1'!$B$2", "'It''s Q1'!$B$2"],
  ['Sheet 1!A1', "'Sheet 1'!A1"],
  ["'Sales2024'!A1", 'Sales2024!A1'],
  ['Sale2024!A1', "'Sale2024'!A1"],
  ['true!A1', "'true'!A1"],
  ['!A1', 'A1'],
])('%s is written back as %s', (text, written) => {
  expect(formatCellRef(parseQualifiedCellRef(text)!)).toBe(written)
})

test('a range keeps the order of its corners, and breaks off the sheet', () => {
  const range = parseQualifiedRangeRef("'a:b'!B5:$A$1")!
  expect(formatRangeRef(range)).toBe("'a:b'!B5:$A$1")
  expect(formatRangeRef({ ...range, endRow: -1 })).toBe('#REF!')
})

// Names end at 31 UTF-16 units: 30 letters and the two-unit lemon make 32, so the lemon goes
// whole. A suffix counts too: 27 letters and " (2)" make 31.
test.each([
  ["  Q1/Q2: 'Plan'  ", [], "Q1 Q2 'Plan"],
  ["''", [], 'Sheet1'],
  ['Data', ['data', 'Data (2)'], 'Data (3)'],
  ['history', [], 'history (2)'],
  ["All that we know of our buyers' plans", [], 'All that we know of our buyers'],
  [`${'x'.repeat(30)}🍋`, [], 'x'.repeat(30)],
  ['x'.repeat(40), ['X'.repeat(31)], `${'x'.repeat(27)} (2)`],
])('the sheet name %s beside %j becomes %s', (wanted, existing, name) => {
  expect(sanitizeSheetName(wanted, existing)).toBe(name)
})
