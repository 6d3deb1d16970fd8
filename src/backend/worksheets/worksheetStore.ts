import { randomUUID } from 'node:crypto'
import { existsSync, statSync, utimesSync } from 'node:fs'
import { reportUnreadable } from '@/backend/stores/jsonFile'
import { trimmed } from '@/shared/storedValues'
import { WORKSHEET_HARD_CELL_CAP, WORKSHEET_SCHEMA_VERSION } from '@/shared/worksheets/limits'
import { workbookNameOr } from '@/shared/worksheets/storedWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { splitWorkbook, type WorkbookPiece } from '@/shared/worksheets/workbookPieces'
import {
  buildWorksheetSummary,
  countWorkbookStats,
  type WorksheetDraftResult,
  type WorksheetSummary,
} from '@/shared/worksheets/worksheetSummary'
import type { Written } from '@/shared/writtenJson'
import { encodeJson } from './readWritten'
import { type SealedWorkbook, seal, unseal } from './sealedWorkbook'
import {
  getWorkbookPath,
  listWorkbookPaths,
  readDocFromPath,
  readWorkbookHead,
  removeFile,
  workbookIdOf,
  writeWorkbook,
} from './workbookFiles'
import { changeList, readManifest } from './worksheetLists'

const DEFAULT_DRAFT_TTL_MS = 14 * 24 * 60 * 60 * 1000

const assertWorkbookWithinCaps = (doc: WorkbookDocument): void => {
  if (countWorkbookStats(doc.sheets).totalPopulatedCells <= WORKSHEET_HARD_CELL_CAP) return
  const limit = WORKSHEET_HARD_CELL_CAP.toLocaleString()
  throw new Error(`Workbook exceeds the maximum supported limit of ${limit} populated cells.`)
}

/** For cleaning up: a file that can't be changed must not stop the real work. */
const tidily = (step: () => void): void => {
  try {
    step()
  } catch (error) {
    console.warn('A worksheet file could not be tidied up.', error)
  }
}

/** The present time, or just after `earlier` if the clock has been set back. */
const nowAfter = (earlier = ''): string =>
  new Date(Math.max(Date.now(), (Date.parse(earlier) || 0) + 1)).toISOString()

const write = (doc: WorkbookDocument): WorksheetSummary => {
  writeWorkbook(doc)
  const summary = buildWorksheetSummary(doc)
  changeList({ isDraft: doc.isDraft, ids: [doc.id], summaries: [summary] })
  return summary
}

/** Whether there was anything. */
const remove = (id: string, isDraft: boolean): boolean => {
  const hadFile = removeFile(getWorkbookPath(id, isDraft))
  const wasListed = readManifest(isDraft).some((summary) => summary.id === id)
  changeList({ isDraft, ids: [id], summaries: [] })
  return hadFile || wasListed
}

const summarize = (path: string, isDraft: boolean): WorksheetSummary | [] => {
  const doc = readDocFromPath(path)
  if (!doc && !isDraft) reportUnreadable(path)
  return doc ? buildWorksheetSummary({ ...doc, isDraft }) : []
}

/** The program may have been killed after writing a workbook and before writing the list, or the list is lost. */
const repairList = (isDraft: boolean): void => {
  const listed = readManifest(isDraft)
  const summaries = listWorkbookPaths(isDraft).flatMap((path) => {
    const head = readWorkbookHead(path)
    const known = listed.find(({ id }) => id === workbookIdOf(path))
    const isCurrent = !head || (known?.updatedAt === head.updatedAt && known.name === head.name)
    return known && isCurrent ? known : summarize(path, isDraft)
  })
  const isSame = summaries.length === listed.length && summaries.every((summary) => listed.includes(summary))
  // An empty list may be a lost one, and is written if so.
  if (!isSame || listed.length === 0) changeList({ isDraft, ids: listed.map(({ id }) => id), summaries })
}

const toStored = (doc: WorkbookDocument, id: string, isDraft: boolean): WorkbookDocument => {
  assertWorkbookWithinCaps(doc)
  const path = getWorkbookPath(id, isDraft)
  const connectionId = trimmed(doc.connectionId)
  if (!connectionId) throw new Error('Workbook connectionId is required.')
  // The version written last must have the later time, whatever the clock says.
  const now = nowAfter(readWorkbookHead(getWorkbookPath(id, !isDraft))?.updatedAt)
  return {
    ...doc,
    id,
    schemaVersion: WORKSHEET_SCHEMA_VERSION,
    connectionId,
    name: workbookNameOr(doc.name),
    isDraft,
    createdAt: readWorkbookHead(path)?.createdAt ?? (doc.createdAt || now),
    updatedAt: now,
  }
}

/**
 * The clock may have jumped, or the program wasn't used for weeks. So an expired draft is kept for the same
 * time again, counted from the first start that finds it. The time of its file records that start.
 */
const pruneDraft = (path: string, nowMs: number): void => {
  const isExpired = (timeMs: number) => nowMs - timeMs > DEFAULT_DRAFT_TTL_MS
  const writtenMs = Date.parse(readWorkbookHead(path)?.updatedAt ?? '') || 0
  if (!isExpired(writtenMs)) return
  const foundMs = statSync(path).mtimeMs
  const wasFoundBefore = foundMs - writtenMs > DEFAULT_DRAFT_TTL_MS && foundMs <= nowMs
  if (!wasFoundBefore) utimesSync(path, nowMs / 1000, nowMs / 1000)
  else if (isExpired(foundMs)) removeFile(path)
}

