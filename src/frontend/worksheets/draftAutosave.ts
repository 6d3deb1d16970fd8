import { IPC_CHANNELS } from '@/bridge/channels'
import { socket } from '@/frontend/shell/link'
import { showToast } from '@/frontend/shell/toasts'
import { extractErrorMessage } from '@/shared/errorMessage'
import { makeCellKey } from '@/shared/worksheets/cellRange'
import type { OpenWorkbook } from '@/shared/worksheets/openWorkbook'

export const DRAFT_DEBOUNCE_MS = 1500

/** The one draft of each workbook that waits for its turn. */
const draftTimers = new Map<string, ReturnType<typeof setTimeout>>()

/** Workbooks whose last draft failed. The user has been told, and isn't again after every change. */
const failing = new Set<string>()

/** One write at a time: a large workbook takes a second. */
let lastWrite = Promise.resolve()

const SLICE_MS = 8

/** An object as JSON, with one more member whose JSON is at hand. */
const withMember = (record: object, name: string, json: string): string =>
  `${JSON.stringify(record).slice(0, -1)},"${name}":${json}}`

/** The JSON of its `WorkbookDocument`. In one go a large one would hold up frames and keys for a second. */
const serializeInSlices = async ({ sheets, ...workbook }: OpenWorkbook): Promise<string> => {
  const written: string[] = []
  let sliceEnd = performance.now() + SLICE_MS
  for (const { cells, ...sheet } of sheets) {
    const rows: string[] = []
    for (const [row, cellsOfRow] of cells.entries()) {
      const members = cellsOfRow.flatMap((cell, col) =>
        cell ? `"${makeCellKey(row, col)}":${JSON.stringify(cell)}` : [],
      )
      if (members.length > 0) rows.push(members.join())
      if (performance.now() < sliceEnd) continue
      await new Promise((resume) => setTimeout(resume))
      sliceEnd = performance.now() + SLICE_MS
    }
    written.push(withMember(sheet, 'cells', `{${rows.join()}}`))
  }
  return withMember(workbook, 'sheets', `[${written.join()}]`)
}

const writeDraft = async (workbook: OpenWorkbook, isWanted: () => boolean): Promise<void> => {
  if (!isWanted()) return
  try {
    const json = await serializeInSlices(workbook)
    if (!isWanted()) return
    draftTimers.delete(workbook.id)
    await socket.requestWithJson(IPC_CHANNELS.WORKSHEETS_SAVE_DRAFT, json)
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
