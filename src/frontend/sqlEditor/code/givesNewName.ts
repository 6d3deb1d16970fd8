import { syntaxTree } from '@codemirror/language'
import type { EditorState } from '@codemirror/state'

/** What can have a new name right behind it, as in `FROM orders o`. */
const NAMED = new Set([
  'Identifier',
  'QuotedIdentifier',
  'CompositeIdentifier',
  'Type',
  'Number',
  'String',
  ')',
])

/**
 * Whether a word that begins here gives something a name of its own, which no list can know. Behind AS it does;
 * behind a table, a column or a parenthesis it may be a keyword instead.
 */
export const givesNewName = (state: EditorState, at: number): 'yes' | 'maybe' | 'no' => {
  const before = state.sliceDoc(Math.max(0, at - 200), at)
  const end = at - before.length + before.trimEnd().length
  if (end === at) return 'no'
  const { name, from } = syntaxTree(state).resolveInner(end, -1)
  if (name === 'Keyword') {
    const word = state.sliceDoc(from, end).toUpperCase()
    return word === 'AS' ? 'yes' : word === 'END' ? 'maybe' : 'no'
  }
  return NAMED.has(name) ? 'maybe' : 'no'
}
