/*
 * Puts references into a formula draft while the user picks cells with pointer or arrow keys. The
 * edit state remembers the span of text that the last pick wrote, so the next pick replaces it
 * instead of adding another. The shown sheet may differ from the edited one, and the reference
 * then carries the sheet name. Every change to the draft goes through `updateEdit`.
 */
import { activePoint, canPoint } from '@/frontend/worksheets/formulaDraft'
import { type CellEditState, type CellSelection, selectionAt } from '@/frontend/worksheets/session'
import { cycleReferenceAbsolute } from '@/shared/worksheets/formula/rewrite'
import { updateEdit } from './editing'
import { addressOf, findScene, holdSelection, holdToSheet, selectedRange, updateSession } from './scene'
import { type Step, stepFrom } from './selecting'

/**
 * Collapses the caret to one offset. The counter rises even if the offset is the same, so each
 * such write can be told from the last.
 */
const caretAt = (editing: CellEditState, offset: number) => ({
  cursorStart: offset,
  cursorEnd: offset,
  programmaticRev: editing.programmaticRev + 1,
})

/** Writes the range of the shown sheet into the draft, in place of the one pointed at before. */
export const setFormulaPointRange = (id: string, corners: CellSelection): void => {
  const sheet = findScene(id)?.sheet
  if (!sheet) return
  updateEdit(id, (editing) => {
    const { draftText, editSheetId, cursorStart, cursorEnd } = editing
    const held = holdSelection(sheet, corners)
    const reference = addressOf(selectedRange(held), sheet.id === editSheetId ? undefined : sheet.name)
    // Without an active point, the selected text is replaced, or the reference goes in at the
    // caret. In "=SUM(" with the caret at 5, B3 gets the span 5 to 7; extending to B3:D9 replaces
    // just that and ends at 10.
    const { start, end } = activePoint(editing)?.span ?? { start: cursorStart, end: cursorEnd }
    const span = { start, end: start + reference.length }
    return {
      draftText: draftText.slice(0, start) + reference + draftText.slice(end),
      pointState: { sheetId: sheet.id, ...held, span },
      manualCaretMode: false,
      ...caretAt(editing, span.end),
    }
  })
}

/** Returns whether the arrow key has pointed at a cell. If not, the key moves the caret. */
export const stepFormulaPoint = (id: string, step: Step, { extend = false, jump = false } = {}): boolean => {
  const scene = findScene(id)
  const editing = scene?.session.editing
  if (!scene || !editing || editing.manualCaretMode || !canPoint(editing)) return false
  const { sheet, session } = scene
  const point = activePoint(editing)
  // The edited cell is a starting point only on its own sheet; elsewhere the selection's anchor
  // serves.
  const base = point ?? selectionAt(sheet.id === editing.editSheetId ? editing.editCoord : session.anchor)
  // Extending moves the focus and keeps the anchor. A plain step leaves from the anchor: down from
  // B3:D9 leads to B4.
  const cell = stepFrom(sheet, holdToSheet(sheet, extend ? base.focus : base.anchor), step, jump)
  setFormulaPointRange(id, { anchor: extend && point ? point.anchor : cell, focus: cell })
  // Merges into the session as just stored; spreading the `session` read above would bring back
  // the old draft.
  updateSession(id, { sought: [cell] })
  return true
}

export const toggleManualFormulaCaretMode = (id: string): void =>
  updateEdit(id, ({ manualCaretMode }) => ({ manualCaretMode: !manualCaretMode, pointState: null }))

/** A1, $A$1, A$1, $A1 and round again, for the reference at the caret. */
export const cycleRefAbsolute = (id: string, offset: number): void =>
  updateEdit(id, (editing) => {
    const { draftText, pointState: point } = editing
    const { formula, cursorEnd } = cycleReferenceAbsolute(draftText, offset)
    // Inside the pointed reference, both ends included, only the end of the span moves: B3 at 1 to
    // 3 becomes $B$3 at 1 to 5. A change elsewhere may shift the text under the span, so the point
    // is dropped.
    const isInPoint = point !== null && point.span.start <= offset && offset <= point.span.end
    const grown = formula.length - draftText.length
    return {
      draftText: formula,
      pointState: isInPoint ? { ...point, span: { ...point.span, end: point.span.end + grown } } : null,
      ...caretAt(editing, cursorEnd),
    }
  })
