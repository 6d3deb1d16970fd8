/*
 * Gives a parent component the export dialog to render and a function that opens it.
 */
import { useState } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import type { ExportChoices } from './workbookExport'

/**
 * The dynamic import lets the dialog's code load separately from this hook.
 */
const WorksheetExportModal = lazyPart(() => import('./WorksheetExportModal'), 'WorksheetExportModal')

const FIRST_CHOICES: ExportChoices = {
  target: 'excel',
  scope: 'all_sheets',
  opensFile: true,
  opensInNumbers: true,
  sanitizesCsv: true,
  showsDetails: false,
}

/** The dialog while it is open. Its choices last from one opening to the next. */
export const useExportDialog = (onSave: () => Promise<void>) => {
  const [exportModalOpen, setExportModalOpen] = useState(false)
  // Kept here because closing unmounts the dialog, and its own state, such as a typed file name,
  // goes with it.
  const [choices, setChoices] = useState(FIRST_CHOICES)
  return {
    open: () => setExportModalOpen(true),
    dialog: exportModalOpen && (
      <AwaitParts>
        <WorksheetExportModal
          choices={choices}
          onChange={(patch) => setChoices({ ...choices, ...patch })}
          onSaveWorkbook={onSave}
          onClose={() => setExportModalOpen(false)}
        />
      </AwaitParts>
    ),
  }
}
