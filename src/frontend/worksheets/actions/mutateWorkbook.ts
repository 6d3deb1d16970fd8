import { scheduleDraftAutosave } from '@/frontend/worksheets/draftAutosave'
import {
  type CellSelection,
  hasTypedChanges,
  selectionAt,
  type UndoSnapshot,
  type WorksheetSession,
} from '@/frontend/worksheets/session'
import { updateWorkbook, useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import {
  ChangedCells,
  createRecalculator,
  type Recalculator,
} from '@/shared/worksheets/calculation/recalculate'
import { type CellCoord, isSameRange } from '@/shared/worksheets/cellRange'
import { withCells } from '@/shared/worksheets/cellRows'
import { activeSheetOf, type OpenSheet, type OpenWorkbook, withSheet } from '@/shared/worksheets/openWorkbook'
import { coordToA1 } from '@/shared/worksheets/references'
import { findScene, findSheet, growTo, holdSelection, holdToSheet, type Scene, wholeSheet } from './scene'
import { awaitedBlock, refuseWhileRefreshing } from './sourceLock'
import { typedCell } from './typedCell'

const UNDO_DEPTH = 60

export interface MutationResult {
  workbook: OpenWorkbook
  /** Unchanged when absent. */
  selection?: CellSelection
  /** What the grid scrolls to. */
  sought?: CellCoord[]
}

/** Returns undefined if the change is refused, or if there is nothing to change. */
type Change = (scene: Scene) => MutationResult | undefined

const recalculators = new WeakMap<object, Recalculator>()

/** Each call evaluates what depends on the cells that have changed since the last call. */
export const recalculatorOf = ({ opening }: WorksheetSession): Recalculator => {
  const recalculator = recalculators.get(opening) ?? createRecalculator()
  recalculators.set(opening, recalculator)
  return recalculator
}

/** After a change the cut cells may have moved, or hold something new: pasting must not remove them. */
const turnCutIntoCopy = (workbookId: string): void => {
  const { internalClipboard: record } = useWorksheetStore.getState()
  if (record?.isCut && record.workbookId === workbookId) {
    useWorksheetStore.setState({ internalClipboard: { ...record, isCut: false } })
  }
}

/** Whether the change gives other contents or another place to source cells that are being refreshed. */
const touchesAwaited = (scene: Scene, changed: OpenWorkbook): boolean =>
  scene.workbook.sheets.some((sheet) => {
    const block = awaitedBlock({ ...scene, sheet })
    if (!block) return false
    const after = findSheet(changed, sheet.id)
    const isInPlace = after?.sourceBinding && isSameRange(after.sourceBinding, block)
    return !isInPlace || new ChangedCells(sheet.cells, after.cells).mayReach(block)
  })

/** Every change passes here, also one that is undone. False if it is refused. */
const storeChange = (result: MutationResult, before: WorksheetSession): boolean => {
  const scene = findScene(result.workbook.id)
  if (scene && touchesAwaited(scene, result.workbook)) {
    refuseWhileRefreshing()
    return false
  }
  const workbook = recalculatorOf(before)({ ...result.workbook, updatedAt: new Date().toISOString() })
  const sheet = activeSheetOf(workbook)
  if (!sheet) return false
  // With other rows or columns, the marquee would outline cells that were never copied.
  const shown = scene?.sheet
  const isReshaped = shown?.id === sheet.id && !isSameRange(wholeSheet(shown), wholeSheet(sheet))
  const selection = holdSelection(sheet, result.selection ?? before)
  const session = {
    ...before,
    ...selection,
    editing: null,
    marquee: isReshaped ? null : before.marquee,
    sought: result.sought ?? before.sought,
  }
  updateWorkbook(workbook.id, { workbook, session, dirty: true })
  turnCutIntoCopy(workbook.id)
  scheduleDraftAutosave(workbook)
  return true
}

const withSnapshot = (stack: UndoSnapshot[], label: string, { workbook, session }: Scene): UndoSnapshot[] => [
  ...stack.slice(1 - UNDO_DEPTH),
  {
    label,
    sheets: workbook.sheets,
    activeSheetId: workbook.activeSheetId,
    anchor: session.anchor,
    focus: session.focus,
  },
]

const storeStep = (scene: Scene, label: string, result: MutationResult): boolean => {
  const undoStack = withSnapshot(scene.session.undoStack, label, scene)
  return storeChange(result, { ...scene.session, undoStack, redoStack: [] })
}

const COMMIT_STEPS = { down: [1, 0], up: [-1, 0], right: [0, 1], left: [0, -1], none: [0, 0] } as const

export type CommitMove = keyof typeof COMMIT_STEPS

/** Writes the draft into its cell, and comes back to that cell's sheet. */
export const commitEdit = (id: string, move: CommitMove = 'down'): void => {
  const scene = findScene(id)
  const editing = scene?.session.editing
  if (!scene || !editing) return
  const { row, col } = editing.editCoord
  const sheet = findSheet(scene.workbook, editing.editSheetId) ?? scene.sheet
  const workbook = { ...scene.workbook, activeSheetId: sheet.id }
  const [dRow, dCol] = COMMIT_STEPS[move]
  // The sheet grows, so that a list can go on below the last row.
  const isTyped = hasTypedChanges(workbook, editing)
  const wanted = { row: row + dRow, col: col + dCol }
  const grown = isTyped ? growTo(sheet, wanted) : sheet
  const next = holdToSheet(grown, wanted)
  // For `none`, a click elsewhere has ended the edit: nothing may scroll under the pointer.
  const sought = move === 'none' ? undefined : [editing.editCoord, next]
  if (!isTyped) {
    const session = {
      ...scene.session,
      ...selectionAt(next),
      editing: null,
      ...(sought && { sought }),
    }
    updateWorkbook(id, { workbook, session })
    return
  }
  const cells = withCells(sheet.cells, (draft) =>
    draft.set(row, col, typedCell(draft.at(row, col), editing.draftText)),
  )
  // Undo leads to the edited cell, not to where the formula pointed last.
  const before = { workbook, sheet, session: { ...scene.session, ...selectionAt(editing.editCoord) } }
  storeStep(before, `Edit ${coordToA1(row, col)}`, {
    workbook: withSheet(workbook, { ...grown, cells }),
    selection: selectionAt(next),
    sought,
  })
}

/** Ends an open edit first: after a sort or a deletion it would land on another record. */
export const settledScene = (id: string): Scene | undefined => {
  commitEdit(id, 'none')
  return findScene(id)
}

/**
 * The one way to change what a workbook holds: with an undo entry, a recalculation and a draft. Returns whether it was
 * changed: a dialog that was refused stays open.
 */
export const mutateWorkbook = (id: string, label: string, change: Change): boolean => {
  const scene = settledScene(id)
  const result = scene && change(scene)
  return Boolean(scene && result && storeStep(scene, label, result))
}

/** The workbook with some fields of the shown sheet changed. */
export const changeSheet = ({ workbook, sheet }: Scene, patch: Partial<OpenSheet>): OpenWorkbook =>
  withSheet(workbook, { ...sheet, ...patch })

type Stack = 'undoStack' | 'redoStack'

const travel = (id: string, from: Stack, to: Stack): void => {
  const scene = findScene(id)
  const entry = scene?.session[from].at(-1)
  if (!scene || !entry) return
  const { workbook, session } = scene
  const { label, sheets, activeSheetId, ...selection } = entry
  storeChange(
    { workbook: { ...workbook, sheets, activeSheetId }, selection, sought: [selection.anchor] },
    { ...session, [from]: session[from].slice(0, -1), [to]: withSnapshot(session[to], label, scene) },
  )
}

export const undo = (id: string): void => travel(id, 'undoStack', 'redoStack')

export const redo = (id: string): void => travel(id, 'redoStack', 'undoStack')
