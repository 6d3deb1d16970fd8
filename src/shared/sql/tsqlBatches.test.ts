/*
 * Checks how splitTsqlBatches cuts a script at its GO lines, repeats a batch by the count there
 * and finds the line it begins on.
 */
import { expect, test } from 'vitest'
import { splitTsqlBatches } from './tsqlBatches'

test.each<[string, string[], string[]]>([
  [
    'every form of the separator',
    ['a', 'GO', 'b', ' go 2 -- twice', 'c', 'Go--note', 'd'],
    ['a', 'b', 'b', 'c', 'd'],
  ],
  ['what only looks like one', ['a', 'GO3', 'GO;', 'GO /* */'], ['a\nGO3\nGO;\nGO /* */']],
  ['no empty batches', ['GO', 'GO 5', ' ', 'GO'], []],
  ['GO 0 runs once', ['a', 'GO 0'], ['a']],
  ['a text literal over lines', ["SELECT 'it''s", 'GO', "'", 'GO', 'b'], ["SELECT 'it''s\nGO\n'", 'b']],
  ['a bracketed name over lines', ['SELECT 1 AS [a]]', 'GO', ']', 'GO'], ['SELECT 1 AS [a]]\nGO\n]']],
  ['comments within comments', ['/* /* */', 'GO', '*/', 'GO', 'b'], ['/* /* */\nGO\n*/', 'b']],
  ['a quote in a line comment opens nothing', ["a -- don't", 'GO', 'b'], ["a -- don't", 'b']],
  ['an open text takes the rest', ["SELECT '", 'GO', 'b'], ["SELECT '\nGO\nb"]],
])('%s', (_, lines, batches) => {
  // The script is joined with \r\n, yet the expected batches hold \n alone, since the splitter
  // joins the lines again itself.
  expect(splitTsqlBatches(lines.join('\r\n')).map(({ text }) => text)).toEqual(batches)
})

test('a batch runs fifty times at most', () => {
  expect(splitTsqlBatches('a\nGO 100')).toHaveLength(50)
})

test('a batch knows on which line of the script it begins', () => {
  const batches = splitTsqlBatches('a\n\nGO\n\n\nb\nc\nGO 2\nd')
  expect(batches.map(({ firstLine }) => firstLine)).toEqual([1, 6, 6, 9])
})
