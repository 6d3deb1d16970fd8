import { randomUUID } from 'node:crypto'
import { existsSync, statSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import { replaceJsonFile, reportUnreadable, type UndoLog } from '@/backend/stores/jsonFile'
import { newestFirst } from '@/backend/stores/newestFirst'
import { trimmed } from '@/shared/storedValues'
import { WORKSHEET_HARD_CELL_CAP, WORKSHEET_SCHEMA_VERSION } from '@/shared/worksheets/limits'
import { normalizeSummary, workbookNameOr } from '@/shared/worksheets/storedWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { splitWorkbook, type WorkbookPiece } from '@/shared/worksheets/workbookPieces'
import {
  buildWorksheetSummary,
  countWorkbookStats,
  type WorksheetDraftResult,
  type WorksheetSummary,
} from '@/shared/worksheets/worksheetSummary'
import type { Written } from '@/shared/writtenJson'
import {
  getWorkbookPath,
  getWorksheetsDir,
  listWorkbookPaths,
  readDocFromPath,
  readJson,
  readWorkbookHead,
  removeFile,
  type WorkbookHead,
  workbookIdOf,
  writeWorkbook,
} from './workbookFiles'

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

const getManifestPath = (): string => join(getWorksheetsDir(), 'index.json')

const byTime = (summaries: WorksheetSummary[]) => newestFirst(summaries, ({ updatedAt }) => updatedAt)

/** The present time, or just after `earlier` if the clock has been set back. */
const nowAfter = (earlier = ''): string =>
  new Date(Math.max(Date.now(), (Date.parse(earlier) || 0) + 1)).toISOString()

const writeManifest = (summaries: WorksheetSummary[]): void =>
  replaceJsonFile(getManifestPath(), byTime(summaries))

const summarize = (path: string): WorksheetSummary | [] => {
  const doc = readDocFromPath(path)
  if (!doc) reportUnreadable(path)
  return doc ? buildWorksheetSummary({ ...doc, isDraft: false }) : []
}

/** The manifest only saves lists from reading every workbook. If it's lost, it's built again. */
const readManifest = (): WorksheetSummary[] => {
  const stored = readJson(getManifestPath())
  if (Array.isArray(stored)) return stored.flatMap((entry) => normalizeSummary(entry) ?? [])
  const summaries = listWorkbookPaths(false).flatMap(summarize)
  writeManifest(summaries)
  return summaries
}

/** The program may have been killed after writing a workbook and before writing the manifest. */
const repairManifest = (): void => {
  if (!existsSync(getManifestPath())) return
  const listed = readManifest()
  const summaries = listWorkbookPaths(false).flatMap((path) => {
    const head = readWorkbookHead(path)
    const known = listed.find(({ id }) => id === workbookIdOf(path))
    const isCurrent = !head || (known?.updatedAt === head.updatedAt && known.name === head.name)
    return known && isCurrent ? known : summarize(path)
  })
  const isSame = summaries.length === listed.length && summaries.every((summary) => listed.includes(summary))
  if (!isSame) writeManifest(summaries)
}

/** Whether there were any. */
const removeManifestEntries = (isRemoved: (summary: WorksheetSummary) => boolean): boolean => {
  const summaries = readManifest()
  const kept = summaries.filter((summary) => !isRemoved(summary))
  if (kept.length < summaries.length) writeManifest(kept)
  return kept.length < summaries.length
}

const writeSaved = (doc: WorkbookDocument): WorksheetSummary => {
  const others = readManifest().filter(({ id }) => id !== doc.id)
  writeWorkbook(doc)
  const summary = buildWorksheetSummary(doc)
  writeManifest([summary, ...others])
  return summary
}

const toStored = (doc: WorkbookDocument, isDraft: boolean): WorkbookDocument => {
  assertWorkbookWithinCaps(doc)
  const id = doc.id || randomUUID()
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
  private readonly drafts = new Map<string, WorksheetSummary>()
  private lastImport: UndoLog = []

  /** Saved workbooks only, the newest first; without a connection, those of all. */
  list(connectionId?: string): WorksheetSummary[] {
    return byTime(readManifest().filter((summary) => !connectionId || summary.connectionId === connectionId))
  }

  /** The workbooks that were never saved, the newest first. */
  listDrafts(connectionId: string): WorksheetSummary[] {
    const drafts = listWorkbookPaths(true).flatMap((path) => {
      const head = readWorkbookHead(path)
      const isListed = head?.connectionId === connectionId && !existsSync(getWorkbookPath(head.id, false))
      return isListed ? this.summarizeDraft(path, head) : []
    })
    return byTime(drafts)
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
    const pieces = workbook ? splitWorkbook(workbook) : []
    return Array.from(pieces, (piece) => new TextEncoder().encode(JSON.stringify([piece])))
  }

  getConnectionId(id: string, isDraft?: boolean): string | null {
    return pathsOf(id, isDraft).map(readWorkbookHead).find(Boolean)?.connectionId ?? null
  }

  save(doc: WorkbookDocument): WorksheetSummary {
    const summary = writeSaved(toStored(doc, false))
    this.discardDrafts([summary.id])
    return summary
  }

  /** Stores the workbooks as they are, with their own times. Their drafts stay until `discardDrafts`. */
  importAll(docs: readonly WorkbookDocument[]): void {
    const undoLog: UndoLog = []
    this.lastImport = undoLog
    if (docs.length === 0) return
    const listed = readManifest()
    for (const doc of docs) {
      const path = getWorkbookPath(doc.id, false)
      const before = readJson(path)
      writeWorkbook(doc)
      undoLog.push(() => (before === undefined ? removeFile(path) : replaceJsonFile(path, before)))
    }
    const ids = new Set(docs.map(({ id }) => id))
    writeManifest([...docs.map(buildWorksheetSummary), ...listed.filter(({ id }) => !ids.has(id))])
    undoLog.push(() => writeManifest(listed))
  }

  /** Takes back as much of the last import as was done. */
  undoImport(): void {
    for (const undo of this.lastImport.splice(0).reverse()) undo()
  }

  discardDrafts(ids: readonly string[]): void {
    for (const id of ids) tidily(() => removeFile(getWorkbookPath(id, true)))
  }

  saveDraft(doc: WorkbookDocument): WorksheetDraftResult {
    const stored = toStored(doc, true)
    writeWorkbook(stored)
    return { ok: true, updatedAt: stored.updatedAt }
  }

  /** Null for a blank name, and for an unknown workbook. */
  rename(id: string, requested: string): WorksheetSummary | null {
    const name = trimmed(requested)
    const [saved, draft] = pathsOf(id, undefined).map(readDocFromPath)
    if (!name || !(saved || draft)) return null
    const now = Date.parse(nowAfter(saved?.updatedAt))
    // The unsaved edits must stay newer than the workbook, even if the program is killed here.
    const renamedDraft = draft && { ...draft, name, updatedAt: new Date(now + 1).toISOString() }
    if (renamedDraft) writeWorkbook(renamedDraft)
    if (!saved) return renamedDraft ? buildWorksheetSummary(renamedDraft) : null
    return writeSaved({ ...saved, id, name, isDraft: false, updatedAt: new Date(now).toISOString() })
  }

  duplicate(id: string): WorksheetSummary | null {
    const doc = this.get(id)
    return doc && this.save({ ...doc, id: randomUUID(), name: `${doc.name} (Copy)`, createdAt: '' })
  }

  /** Whether anything was removed. */
  delete(id: string, isDraft?: boolean): boolean {
    const hadFile = pathsOf(id, isDraft).map(removeFile).includes(true)
    const wasListed = isDraft !== true && removeManifestEntries((summary) => summary.id === id)
    return hadFile || wasListed
  }

  /** Also drafts, and saved files that the manifest does not list. */
  deleteByConnection(connectionId: string): void {
    for (const { id } of this.list().filter((summary) => summary.connectionId === connectionId))
      tidily(() => removeFile(getWorkbookPath(id, false)))
    removeManifestEntries((summary) => summary.connectionId === connectionId)
    for (const path of [false, true].flatMap(listWorkbookPaths))
      if (readWorkbookHead(path)?.connectionId === connectionId) tidily(() => removeFile(path))
  }

  /** At each start. */
  tidyUp(nowMs = Date.now()): void {
    tidily(repairManifest)
    tidily(() => {
      for (const path of listWorkbookPaths(true)) tidily(() => pruneDraft(path, nowMs))
    })
  }

  /** A large draft isn't read again for every list. */
  private summarizeDraft(path: string, head: WorkbookHead): WorksheetSummary | [] {
    const known = this.drafts.get(head.id)
    if (known?.updatedAt === head.updatedAt) return known
    const doc = readDocFromPath(path)
    if (!doc) return []
    const summary = buildWorksheetSummary(doc)
    this.drafts.set(head.id, summary)
    return summary
  }
}
