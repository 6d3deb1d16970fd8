/*
 * Marks the function names in the visible part of an SQL text with a CSS class. The plugin finds
 * its marks when the view is made and again after an update that can change them. Each time it
 * walks the syntax tree over the visible ranges and keeps the names that stand right before a
 * parenthesis.
 */
import { syntaxTree } from '@codemirror/language'
import { RangeSetBuilder } from '@codemirror/state'
import {
  Decoration,
  type DecorationSet,
  type EditorView,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view'
import { SQL_FUNCTIONS } from '@/shared/sql/completion/vocabulary'

const functionMark = Decoration.mark({ class: 'cm-function' })

/** Functions that the grammar takes for keywords. */
const NAMES = new Set([...SQL_FUNCTIONS.map(({ name }) => name), 'LEFT', 'RIGHT', 'REPLACE', 'IF', 'CONVERT'])

const findFunctions = ({ state, visibleRanges }: EditorView): DecorationSet => {
  const marks = new RangeSetBuilder<Decoration>()
  for (const { from, to } of visibleRanges) {
    syntaxTree(state).iterate({
      from,
      to,
      enter: ({ name, from: start, to: end }) => {
        // Only the very next character counts: `sum(` is marked, `sum (` is not.
        if (state.sliceDoc(end, end + 1) !== '(') return
        const isFunction =
          name === 'Identifier' || (name === 'Keyword' && NAMES.has(state.sliceDoc(start, end).toUpperCase()))
        if (isFunction) marks.add(start, end, functionMark)
      },
    })
  }
  return marks.finish()
}

/** The grammar doesn't tell a function from a column: a name right before a parenthesis is one. */
export const functionNames = ViewPlugin.define(
  (view) => ({
    marks: findFunctions(view),
    update({ view, docChanged, viewportChanged, startState, state }: ViewUpdate) {
      // Parsing can go on in the background, so the tree may change while text and viewport stay
      // the same.
      if (docChanged || viewportChanged || syntaxTree(startState) !== syntaxTree(state)) {
        this.marks = findFunctions(view)
      }
    },
  }),
  { decorations: ({ marks }) => marks },
)
