/*
 * Checks how a script is cut into the statement under the cursor, and whether the cursor stands in
 * a comment or string. The cases cover semicolons, GO lines and MySQL's own lexical rules.
 */
import { expect, it } from 'vitest'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractActiveStatement } from './extractActiveStatement'

/**
 * The bar marks the cursor and is removed before the call, so its index is also the cursor offset
 * in the remaining text.
 */
const statementAt = (marked: string, dialect: SqlDialect = 'tsql') =>
  extractActiveStatement(marked.replace('|', ''), marked.indexOf('|'), dialect)

it.each([
  ['SELECT 1;|SELECT 2; SELECT 3', 'SELECT 2'],
  ['SELECT 1|;SELECT 2', 'SELECT 1'],
  ['SELECT \';\' /* ; */ -- ;\n, [;], ";" |; x', 'SELECT \';\' /* ; */ -- ;\n, [;], ";" '],
  ['SELECT 1\nGO\nSELECT |', 'SELECT '],
  ['SELECT 1|\n go -- done\r\nSELECT 2', 'SELECT 1\n'],
  ['SELECT |\nGO', 'SELECT \n'],
  ['SELECT 1\nG|O\nSELECT 2', 'SELECT 1\nGO\nSELECT 2'],
  ['SELECT 1\nGO 2\nGOTO x\n|', 'SELECT 1\nGO 2\nGOTO x\n'],
  ['SELECT [open\n; SELECT |', ' SELECT '],
])('%j', (marked, expected) => {
  const slice = statementAt(marked)
  expect(slice.text).toBe(expected)
  // The slice must map back to the whole script, or replacements would land in the wrong place.
  expect(slice.startOffset + slice.localCursor).toBe(marked.indexOf('|'))
})

it('GO is an ordinary word outside SQL Server', () => {
  expect(statementAt('SELECT 1\nGO\nSELECT |', 'postgres').startOffset).toBe(0)
})

it.each([
  ["'a|bc'", true],
  ["'abc'|", false],
  ["'abc|", true],
  ["'it''|s'", true],
  ['--|', true],
  ['|--', false],
  ['-- a|\nb', true],
  ['-- a\n|b', false],
  ['/* a */|', false],
  ['/* a|', true],
  ['"a|b"', false],
])('%s is in a comment or string: %s', (marked, expected) => {
  // A quoted name counts as false, since completion is still wanted inside it.
  expect(statementAt(marked).inCommentOrString).toBe(expected)
})

it.each([
  ["SELECT 'it\\'s', |", false],
  ["SELECT 1 # don't\n, |", false],
  ["SELECT 1 # don|'t", true],
])('MySQL reads %j in its own way', (marked, expected) => {
  expect(statementAt(marked, 'mysql').inCommentOrString).toBe(expected)
})
