/*
 * Pins down what the parser makes of formulas: the exact message and span of each syntax error,
 * the nodes of unusual but valid input, the limit on depth, and the closing of open parentheses.
 */
import { expect, test } from 'vitest'
import { autoCloseFormulaParens, parseFormula } from './parse'

// Offsets count from the "=" at 0. An error at the end of the text has an empty span, such as 3 to
// 3 for =(1.
test.each([
  ['=A:A', 'Unexpected trailing token ":"', 2, 3],
  ['=SUM(A1;A2)', "Unexpected character ';'", 7, 8],
  ['=SUM(1 2)', 'Expected closing ")" for function call', 7, 8],
  ['=(1', 'Expected closing ")"', 3, 3],
  ['==1', 'Unexpected token "="', 1, 2],
  ['=1+', 'Unexpected token "EOF"', 3, 3],
  ['=1e', 'Unexpected trailing token "e"', 2, 3],
  ['="abc', 'Unterminated string literal', 1, 5],
  ["='Q1'A1", 'Invalid quoted sheet reference', 1, 5],
  ["='Q1'!A0", 'Invalid cell reference after sheet name: A0', 1, 8],
  ['=Sales! A1', "Invalid cell reference after '!': ", 1, 7],
  ['=$XFE1', 'Invalid cell reference: $XFE1', 1, 6],
  ['=A1:', 'Expected cell reference after ":" in range', 4, 4],
  ['=#FOO', 'Unknown error literal at position 1', 1, 2],
  [' = ', 'Empty formula', 0, 3],
])('%s fails with %s', (text, message, start, end) => {
  expect(parseFormula(text).error).toEqual({ message, start, end })
})

// toMatchObject compares only the properties listed, so each row names just what it is about.
test.each([
  [
    "='It''s here'!b$2",
    { kind: 'cellRef', sheetName: "It's here", row: 1, col: 1, absRow: true, absCol: false },
  ],
  ['=A1 : Data!B2', { kind: 'rangeRef', sheetName: 'Data' }],
  ['=(A1)', { kind: 'cellRef', start: 1, end: 5 }],
  ["='Old'!#ref!", { kind: 'error', code: '#REF!', start: 1, end: 12 }],
  ['=XFE1', { kind: 'error', code: '#NAME?', detail: 'Unknown name: XFE1' }],
  [
    '_xlfn.ifs (1,,)',
    { name: 'IFS', rawName: '_xlfn.ifs', args: [{}, { value: { kind: 'empty' } }, { start: 14, end: 14 }] },
  ],
  ['=TRUE()', { kind: 'call', args: [] }],
])('%s is read as %j', (text, node) => {
  expect(parseFormula(text).ast).toMatchObject(node)
})

// Parentheses, signs and calls nest the parser itself. The chain of additions is built in a loop
// and is caught only after parsing.
test.each(['('.repeat(50_000), '-'.repeat(50_000), '1+'.repeat(50_000), 'ABS('.repeat(50_000)])(
  'a tree too deep to walk is a syntax error (%#)',
  (text) => {
    expect(parseFormula(`=${text}1`).error?.message).toBe('Formula is too deeply nested')
  },
)

// Parentheses inside a string or a quoted sheet name do not count. Blanks at the end go only when
// something is added.
test.each([
  ['=IF(A1>0,(B1 ', '=IF(A1>0,(B1))'],
  ['=IF(A1="(",\'a)\'!A1', '=IF(A1="(",\'a)\'!A1)'],
  ['=SUM(A1) ', '=SUM(A1) '],
  ['=A1)', '=A1)'],
  ['SUM(A1', 'SUM(A1'],
])('%j is closed as %j', (text, closed) => {
  expect(autoCloseFormulaParens(text)).toBe(closed)
})
