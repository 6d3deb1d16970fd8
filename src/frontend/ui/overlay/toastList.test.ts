/*
 * Builds toast lists from short names by running them through `addToast` one after another, then
 * compares the result as names again, so order, replacement and limit can be read from each row.
 */
import { expect, test } from 'vitest'
import { addToast, shownToasts, type Toast } from './toastList'

/** "e1" is an error with the text "1", "i2" an information with the text "2". */
const toastOf = (name: string, id: number): Toast => ({
  id,
  tone: name.startsWith('e') ? 'error' : 'info',
  text: name.slice(1),
})

/**
 * `map` passes the index as the id, so a repeated name still gets an id of its own.
 */
const after = (...names: string[]) => names.map(toastOf).reduce<readonly Toast[]>(addToast, [])
const names = (toasts: readonly Toast[]) => toasts.map(({ tone, text }) => tone.slice(0, 1) + text)

// The limit is checked before adding: with four others present, the fifth message pushes out the
// first that isn't an error.
test.each([
  ['the newest comes last', ['i1', 'i2'], ['i1', 'i2']],
  ['the same message again moves to the end', ['i1', 'i2', 'i1'], ['i2', 'i1']],
  ['an error with the same text is another message', ['i1', 'e1'], ['i1', 'e1']],
  ['the oldest goes where there are too many', ['i1', 'i2', 'i3', 'i4', 'i5'], ['i2', 'i3', 'i4', 'i5']],
  ['but never an error', ['e1', 'i2', 'i3', 'i4', 'i5'], ['e1', 'i3', 'i4', 'i5']],
])('%s', (_, added, expected) => {
  expect(names(after(...added))).toEqual(expected)
})

test('errors beyond the room wait until newer ones are closed', () => {
  // All five errors stay in the list; only the view of the last four hides "e1".
  const toasts = after('e1', 'e2', 'e3', 'e4', 'e5')
  expect(names(shownToasts(toasts))).toEqual(['e2', 'e3', 'e4', 'e5'])
  expect(names(shownToasts(toasts.slice(0, -1)))).toEqual(['e1', 'e2', 'e3', 'e4'])
})
