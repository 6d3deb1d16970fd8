/*
 * Holds a cell edit as a draft in `session.editing`, apart from the stored cells, and offers
 * writes that need no draft. An edit begins in the cell or in the formula bar, provided that no
 * lock or refresh refuses the cell. While it runs, changes of text and caret pass through
 * `updateEdit`, which does nothing once the edit is gone. `cancelEdit` drops the draft and goes
 * back to where it began. `setCellInput` goes past the draft and writes through `mutateWorkbook`.
 */
import { showToast } from '@/frontend/shell/toasts'
import { activePoint, canInsertFormulaRefAt } from '@/frontend/worksheets/formulaDraft'
import { type CellEditState, getEditableCellText, selectionAt } from '@/frontend/worksheets/session'
import { updateWorkbook } from '@/frontend/worksheets/worksheetStore'
import { evaluateFormulaPreview } from '@/shared/worksheets/calculation/evaluate'
import type { NumberFormat } from '@/shared/worksheets/cellFormat'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import type { CellCoord } from '@/shared/worksheets/cellRange'
import { cellAt, withCells } from '@/shared/worksheets/cellRows'
import { type CellScalar, EMPTY } from '@/shared/worksheets/cellScalar'
import { coordToA1 } from '@/shared/worksheets/references'
import { changeSheet, mutateWorkbook } from './mutateWorkbook'
import { activeCell, findScene, holdToSheet, type Scene, updateSession } from './scene'
import { awaitedBlock, isCoordInsideSource, lockedBlock, refuseWhileRefreshing } from './sourceLock'
import { typedCell } from './typedCell'

const beginEdit = (
  scene: Scene,
  editCoord: CellCoord,
  source: CellEditState['source'],
  text?: string,
): CellEditState => {
  // An empty `text` is kept as an empty draft; just a missing one loads the cell's own text. The
  // caret goes to the end, so a draft of `=A1` starts with both cursor ends at 3.
  const draftText = text ?? getEditableCellText(cellAt(scene.sheet.cells, editCoord.row, editCoord.col))
  return {
    draftText,
    source,
    editSheetId: scene.sheet.id,
    editCoord,
    cursorStart: draftText.length,
    cursorEnd: draftText.length,
    pointState: null,
    manualCaretMode: false,
    programmaticRev: 0,
  }
}

/**
 * Tells the user why when it refuses, so ask it last, when nothing else stands against the edit.
 * The lock is looked at first, and its message ends the check, so one refusal doesn't give two.
 */
const refusesEdit = (scene: Scene, cell: CellCoord): boolean => {
  if (isCoordInsideSource(lockedBlock(scene), cell)) {
    showToast('Source cells are locked — click 🔒 to unlock local edits')
    return true
  }
  const isAwaited = isCoordInsideSource(awaitedBlock(scene), cell)
  if (isAwaited) refuseWhileRefreshing()
  return isAwaited
}

/** Starts with the typed text, or else with the cell's own. Does nothing while another edit is running. */
export const startCellEdit = (id: string, cell: CellCoord, typed?: string): void => {
  const scene = findScene(id)
  // The running edit is tested before `refusesEdit`: otherwise a call that is ignored anyway could
  // still show a message about the lock.
  if (!scene || scene.session.editing || refusesEdit(scene, cell)) return
  updateSession(id, {
    ...selectionAt(cell),
    editing: beginEdit(scene, cell, 'cell', typed),
    sought: [cell],
  })
}

/** An edit that runs in the cell moves to the bar, with its text and caret. */
export const startFormulaBarEdit = (id: string): void => {
  const scene = findScene(id)
  if (!scene) return
  const { editing, anchor } = scene.session
  // Patching `source` alone keeps the draft. A new edit takes the anchor, the one cell of a larger
  // selection that the bar writes to.
  if (editing) updateEdit(id, () => ({ source: 'formulaBar' }))
  else if (!refusesEdit(scene, anchor)) updateSession(id, { editing: beginEdit(scene, anchor, 'formulaBar') })
}

/**
 * The patch is worked out from the edit as it is now, and fields that it leaves out keep their
 * values.
 */
export const updateEdit = (id: string, patch: (editing: CellEditState) => Partial<CellEditState>): void => {
  const editing = findScene(id)?.session.editing
  if (editing) updateSession(id, { editing: { ...editing, ...patch(editing) } })
}

