/*
 * Keeps which cell or draft column is open, which write dialog is shown and which new row is
 * highlighted, and turns the user's actions into staging, previewing, saving, inserting and
 * deleting. What is typed lives in the table's session and is read back through useRowChanges. A
 * cell goes from startEditingCell to commitActiveCell, which stages the value and may go on to
 * save it; a new row goes from focusNewRowColumn to handleCommitNewRow. On a production connection
 * both routes stop at a preview dialog first. Before a save or preview, a refused text is looked
 * up and its cell opened again instead.
 */
import { useEffect, useState } from 'react'
import type { LoadedIndex } from '@/frontend/grids/body/rowPlaces'
import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import type { TablePage } from '@/frontend/grids/table/useTablePage'
import { showToast } from '@/frontend/shell/toasts'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { hasDraftRow, type TypedDoubt } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { CellValue, RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { judgeEditability } from './editability'
import type { ColumnValues } from './editedValue'
import { discardDraftRow, findMisreadCell, insertDraftRow, previewDraftRow } from './insertDraftRow'
import { keyOfRow } from './rowKey'
import {
  executeApplyEdits,
  findRefusedEdit,
  holdRows,
  previewCellEdits,
  stageCellEdit,
  type UpdatePreview,
} from './saveCellEdits'
import { useRowChanges } from './useRowChanges'
import { findWriteTarget, type WriteTarget } from './writeTarget'

export interface EditMode {
  /** By the role. */
  isAllowed: boolean
  isOn: boolean
  setOn: (isOn: boolean) => void
}

export interface CellEditorState {
  kind: 'cell'
  /** The page as it was when the editor opened: what is typed goes into no other. */
  target: WriteTarget
  /**
   * An index into the loaded rows, not a position on screen: filtering changes the latter but not
   * this.
   */
  rowIndex: LoadedIndex
  column: TableColumn
  values: ColumnValues
  /** The staged value, else the loaded one. */
  shown: CellValue
  /** Why the shown value isn't saved. */
  doubt?: TypedDoubt
}

export interface TypedEdit {
  value: CellValue
  doubt?: TypedDoubt
}

/** Without a column, the new row is at hand but none of its cells is open. */
interface EditedDraft {
  kind: 'draft'
  column: TableColumn | undefined
}

/**
 * A save or a commit on a production connection opens its preview with confirmProduction set to
 * true. The delete question carries its target and key, so it doesn't depend on where the row is
 * by the time of the answer.
 */
export type WriteDialog =
  | { kind: 'update'; preview: UpdatePreview; confirmProduction: boolean }
  | { kind: 'insert'; sqlPreview: string; confirmProduction: boolean }
  | { kind: 'delete'; target: WriteTarget; primaryKey: RowValues }

const HIGHLIGHT_MS = 2500

/** Which cell is open and which question is asked. What is typed stays with the table's session. */
export const useTableEditing = ({ table, rows, columns, places, loading }: TablePage, mode: EditMode) => {
  const fullName = table?.fullName ?? ''
  const profile = useWorkbenchStore(findActiveProfile)
  const isProduction = profile?.environment === 'production'
  const editability = judgeEditability(table, profile, mode.isAllowed)
  const { canEdit, canAddRow } = editability
  const cellEdits = useRowChanges(({ unsaved }) => unsaved.cellEdits)
  const hasDraft = useRowChanges(({ unsaved }) => hasDraftRow(unsaved))
  const [editor, setEditor] = useState<CellEditorState | EditedDraft>()
  const [dialog, setDialog] = useState<WriteDialog>()
  const [insertedRow, setInsertedRow] = useState<RowValues>()

  // A draft that was left behind is in sight again when the user comes back.
  useEffect(() => {
    if (hasDraft && canAddRow) mode.setOn(true)
  }, [hasDraft, canAddRow, mode.setOn])

  useEffect(() => {
    // A second insert within the 2500 ms cancels the first timer, so the newer row gets its full
    // time instead of being cleared early.
    if (!insertedRow) return
    const timer = setTimeout(() => setInsertedRow(undefined), HIGHLIGHT_MS)
    return () => clearTimeout(timer)
  }, [insertedRow])

  // Closing a cell's editor stages its text, and staged edits keep the loaded rows in place.
  if (editor && (!mode.isOn || (loading && editor.kind === 'cell'))) setEditor(undefined)

  const isOpen = editor !== undefined || dialog !== undefined
  // What holdRows returns becomes the effect's cleanup, which runs once editor and dialog are both
  // closed, the table changes or the grid unmounts. As isOpen is a boolean, going straight from
  // one cell to another, or from an editor to a dialog, keeps the same hold.
  useEffect(() => (isOpen ? holdRows(fullName) : undefined), [isOpen, fullName])

  const closeDialog = () => setDialog(undefined)

  const valuesOf = ({ name }: TableColumn): ColumnValues => rows.map(cellReader(name))

  const startEditingCell = (rowIndex: LoadedIndex, column: TableColumn) => {
    const target = findWriteTarget(fullName)
    const row = rows[rowIndex]
    if (!target || !row || !canEdit || column.isPrimaryKey) return
    const loaded = cellReader(column.name)(row) ?? null
    // The default stands in for undefined only, so a cell that holds 5 and is staged as null opens
    // with null, not with 5.
    const { newValue: shown = loaded, doubt } =
      target.session.unsaved.cellEdits.find(
        (edit) => edit.rowIndex === rowIndex && edit.column === column.name,
      ) ?? {}
    // Has to come before the editor is set: a render that finds an editor while the mode is off
    // closes it.
    mode.setOn(true)
    // The loaded value leads the list and occurs again in the column that follows, so an index
    // into values is not a row index.
    setEditor({ kind: 'cell', target, rowIndex, column, values: [loaded, ...valuesOf(column)], shown, doubt })
  }

  /** A text that isn't accepted opens again, also where the filter hides it. */
  const reopenRefused = async (): Promise<boolean> => {
    const refused = await findRefusedEdit(fullName)
    if (!refused) return false
    const rowIndex = refused.rowIndex as LoadedIndex
    if (places.positionOf(rowIndex) === undefined) useWorkbenchStore.getState().setGridFilter('')
    const column = columns.find(({ name }) => name === refused.column)
    if (column) startEditingCell(rowIndex, column)
    // True even if no column matches and nothing opens: the callers must stop while a text is
    // refused.
    return true
  }

  const handlePreviewSql = async (confirmProduction: boolean) => {
    if (await reopenRefused()) return
    const preview = await previewCellEdits(fullName)
    if (preview) setDialog({ kind: 'update', preview, confirmProduction })
  }

  const handleSaveChanges = async (silentPatch: boolean) => {
    // In production silentPatch has no effect, because the preview takes the place of the direct
    // save.
    if (isProduction) await handlePreviewSql(true)
    else if (!(await reopenRefused())) await executeApplyEdits(fullName, { silentPatch })
  }

  const draftColumns = columns.filter(({ isEditableInNewRow }) => isEditableInNewRow)
  const focusNewRowColumn = (column: TableColumn | undefined) => setEditor({ kind: 'draft', column })

  const handlePreviewInsertSql = async (confirmProduction: boolean) => {
    // The draft is only previewed if none of its cells was misread. Both calls can name a column,
    // which is then focused; with no outcome, or an unknown column, the editor stays as it is.
    const outcome = (await findMisreadCell(fullName)) ?? (await previewDraftRow(fullName))
    if (outcome?.kind === 'previewed')
      return setDialog({ kind: 'insert', sqlPreview: outcome.sqlPreview, confirmProduction })
    const refused = draftColumns.find(({ name }) => name === outcome?.column)
    if (refused) focusNewRowColumn(refused)
  }

  // Callers get here after a wait, so the updater looks at the editor as it is now, not as it was
  // in their render. A cell that the user opened meanwhile stays open.
  const openDraft = (find: (open: TableColumn | undefined) => TableColumn | undefined) =>
    setEditor((open) => (open?.kind === 'cell' ? open : { kind: 'draft', column: find(open?.column) }))
  const startNextRow = () => openDraft(() => draftColumns[0])

  const executeInsertRow = async () => {
    // An open insert dialog means that this call is its confirmation. The misread check is then
    // skipped, as the preview has already made it, and the next row is started here after the
    // reply instead of by insertDraftRow.
    const isConfirmed = dialog?.kind === 'insert'
    const misread = isConfirmed ? undefined : await findMisreadCell(fullName)
    const outcome = misread ?? (await insertDraftRow(fullName, isConfirmed ? undefined : startNextRow))
    if (isConfirmed) {
      closeDialog()
      startNextRow()
    }
    if (outcome?.kind === 'inserted') setInsertedRow(outcome.row)
    // An insert that succeeded can still bring a refusal, so a row may be highlighted and a column
    // opened by the same reply. If the refused column isn't among the draft's, the one that is
    // open stays.
    const refusal = outcome?.kind === 'inserted' ? outcome.refusal : outcome
    if (refusal) openDraft((open) => draftColumns.find(({ name }) => name === refusal.column) ?? open)
  }

  return {
    ...editability,
    fullName,
    isProduction,
    isAllowed: mode.isAllowed,
    editMode: mode.isOn && canAddRow,
    cellEdits,
    hasDraft,
    draftColumns,
    editor,
    dialog,
    /** The row that was inserted a moment ago. */
    insertedRow,
    closeEditor: () => setEditor(undefined),
    closeDialog,
    handlePreviewSql,
    handleSaveChanges,
    focusNewRowColumn,
    handlePreviewInsertSql,
    executeInsertRow,

    toggleEditMode: () => {
      if (mode.isOn && hasDraft) showToast('Save or discard your draft new row before exiting Editing mode')
      else mode.setOn(!mode.isOn)
    },

    valuesOf,
    startEditingCell,

    commitActiveCell: (
      { target, rowIndex, column }: CellEditorState,
      { value, doubt }: TypedEdit,
      autoSave: boolean,
    ) => {
      // The value goes to the page on which the editor was opened. Saving follows only if
      // stageCellEdit reports success, and in production that means a preview dialog even with
      // autoSave on.
      if (stageCellEdit(target, rowIndex, column.name, value, doubt) && autoSave) void handleSaveChanges(true)
    },

    handleJumpToNewRow: () => {
      if (!canAddRow || loading) return
      // Clears the failure of an earlier attempt before the draft is opened again.
      findWriteTarget(fullName)?.change({ draftFailure: undefined })
      mode.setOn(true)
      focusNewRowColumn(draftColumns[0])
    },

    handleCommitNewRow: async () => {
      if (canAddRow) await (isProduction ? handlePreviewInsertSql(true) : executeInsertRow())
    },

    /** Returns whether the draft is gone: one that is being inserted stays. */
    discardDraft: () => {
      const isGone = discardDraftRow(fullName)
      // Only an editor of the draft is closed; an open cell of a loaded row is left alone.
      if (isGone) setEditor((open) => (open?.kind === 'draft' ? undefined : open))
      return isGone
    },

    handleRequestDeleteRow: (row: RowValues) => {
      const target = findWriteTarget(fullName)
      if (target && canEdit)
        setDialog({ kind: 'delete', target, primaryKey: keyOfRow(target.session.table, row) })
    },
  }
}

export type TableEditing = ReturnType<typeof useTableEditing>
