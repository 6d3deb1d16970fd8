/*
 * Lays out the bar above a worksheet: its name, its source, and buttons to add totals, save and
 * export. Saving by button, by shortcut or from the export dialog runs through the same function,
 * which reports the result as a toast and notes the time of a success. That time, together with
 * the store's dirty and draft flags, decides how the save button looks. Renaming goes its own way
 * through the store and doesn't touch the save state here.
 */
import { Check, Download, FileSpreadsheet, Save, Sigma } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconTile } from '@/frontend/ui/IconTile'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { RenameField } from '@/frontend/ui/RenameField'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { addTotalsRow } from '@/frontend/worksheets/actions/modeling'
import { commitEdit } from '@/frontend/worksheets/actions/mutateWorkbook'
import { useExportDialog } from '@/frontend/worksheets/export/useExportDialog'
import { keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { SourcePill } from './SourcePill'

/**
 * How long the save button keeps its check mark, in milliseconds.
 */
const JUST_SAVED_MS = 1800

/**
 * The catch covers the renaming alone, so the list of saved worksheets is loaded again even after
 * a failure.
 */
const rename = async (id: string, name: string): Promise<void> => {
  await useWorksheetStore
    .getState()
    .renameWorkbook(id, name)
    .catch((error: unknown) => reportFailure(error, 'Failed to rename worksheet'))
  await useWorkbenchStore.getState().loadSavedWorksheets()
}

/** Returns whether the workbook is saved. */
const saveAndTell = async (id: string): Promise<boolean> => {
  try {
    const saved = await useWorksheetStore.getState().saveWorkbook(id)
    // Nothing was saved, yet nothing was thrown: no toast appears, and the caller learns it from
    // the false.
    if (!saved) return false
    showToast(`Saved "${saved.name}" to Worksheets`, 'success')
    // Not awaited, so the button can confirm the save before the list has been loaded again.
    void useWorkbenchStore.getState().loadSavedWorksheets()
    useOnboardingStore.getState().completeChecklistStep('open_worksheet_or_insight')
    return true
  } catch (error) {
    reportFailure(error, 'Failed to save worksheet')
    return false
  }
}

/**
 * The name is a button until it is clicked, then a field. Both share `look`, so that size and type
 * stay the same when one replaces the other.
 */
const WorkbookName = () => {
  const { id, focusSheet } = useWorksheet()
  const name = useScene(({ workbook }) => workbook.name)
  const [editingTitle, setEditingTitle] = useState(false)
  const look = 'h-7 min-w-16 max-w-[32cqw] @lg:shrink-0 font-semibold text-lg tracking-tight'
  return editingTitle ? (
    <RenameField
      aria-label="Worksheet name"
      name={name}
      className={look}
      onRename={(typed) => void rename(id, typed)}
      onEnd={(byKey) => {
        // The field vanishes with this. After a key the focus would be lost with it, so it goes
        // back to the sheet; if the editing ended otherwise, for instance by a click elsewhere,
        // the focus isn't pulled away.
        setEditingTitle(false)
        if (byKey) focusSheet()
      }}
    />
  ) : (
    <Tooltip text="Click to rename Worksheet" side="bottom">
      <button
        type="button"
        onClick={() => setEditingTitle(true)}
        className={cx(
          look,
          'cursor-text truncate rounded-md border border-transparent px-1.5 text-left transition-colors hover:border-hairline',
        )}
      >
        {name}
      </button>
    </Tooltip>
  )
}

export const WorksheetHeader = () => {
  const { id } = useWorksheet()
  const isDirty = useWorksheetStore((state) => state.isWorkbookDirty(id))
  const isDraft = useScene(({ workbook }) => workbook.isDraft)
  const [savedAt, setSavedAt] = useState<number>()
  // A draft counts as unsaved even when nothing has been changed in it.
  const isUnsaved = isDirty || isDraft
  // An edit made while the check mark is showing ends it at once, without waiting for the timer,
  // and the button reads "Save" again.
  const justSaved = savedAt !== undefined && !isUnsaved

  // Each save sets a new time, which clears the running timer and starts a full one: after saves
  // at 0 and 1,000 ms the check mark goes at 2,800 ms, not at 1,800. The cleanup also stops the
  // timer when the header is unmounted.
  useEffect(() => {
    if (savedAt === undefined) return
    const timer = setTimeout(() => setSavedAt(undefined), JUST_SAVED_MS)
    return () => clearTimeout(timer)
  }, [savedAt])

  // saveAndTell reports failures itself and answers false, so callers can drop this promise; a
  // failed save leaves savedAt as it was.
  const save = async () => {
    if (await saveAndTell(id)) setSavedAt(Date.now())
  }
  const exporting = useExportDialog(save)
  useShortcut('CmdOrCtrl+S', () => void save())

  return (
    <Toolbar aria-label="Worksheet" wraps className="@container shrink-0 sm:flex-nowrap">
      <IconTile icon={FileSpreadsheet} tone="mint" />
      <WorkbookName />
      <SourcePill />
      <ToolbarSpacer />
      <Tooltip text="Append a bold Totals row with automatic SUM / AVERAGE / COUNTA formulas">
        <Button icon={Sigma} iconWhen="compact" onMouseDown={keepFocus} onClick={() => addTotalsRow(id)}>
          + Totals Row
        </Button>
      </Tooltip>
      <Tooltip text={`Save Worksheet to Library (${shortcutText('CmdOrCtrl+S')})`}>
        <Button
          variant={justSaved ? 'done' : 'standard'}
          icon={justSaved ? Check : Save}
          iconWhen="tiny"
          className="@min-[660px]:min-w-20"
          onMouseDown={keepFocus}
          onClick={() => void save()}
        >
          {isUnsaved ? 'Save' : 'Saved'}
        </Button>
      </Tooltip>
      <Tooltip text="Export Workbook to Excel, Apple Numbers, Google Sheets, or CSV">
        <Button
          variant="primary"
          icon={Download}
          iconWhen="tiny"
          onMouseDown={keepFocus}
          onClick={() => {
            // Comes before the dialog opens, so that text still being typed into a cell is part of
            // the workbook that gets exported.
            commitEdit(id, 'none')
            exporting.open()
          }}
        >
          Export
        </Button>
      </Tooltip>
      {exporting.dialog}
    </Toolbar>
  )
}
