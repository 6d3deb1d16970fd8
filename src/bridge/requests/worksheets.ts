/*
 * Declares the requests that list, open, save and export worksheets, fetch their source data and
 * fill the clipboard. Saved worksheets and drafts have separate requests for listing and saving,
 * while `open` and `delete` serve both through `isDraft`. A workbook is sent as
 * `Written<WorkbookDocument>` but comes back from `open` as an array of pieces, so what was opened
 * can't be handed straight to `save` or `export`.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { Outcome } from '@/shared/outcome'
import type { WorksheetClipboardPayload } from '@/shared/worksheets/clipboard'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import type { WorkbookPiece } from '@/shared/worksheets/workbookPieces'
import type {
  WorksheetEcosystemInfo,
  WorksheetExportFormat,
  WorksheetExportRequest,
  WorksheetExportResult,
} from '@/shared/worksheets/worksheetExport'
import type { WorksheetSourceRequest, WorksheetSourceResult } from '@/shared/worksheets/worksheetSource'
import type { WorksheetDraftResult, WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { Written } from '@/shared/writtenJson'

/**
 * The counts of `open` and `delete` include the optional `isDraft`: with 1, the flag would be
 * lost, and `open` would look among the saved workbooks first even for a draft. `maxRows` of
 * `fetchSource` depends on its count in the same way. `Pick` narrows only the type for
 * `copyClipboard`: arguments are cut by number, not by field, so a larger payload object is passed
 * on with its other fields.
 */
export const worksheets = {
  list: request<(connectionId: string) => WorksheetSummary[]>(IPC_CHANNELS.WORKSHEETS_LIST, 1),
  /** The worksheets that were never saved. */
  listDrafts: request<(connectionId: string) => WorksheetSummary[]>(IPC_CHANNELS.WORKSHEETS_LIST_DRAFTS, 1),
  /** The time of the last edit of a saved worksheet that was never saved; null when there is none. */
  findUnsavedEdits: request<(id: string) => string | null>(IPC_CHANNELS.WORKSHEETS_FIND_UNSAVED_EDITS, 1),
  /** Without `isDraft` it looks among the saved and then the draft workbooks. Empty when there is none. */
  open: request<(id: string, isDraft?: boolean) => WorkbookPiece[]>(IPC_CHANNELS.WORKSHEETS_OPEN, 2),
  save: request<(doc: Written<WorkbookDocument>, id: string) => WorksheetSummary>(
    IPC_CHANNELS.WORKSHEETS_SAVE,
    2,
  ),
  saveDraft: request<(doc: Written<WorkbookDocument>, id: string) => WorksheetDraftResult>(
    IPC_CHANNELS.WORKSHEETS_SAVE_DRAFT,
    2,
  ),
  rename: request<(id: string, name: string) => WorksheetSummary | null>(IPC_CHANNELS.WORKSHEETS_RENAME, 2),
  duplicate: request<(id: string) => WorksheetSummary | null>(IPC_CHANNELS.WORKSHEETS_DUPLICATE, 1),
  delete: request<(id: string, isDraft?: boolean) => { ok: boolean }>(IPC_CHANNELS.WORKSHEETS_DELETE, 2),
  fetchSource: request<(request: WorksheetSourceRequest, maxRows?: number) => WorksheetSourceResult>(
    IPC_CHANNELS.WORKSHEETS_FETCH_SOURCE,
    2,
  ),
  pickExportPath: request<(defaultFilename: string, format: WorksheetExportFormat) => string | null>(
    IPC_CHANNELS.WORKSHEETS_PICK_EXPORT_PATH,
    2,
  ),
  export: request<(doc: Written<WorkbookDocument>, request: WorksheetExportRequest) => WorksheetExportResult>(
    IPC_CHANNELS.WORKSHEETS_EXPORT,
    2,
  ),
  copyClipboard: request<(payload: Pick<WorksheetClipboardPayload, 'html' | 'tsv'>) => Outcome>(
    IPC_CHANNELS.WORKSHEETS_COPY_CLIPBOARD,
    1,
  ),
  getEcosystemInfo: request<() => WorksheetEcosystemInfo>(IPC_CHANNELS.WORKSHEETS_GET_ECOSYSTEM_INFO, 0),
}
