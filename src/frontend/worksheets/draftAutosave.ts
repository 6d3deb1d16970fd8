import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extractErrorMessage } from '@/shared/errorMessage'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument, WorksheetSheet } from '@/shared/worksheets/workbookDocument'

export const DRAFT_DEBOUNCE_MS = 1500

/** The one draft of each workbook that waits for its turn. */
const draftTimers = new Map<string, ReturnType<typeof setTimeout>>()

/** Workbooks whose last draft failed. The user has been told, and isn't again after every change. */
const failing = new Set<string>()

/** One write at a time: a large workbook takes a second. */
let lastWrite = Promise.resolve()

const SLICE_MS = 8

/** The form of files, made in slices between which the page draws and takes keys. */
const toDocumentInSlices = async (workbook: OpenWorkbook): Promise<WorkbookDocument> => {
  const sheets: WorksheetSheet[] = []
  let sliceEnd = performance.now() + SLICE_MS
  for (const sheet of workbook.sheets) {
    const cells: WorksheetSheet['cells'] = {}
    for (const [row, rowCells] of sheet.cells.entries()) {
      rowCells?.forEach((cell, col) => {
        if (cell) cells[makeCellKey(row, col)] = cell
      })
      if (performance.now() < sliceEnd) continue
      await new Promise((resume) => setTimeout(resume))
      sliceEnd = performance.now() + SLICE_MS
    }
    sheets.push({ ...sheet, cells })
  }
  return { ...workbook, sheets }
}

const writeDraft = async (workbook: OpenWorkbook, isWanted: () => boolean): Promise<void> => {
  if (!isWanted()) return
  try {
    const document = await toDocumentInSlices(workbook)
    if (!isWanted()) return
    draftTimers.delete(workbook.id)
    await workbench.worksheets.saveDraft(document)
    failing.delete(workbook.id)
  } catch (error) {
    if (!failing.has(workbook.id)) {
      showToast(`Could not autosave "${workbook.name}"\n${extractErrorMessage(error)}`, 'error')
    }
    failing.add(workbook.id)
  }
}

export const cancelDraftAutosave = (workbookId: string): void => {
  clearTimeout(draftTimers.get(workbookId))
  draftTimers.delete(workbookId)
}

/** Of a burst of changes only the last is written. */
export const scheduleDraftAutosave = (workbook: OpenWorkbook): void => {
  cancelDraftAutosave(workbook.id)
  const timer = setTimeout(() => {
    lastWrite = lastWrite.then(() => writeDraft(workbook, () => draftTimers.get(workbook.id) === timer))
  }, DRAFT_DEBOUNCE_MS)
  draftTimers.set(workbook.id, timer)
}