/**
 * Changed text drops the pointed reference. Manual caret mode can end here but not begin: it lasts
 * while the new caret place takes no reference.
 */
export const updateDraft = (id: string, draftText: string, cursorStart: number, cursorEnd: number): void =>
  updateEdit(id, ({ manualCaretMode }) => ({
    draftText,
    cursorStart,
    cursorEnd,
    pointState: null,
    manualCaretMode: manualCaretMode && !canInsertFormulaRefAt(draftText, cursorStart),
  }))

/**
 * `activePoint` gets the new caret merged in, because `editing` still holds the old one.
 */
export const updateCursor = (id: string, cursorStart: number, cursorEnd: number): void =>
  updateEdit(id, (editing) => ({
    cursorStart,
    cursorEnd,
    pointState: activePoint({ ...editing, cursorStart, cursorEnd }),
  }))

export const cancelEdit = (id: string): void => {
  const scene = findScene(id)
  const editing = scene?.session.editing
  if (!scene || !editing) return
  // The user may have gone to another sheet during the edit, so the sheet where it began is shown
  // again. That changes the workbook along with the session, and both go into one update.
  const { editSheetId, editCoord: cell } = editing
  updateWorkbook(id, {
    workbook: { ...scene.workbook, activeSheetId: editSheetId },
    session: { ...scene.session, ...selectionAt(cell), editing: null, sought: [cell] },
  })
}

interface CellInputOptions {
  label?: string
  /** How many rows below get the input too, with the references of a formula moved along. */
  fillDownRowCount?: number
  numberFormat?: NumberFormat
}

/** Writes into a cell of the shown sheet without an edit, whatever the source lock says. Returns whether it did. */
export const setCellInput = (
  id: string,
  cell: CellCoord,
  input: string,
  options: CellInputOptions = {},
): boolean => {
  const { label = `Update ${coordToA1(cell.row, cell.col)}`, fillDownRowCount = 0, numberFormat } = options
  return mutateWorkbook(id, label, (scene) => {
    // A negative count is treated as 0. From row 4 with a count of 2, rows 4, 5 and 6 are written
    // with `rowsDown` 0, 1 and 2, as far as the sheet reaches.
    const last = holdToSheet(scene.sheet, { ...cell, row: cell.row + Math.max(0, fillDownRowCount) })
    const cells = withCells(scene.sheet.cells, (draft) => {
      for (let row = cell.row; row <= last.row; row++) {
        draft.set(
          row,
          cell.col,
          typedCell(draft.at(row, cell.col), input, { numberFormat, rowsDown: row - cell.row }),
        )
      }
    })
    return {
      workbook: changeSheet(scene, { cells }),
      selection: { anchor: cell, focus: last },
      sought: [cell],
    }
  })
}

export const wrapActiveCellWithIferror = (id: string): void => {
  const scene = findScene(id)
  // The leading `=` has to go before the text is put inside the call: `=A1/B1` becomes
  // `=IFERROR(A1/B1, 0)`. A cell without a formula leaves `inner` undefined and is not touched.
  const inner = scene && activeCell(scene)?.formula?.raw.trim().replace(/^=/, '')
  if (scene && inner !== undefined) {
    setCellInput(id, scene.session.anchor, `=IFERROR(${inner}, 0)`, { label: 'Wrap with IFERROR' })
  }
}

/** What the text would give as a formula of the edited sheet. Nothing is stored. */
export const evaluateLivePreview = (id: string, text: string): CellScalar => {
  const scene = findScene(id)
  if (!scene || !isFormulaText(text)) return EMPTY
  // During an edit the shown sheet can be another one, so the sheet of the edit comes first; the
  // shown one serves when no edit runs.
  return evaluateFormulaPreview(scene.workbook, scene.session.editing?.editSheetId ?? scene.sheet.id, text)
}

/** Opening the picker scrolls to the cell that it writes to. */
export const setFormulaPickerOpen = (id: string, isFormulaPickerOpen: boolean): void => {
  const session = findScene(id)?.session
  if (!session) return
  // Closing hands back the present `sought`, so it asks for no new scroll.
  updateSession(id, { isFormulaPickerOpen, sought: isFormulaPickerOpen ? [session.anchor] : session.sought })
}

export const toggleFormulaPicker = (id: string): void =>
  setFormulaPickerOpen(id, !findScene(id)?.session.isFormulaPickerOpen)
