/*
 * Checks when a draft counts as unfinished, and how a formula is cut into coloured segments.
 */
import { expect, test } from 'vitest'
import { buildHighlightedFormulaSegments, isIncompleteFormulaDraft } from './formulaDraft'

test.each([
  [' = ', true],
  ['=A1+ ', true],
  ['=SUM(A1', true],
  ['="a""', true],
  ['="("', false],
  ['=1)', false],
  ['a+', false],
])('"%s" is still being typed: %s', (draft, isIncomplete) => {
  expect(isIncompleteFormulaDraft(draft)).toBe(isIncomplete)
})

test('the same cells share a colour, and the seventh reference takes the first again', () => {
  const formula = '=A1+$A$1+Data!A1+B1+C1+D1+E1+SUM(F1:F9'
  const segments = buildHighlightedFormulaSegments(formula)
  expect(segments.map(({ text }) => text).join('')).toBe(formula)
  // Data!A1 has a key of its own, so F1:F9 is the seventh distinct key: index 6, and 6 % 6 gives
  // 0.
  expect(segments.flatMap(({ colorIdx }) => colorIdx ?? [])).toEqual([0, 0, 1, 2, 3, 4, 5, 0])
})
