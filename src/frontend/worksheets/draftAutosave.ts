import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'
import { serializeWorkbook } from './serializeWorkbook'
import { inWorksheetTurn } from './worksheetTurns'

const DRAFT_DEBOUNCE_MS = 1500

/** A full disk may have room again by then. */
const RETRY_MS = 30_000

/** The timer of each workbook's next draft, until that is written. */
const draftTimers = new Map<string, ReturnType<typeof setTimeout>>()

/** Workbooks whose last draft failed. The user has been told, and isn't again after every change. */
const failing = new Set<string>()

const writeDraft = async (workbook: OpenWorkbook, isWanted: () => boolean): Promise<void> => {
  if (!isWanted()) return
  try {
    const json = await serializeWorkbook(workbook)
    if (!isWanted()) return
    await workbench.worksheets.saveDraft(json, workbook.id)
    failing.delete(workbook.id)
    if (isWanted()) draftTimers.delete(workbook.id)
  } catch (error) {
    if (!failing.has(workbook.id)) {
      showToast(`Could not autosave "${workbook.name}"\n${extractErrorMessage(error)}`, 'error')
    }
    failing.add(workbook.id)
    if (isWanted()) scheduleDraftAutosave(workbook, RETRY_MS)
  }
}

export const cancelDraftAutosave = (workbookId: string): void => {
  clearTimeout(draftTimers.get(workbookId))
  draftTimers.delete(workbookId)
}

/** Of a burst of changes only the last is written. */
export const scheduleDraftAutosave = (workbook: OpenWorkbook, delayMs = DRAFT_DEBOUNCE_MS): void => {
  cancelDraftAutosave(workbook.id)
  const timer = setTimeout(() => {
    void inWorksheetTurn(workbook.id, () =>
      writeDraft(workbook, () => draftTimers.get(workbook.id) === timer),
    )
  }, delayMs)
  draftTimers.set(workbook.id, timer)
}
