/*
 * Checks which answer givesNewName gives for a word that would begin at the end of a short SQLite
 * text. Each text is parsed in full first, so that the answer depends on the grammar and not on
 * timing.
 */
import { ensureSyntaxTree } from '@codemirror/language'
import { EditorState } from '@codemirror/state'
import { expect, it } from 'vitest'
import { languageOf } from '@/frontend/common/sql/sqlLanguage'
import { givesNewName } from './givesNewName'

/** An editor waits but a moment for its tree, which a busy machine may need longer for. */
const parse = (sql: string) => {
  const state = EditorState.create({ doc: sql, extensions: languageOf('sqlite') })
  ensureSyntaxTree(state, sql.length, 10_000)
  // An update without changes gives a state that holds the tree just parsed.
  return state.update({}).state
}

it.each([
  ['SELECT sum(total) AS ', 'yes'],
  ['DROP TABLE ', 'yes'],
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
  expect(givesNewName(parse(sql), sql.length)).toBe(answer)
})
