import { type Extension, StateEffect, StateField } from '@codemirror/state'
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view'

/** The place in the text where the last run stopped; undefined takes the mark away. */
const setFailure = StateEffect.define<number | undefined>()

const LINE = Decoration.line({ class: 'cm-failedLine' })

/** Marks the line where a run stopped. It moves with its text. */
export const failedLine: Extension = StateField.define<DecorationSet>({
  create: () => Decoration.none,
  update: (marks, { changes, effects, state }) => {
    const failure = effects.find((effect) => effect.is(setFailure))
    if (!failure) return marks.map(changes)
    const place: number | undefined = failure.value
    return place === undefined || place > state.doc.length
      ? Decoration.none
      : Decoration.set(LINE.range(state.doc.lineAt(place).from))
  },
  provide: (field) => EditorView.decorations.from(field),
})

export const markFailure = (view: EditorView, place: number | undefined): void => {
  const isInText = place !== undefined && place <= view.state.doc.length
  view.dispatch({
    effects: [setFailure.of(place), ...(isInText ? [EditorView.scrollIntoView(place)] : [])],
  })
}
