import { EditorState } from '@codemirror/state'
import { expect, it } from 'vitest'
import { givesNewName } from './givesNewName'
import { languageOf } from './sqlLanguage'

it.each([
  ['SELECT sum(total) AS ', 'yes'],
  ['SELECT * FROM orders ', 'maybe'],
  ['SELECT * FROM "order items"\n', 'maybe'],
  ['SELECT count(*) ', 'maybe'],
  ['SELECT CASE WHEN a THEN b END ', 'maybe'],
  ['SELECT a, ', 'no'],
  ['SELECT * FROM ', 'no'],
  ['SELECT o.', 'no'],
  ['-- all orders\n', 'no'],
  ['', 'no'],
])('behind %j a word gives a new name: %s', (sql, answer) => {
  const state = EditorState.create({ doc: sql, extensions: languageOf('sqlite') })
  expect(givesNewName(state, sql.length)).toBe(answer)
})