/** Without `isDraft`: the saved workbook, then its draft. */
const pathsOf = (id: string, isDraft: boolean | undefined): string[] =>
  (isDraft === undefined ? [false, true] : [isDraft]).map((draft) => getWorkbookPath(id, draft))

/**
 * A workbook is a saved file, a draft with the edits since, or both. Every step is synchronous, so that two
 * changes never mix.
 */
export class WorksheetStore {
  /** Saved workbooks only, the newest first; without a connection, those of all. */
  list(connectionId?: string): WorksheetSummary[] {
    return readManifest(false).filter((summary) => !connectionId || summary.connectionId === connectionId)
  }

  /** The workbooks that were never saved, the newest first. */
  listDrafts(connectionId: string): WorksheetSummary[] {
    const saved = new Set(readManifest(false).map(({ id }) => id))
    return readManifest(true).filter((draft) => draft.connectionId === connectionId && !saved.has(draft.id))
  }

  /** When a saved workbook was last edited without being saved; null when nothing is missing from it. */
  findUnsavedEdits(id: string): string | null {
    const [saved, draft] = pathsOf(id, undefined).map(readWorkbookHead)
    const isNewer = saved && draft && Date.parse(draft.updatedAt) > Date.parse(saved.updatedAt)
    return isNewer ? draft.updatedAt : null
  }

  /** Unsaved edits don't make a draft of a workbook that was saved before. */
  get(id: string, isDraft?: boolean): WorkbookDocument | null {
    const doc = pathsOf(id, isDraft).reduce<WorkbookDocument | null>(
      (found, path) => found ?? readDocFromPath(path),
      null,
    )
    return doc && { ...doc, isDraft: doc.isDraft && !existsSync(getWorkbookPath(id, false)) }
  }

  /** As `get`, for the page. */
  open(id: string, isDraft?: boolean): Written<WorkbookPiece[]> {
    const workbook = this.get(id, isDraft)
    return Array.from(workbook ? splitWorkbook(workbook) : [], (piece) => encodeJson([piece]))
  }

  getConnectionId(id: string, isDraft?: boolean): string | null {
    return pathsOf(id, isDraft).map(readWorkbookHead).find(Boolean)?.connectionId ?? null
  }

  save(doc: WorkbookDocument, id: string): WorksheetSummary {
    const summary = write(toStored(doc, id, false))
    this.discardDraft(id)
    return summary
  }

  /**
   * Stores a workbook as it is, with its own times, or removes it. Returns the one before, by which this is undone.
   * The draft stays as it is until `keepNewerDraft`.
   */
  exchange(id: string, workbook: SealedWorkbook | null): SealedWorkbook | null {
    const before = this.get(id, false)
    if (workbook) write(unseal(workbook))
    else remove(id, false)
    return before && seal(before)
  }

  private discardDraft(id: string): void {
    tidily(() => remove(id, true))
  }

  /** After an import replaced the workbook of that time: unsaved edits since are still offered. */
  keepNewerDraft(id: string, savedAt: string | undefined): void {
    const draft = savedAt ? readDocFromPath(getWorkbookPath(id, true)) : null
    if (savedAt && draft && draft.updatedAt > savedAt) tidily(() => this.saveDraft(draft, id))
    else this.discardDraft(id)
  }

  saveDraft(doc: WorkbookDocument, id: string): WorksheetDraftResult {
    const { updatedAt } = write(toStored(doc, id, true))
    return { ok: true, updatedAt }
  }

  /** Null for a blank name, and for an unknown workbook. */
  rename(id: string, requested: string): WorksheetSummary | null {
    const name = trimmed(requested)
    const [saved, draft] = pathsOf(id, undefined).map(readDocFromPath)
    if (!name || !(saved || draft)) return null
    const now = Date.parse(nowAfter(saved?.updatedAt))
    // The unsaved edits must stay newer than the workbook, even if the program is killed here.
    const renamedDraft = draft ? write({ ...draft, name, updatedAt: new Date(now + 1).toISOString() }) : null
    if (!saved) return renamedDraft
    return write({ ...saved, id, name, isDraft: false, updatedAt: new Date(now).toISOString() })
  }

  duplicate(id: string): WorksheetSummary | null {
    const doc = this.get(id)
    return doc && this.save({ ...doc, name: `${doc.name} (Copy)`, createdAt: '' }, randomUUID())
  }

  /** Whether anything was removed. */
  delete(id: string, isDraft?: boolean): boolean {
    const kinds = isDraft === undefined ? [false, true] : [isDraft]
    return kinds.map((kind) => remove(id, kind)).includes(true)
  }

  /** Also drafts. */
  deleteByConnection(connectionId: string): void {
    for (const isDraft of [false, true]) {
      const own = readManifest(isDraft).filter((summary) => summary.connectionId === connectionId)
      const ids = own.map(({ id }) => id)
      for (const id of ids) tidily(() => removeFile(getWorkbookPath(id, isDraft)))
      changeList({ isDraft, ids, summaries: [] })
    }
  }

  /** At each start, and when a list is lost. */
  tidyUp(nowMs = Date.now()): void {
    tidily(() => {
      for (const path of listWorkbookPaths(true)) tidily(() => pruneDraft(path, nowMs))
    })
    for (const isDraft of [false, true]) tidily(() => repairList(isDraft))
  }
}
