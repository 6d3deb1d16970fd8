/*
 * Pins how tokenizeSql cuts a text into tokens, first without a dialect, then under the MySQL and
 * PostgreSQL rules. The depth and the offsets of a token have tests of their own.
 */
import { expect, it } from 'vitest'
import { tokenizeSql } from './tokenizeSql'

it.each([
  ['SELECT 1.5', ['word SELECT', 'number 1', 'punct .', 'number 5']],
  ["N'it''s' é$a1", ['word N', "string 'it''s'", 'punct é', 'word $a1']],
  ['a -- b\n c /* /* */ d', ['word a', 'word c', 'word d']],
  ['[a]]b] `x``y` "p""q"', ['ident [a]', 'punct ]', 'word b', 'punct ]', 'ident `x``y`', 'ident "p""q"']],
  ["1\u00a0\ufeff 'open", ['number 1', "string 'open"]],
  ['a /* open', ['word a']],
  ['a --', ['word a']],
  ["'\\' b", ["string '\\'", 'word b']],
  ['# a', ['punct #', 'word a']],
])('%s', (sql, expected) => {
  expect(tokenizeSql(sql).map(({ kind, text }) => `${kind} ${text}`)).toEqual(expected)
})

it('reads backslashes and hash signs as MySQL does', () => {
  const tokens = tokenizeSql(`'\\'' "\\"" # 'a\n b`, 'mysql')
  expect(tokens.map((token) => token.text)).toEqual([`'\\''`, `"\\""`, 'b'])
})

// A dollar sign within a word opens nothing, so a$x stays whole. $b$ ends only at the next $b$,
// which makes the $$ between them content.
it('takes what stands between dollar tags for one text on PostgreSQL', () => {
  const tokens = tokenizeSql("a$x $$it's; $ $$ $b$ $$ $b$ $1", 'postgres')
  expect(tokens.map((token) => token.text)).toEqual(['a$x', "$$it's; $ $$", '$b$ $$ $b$', '$1'])
})

it('gives a pair of parentheses the depth outside it, and never one below zero', () => {
  const depths = tokenizeSql(') a (b (c)) d').map(({ text, depth }) => text + depth)
  expect(depths).toEqual([')0', 'a0', '(0', 'b1', '(1', 'c2', ')1', ')0', 'd0'])
})

it('knows where a token stands', () => {
  const sql = "select  x from [a b] where y='1'"
  for (const { text, start, end } of tokenizeSql(sql)) expect(sql.slice(start, end)).toBe(text)
  expect(tokenizeSql(sql)[0]?.upper).toBe('SELECT')
})
