import { ensureSyntaxTree } from '@codemirror/language'
import type { EditorState } from '@codemirror/state'
import { wordsOf } from '@/shared/wordsOf'

/** What can have a new name right behind it, as in `FROM orders o`. */
const NAMED = new Set(wordsOf('Identifier QuotedIdentifier CompositeIdentifier Type Number String )'))

/** After these words comes a new name, or the name of something that no list holds. */
const NAMING = new Set(
  wordsOf(`
    AS TABLE VIEW INDEX SEQUENCE TRIGGER PROCEDURE PROC FUNCTION DATABASE SCHEMA USER ROLE COLUMN CONSTRAINT ADD TO
    EXISTS WITH SAVEPOINT TRANSACTION TRAN CURSOR DECLARE USE CALL EXEC EXECUTE
  `),
)

/** Parsing for longer would hold up typing. */
const PARSE_MS = 20

/**
 * Whether a word that begins here gives something a name of its own, which no list can know. Behind AS or TABLE it
 * does; behind a table, a column or a parenthesis it may be a keyword instead.
 */
export const givesNewName = (state: EditorState, at: number): 'yes' | 'maybe' | 'no' => {
  const before = state.sliceDoc(Math.max(0, at - 200), at)
  const end = at - before.length + before.trimEnd().length
  if (end === at) return 'no'
  const tree = ensureSyntaxTree(state, end, PARSE_MS)
  if (!tree) return 'yes'
  const { name, from } = tree.resolveInner(end, -1)
  if (name === 'Keyword') {
    const word = state.sliceDoc(from, end).toUpperCase()
    return NAMING.has(word) ? 'yes' : word === 'END' ? 'maybe' : 'no'
  }
  return NAMED.has(name) ? 'maybe' : 'no'
}
