import {
  type ChangeEvent,
  type KeyboardEvent,
  type RefObject,
  type SyntheticEvent,
  useEffectEvent,
  useLayoutEffect,
} from 'react'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { cancelEdit, updateCursor, updateDraft } from './actions/editing'
import { type CommitMove, commitEdit } from './actions/mutateWorkbook'
import { cycleRefAbsolute, stepFormulaPoint, toggleManualFormulaCaretMode } from './actions/pointing'
import { ARROW_STEPS } from './actions/selecting'
import { fromOneLine } from './oneLine'
import type { CellEditState } from './session'
import { useWorksheet } from './worksheetContext'

type Field = HTMLInputElement

const caretOf = ({ selectionStart, selectionEnd, value }: Field) =>
  [selectionStart ?? value.length, selectionEnd ?? value.length] as const

const commitMoveOf = ({ key, shiftKey }: KeyboardEvent): CommitMove | undefined => {
  if (key === 'Enter') return shiftKey ? 'up' : 'down'
  if (key === 'Tab') return shiftKey ? 'left' : 'right'
}

/**
 * Keys and caret of a text field that shows the draft: the editor in the cell, or the formula bar. `editing` is the
 * edit while it runs in this field.
 */
export const useDraftField = (field: RefObject<Field | null>, editing: CellEditState | null) => {
  const { id, focusSheet } = useWorksheet()
  const revision = editing?.programmaticRev

  const takeCaret = useEffectEvent(() => {
    const element = field.current
    if (!element || !editing) return
    const { cursorStart, cursorEnd } = editing
    element.focus({ preventScroll: true })
    const [start, end] = caretOf(element)
    // Setting an unchanged caret would end the composition of an input method.
    if (start !== cursorStart || end !== cursorEnd) element.setSelectionRange(cursorStart, cursorEnd)
    if (cursorEnd === element.value.length) element.scrollLeft = element.scrollWidth
  })
  useLayoutEffect(() => {
    if (revision !== undefined) takeCaret()
  }, [revision])

  const reportCaret = ({ currentTarget }: SyntheticEvent<Field>) => {
    const [start, end] = caretOf(currentTarget)
    const hasMoved = start !== editing?.cursorStart || end !== editing.cursorEnd
    if (hasMoved && fromOneLine(currentTarget.value) === editing?.draftText) updateCursor(id, start, end)
  }

  /** Returns whether the key was a special key for formulas. */
  const runFormulaKey = (event: KeyboardEvent<Field>): boolean => {
    const { key, shiftKey, ctrlKey, metaKey } = event
    const step = ARROW_STEPS[key]
    if (step) return stepFormulaPoint(id, step, { extend: shiftKey, jump: ctrlKey || metaKey })
    if (key === 'F4') cycleRefAbsolute(id, caretOf(event.currentTarget)[0])
    if (key === 'F2') toggleManualFormulaCaretMode(id)
    return key === 'F4' || key === 'F2'
  }

  const handleEditorKeyDown = (event: KeyboardEvent<Field>) => {
    if (event.nativeEvent.isComposing) return
    const move = commitMoveOf(event)
    if (move || event.key === 'Escape') {
      event.preventDefault()
      if (move) commitEdit(id, move)
      else cancelEdit(id)
      return focusSheet()
    }
    // The browser tells of a moved caret only later, and fast keys come first.
    reportCaret(event)
    if (editing && isFormulaText(editing.draftText) && runFormulaKey(event)) event.preventDefault()
  }

  return {
    autoComplete: 'off',
    spellCheck: false,
    onKeyDown: handleEditorKeyDown,
    onSelect: reportCaret,
    onChange: ({ currentTarget }: ChangeEvent<Field>) =>
      updateDraft(id, fromOneLine(currentTarget.value), ...caretOf(currentTarget)),
  }
}
