/*
 * Copies, cuts and pastes cells, both within worksheets and by way of the system's clipboard. A
 * copy leaves a full record in the store and a text for other programs. A paste compares the
 * clipboard's text with the text written for that record: if they agree it pastes the record,
 * otherwise it parses the text. The record belongs to no single workbook, so it can be pasted into
 * another one.
 */
import { readClipboardText, writeClipboard } from '@/frontend/shell/clipboard'
import { showToast } from '@/frontend/shell/toasts'
import type { WorksheetInternalClipboard } from '@/frontend/worksheets/session'
import { useWorksheetStore, watchWorkbook } from '@/frontend/worksheets/worksheetStore'
import { formatCountOf } from '@/shared/counts'
import { parseTsvClipboard, serializeRangeForClipboard } from '@/shared/worksheets/clipboard'
import { getSheetPopulatedBounds } from '@/shared/worksheets/openWorkbook'
import { mutateWorkbook, settledScene } from './mutateWorkbook'
import { type PasteResult, pasteFields, pasteRecord } from './paste'
import { isWholeColumns, isWholeRows, selectedRange, updateSession } from './scene'
import { isRangeOverlappingSource, lockedBlock } from './sourceLock'

const setRecord = (internalClipboard: WorksheetInternalClipboard | null): void =>
  useWorksheetStore.setState({ internalClipboard })

export const clearCopyMarquee = (id: string): void => updateSession(id, { marquee: null })

/** A cut removes nothing until it is pasted. Whole columns and rows are taken as far as there is data. */
export const copySelection = async (id: string, isCut = false): Promise<void> => {
  const scene = settledScene(id)
  if (!scene) return
  const { sheet } = scene
  const selected = selectedRange(scene.session)
  if (isCut && isRangeOverlappingSource(lockedBlock(scene), selected)) return
  const trimmed = { rows: isWholeColumns(sheet, selected), cols: isWholeRows(sheet, selected) }
  // In an empty sheet the bounds may be missing, and a whole column then shrinks to its first row.
  const bounds = trimmed.rows || trimmed.cols ? getSheetPopulatedBounds(sheet) : undefined
  const range = {
    ...selected,
    ...(trimmed.rows && { endRow: bounds?.endRow ?? 0 }),
    ...(trimmed.cols && { endCol: bounds?.endCol ?? 0 }),
  }
  // Stored before the clipboard is written, so a paste works during the wait and after a refusal.
  // Until `writtenText` is added, the record wins over any clipboard text.
  setRecord({ workbookId: id, sourceSheetId: sheet.id, range, cells: sheet.cells, isCut, trimmed })
  updateSession(id, { marquee: { copySheetId: sheet.id, copyRange: range } })

  const { tsv, html, rowCount, truncated } = serializeRangeForClipboard(sheet, range)
  try {
    await writeClipboard({ text: tsv, html })
  } catch {
    return showToast('Copied for worksheets only: the system clipboard refused the cells')
  }
  const { internalClipboard: record } = useWorksheetStore.getState()
  // Another copy may have replaced the record during the wait. The range object tells them apart,
  // even if both cover the same cells.
  if (record?.range === range) setRecord({ ...record, writtenText: tsv })
  if (truncated)
    showToast(`Other programs get only the first ${formatCountOf(rowCount, 'row')}\nWorksheets get all.`)
}

/**
 * Clipboards may change line ends on the way, and the last one may come or go: `a\r\nb\r\n` and
 * `a\nb` count as equal.
 */
const withPlainLineEnds = (text: string): string => text.replace(/\r\n?/g, '\n').replace(/\n$/, '')

/** The cells last copied here, unless other text has been copied since, perhaps in another program. */
const findCurrentRecord = (clipboardText: string | undefined): WorksheetInternalClipboard | null => {
  const { internalClipboard: record } = useWorksheetStore.getState()
  if (record?.writtenText === undefined || clipboardText === undefined) return record
  return withPlainLineEnds(clipboardText) === withPlainLineEnds(record.writtenText) ? record : null
}

const tellWhatWasDropped = ({ dropped: { rows, cols } }: PasteResult): void => {
  const parts = [rows > 0 && formatCountOf(rows, 'row'), cols > 0 && formatCountOf(cols, 'column')].filter(
    Boolean,
  )
  if (parts.length > 0)
    showToast(
      `${parts.join(' and ')} did not fit into the sheet\nIt has all the rows and columns that a sheet can have.`,
    )
}

interface PasteOptions {
  /** The text of the system's clipboard, if a paste event has brought it. */
  text?: string
  valuesOnly?: boolean
}

export const pasteClipboard = async (
  id: string,
  { text, valuesOnly = false }: PasteOptions = {},
): Promise<void> => {
  const start = settledScene(id)
  if (!start) return
  // Taken before the wait, so the cells go where the paste was asked for, even if the selection
  // moves meanwhile.
  const target = selectedRange(start.session)
  const stillOpen = watchWorkbook(id)
  const clipboardText = text ?? (await readClipboardText())
  // While the browser asked for a permission, the user may have gone to another sheet.
  if (stillOpen()?.activeSheetId !== start.workbook.activeSheetId) return

  const record = findCurrentRecord(clipboardText)
  const fields = record ? [] : parseTsvClipboard(clipboardText ?? '')
  if (!record && fields.length === 0) return
  const isPasted = mutateWorkbook(
    id,
    valuesOnly ? 'Paste values only' : record ? 'Paste cells' : 'Paste text',
    (scene) => {
      const result = record
        ? pasteRecord(scene, target, record, valuesOnly)
        : pasteFields(scene, target, fields, valuesOnly)
      tellWhatWasDropped(result)
      return result
    },
  )
  // A copy keeps its record and marquee for further pastes. A cut is used up, and pasted text has
  // already replaced an older record.
  if (!isPasted || (record && !record.isCut)) return
  setRecord(null)
  // A cut may come from another workbook, and the marquee is there.
  clearCopyMarquee(record?.workbookId ?? id)
}

export const pasteValuesOnly = (id: string): Promise<void> => pasteClipboard(id, { valuesOnly: true })
