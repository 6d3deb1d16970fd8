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

/** An object's JSON up to where the value of one more member begins. */
const openWith = (record: object, name: string): string => `${JSON.stringify(record).slice(0, -1)},"${name}":`

/** The JSON of its `WorkbookDocument`, encoded. In one go a large one would hold up frames and keys for a second. */
const serializeInSlices = async ({
  sheets,
  ...workbook
}: OpenWorkbook): Promise<Uint8Array<ArrayBuffer>[]> => {
  const encoder = new TextEncoder()
  const slices = []
  let text = `${openWith(workbook, 'sheets')}[`
  let sliceEnd = performance.now() + SLICE_MS
  for (const [index, { cells, ...sheet }] of sheets.entries()) {
    text += `${index > 0 ? ',' : ''}${openWith(sheet, 'cells')}{`
    let comma = ''
    for (const [row, cellsOfRow] of cells.entries()) {
      for (const [col, cell] of cellsOfRow.entries()) {
        if (!cell) continue
        text += `${comma}"${makeCellKey(row, col)}":${JSON.stringify(cell)}`
        comma = ','
      }
      if (performance.now() < sliceEnd) continue
      slices.push(encoder.encode(text))
      text = ''
      await new Promise((resume) => setTimeout(resume))
      sliceEnd = performance.now() + SLICE_MS
    }
    text += '}}'
  }
  return [...slices, encoder.encode(`${text}]}`)]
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
