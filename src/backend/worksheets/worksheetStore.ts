import { randomUUID } from 'node:crypto'
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { replaceJsonFile, reportUnreadable, type UndoLog } from '@/backend/stores/jsonFile'
import { newestFirst } from '@/backend/stores/newestFirst'
import { trimmed } from '@/shared/storedValues'
import { WORKSHEET_HARD_CELL_CAP, WORKSHEET_SCHEMA_VERSION } from '@/shared/worksheets/limits'
import { normalizeSummary, workbookNameOr } from '@/shared/worksheets/storedWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import {
  buildWorksheetSummary,
  countWorkbookStats,
  type WorksheetDraftResult,
  type WorksheetSummary,
} from '@/shared/worksheets/worksheetSummary'
import {
  getWorkbookPath,
  getWorksheetsDir,
  listWorkbookPaths,
  readDocFromPath,
  readJson,
  readWorkbookHead,
  removeFile,
  writeWorkbook,
} from './workbookFiles'

const DEFAULT_DRAFT_TTL_MS = 14 * 24 * 60 * 60 * 1000

export const assertWorkbookWithinCaps = (doc: WorkbookDocument): void => {
  if (countWorkbookStats(doc.sheets).totalPopulatedCells <= WORKSHEET_HARD_CELL_CAP) return
  const limit = WORKSHEET_HARD_CELL_CAP.toLocaleString()
  throw new Error(`Workbook exceeds the maximum supported limit of ${limit} populated cells.`)
}

/** For tidying up, where a file that refuses must not stop the work that matters. */
const tidily = (step: () => void): void => {
  try {
    step()
  } catch (error) {
    console.warn('A worksheet file could not be removed.', error)
  }
}

const getManifestPath = (): string => join(getWorksheetsDir(), 'index.json')

const byTime = (summaries: WorksheetSummary[]) => newestFirst(summaries, ({ updatedAt }) => updatedAt)

const writeManifest = (summaries: WorksheetSummary[]): void =>
  replaceJsonFile(getManifestPath(), byTime(summaries))

/** The manifest only spares lists the reading of every workbook: when it is lost, it is made again. */
const readManifest = (): WorksheetSummary[] => {
  const stored = readJson(getManifestPath())
  if (Array.isArray(stored)) return stored.flatMap((entry) => normalizeSummary(entry) ?? [])
  const summaries = listWorkbookPaths(false).flatMap((path) => {
    const doc = readDocFromPath(path)
    if (!doc) reportUnreadable(path)
    return doc ? buildWorksheetSummary({ ...doc, isDraft: false }) : []
  })
  writeManifest(summaries)
  return summaries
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
  const id = doc.id || randomUUID()
  const path = getWorkbookPath(id, isDraft)
  const connectionId = trimmed(doc.connectionId)
  if (!connectionId) throw new Error('Workbook connectionId is required.')
  const now = new Date().toISOString()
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

/** Without `isDraft`: the saved workbook, then its draft. */
const pathsOf = (id: string, isDraft: boolean | undefined): string[] =>
  (isDraft === undefined ? [false, true] : [isDraft]).map((draft) => getWorkbookPath(id, draft))

/**
 * A workbook is a saved file, a draft with the edits since, or both. Every step is synchronous, so that two
 * changes never mix, and nothing is kept in memory.
 */
export class WorksheetStore {
  /** Saved workbooks only, the newest first; without a connection, those of all. */
  list(connectionId?: string): WorksheetSummary[] {
    return byTime(readManifest().filter((summary) => !connectionId || summary.connectionId === connectionId))
  }

  get(id: string, isDraft?: boolean): WorkbookDocument | null {
    return pathsOf(id, isDraft).reduce<WorkbookDocument | null>(
      (doc, path) => doc ?? readDocFromPath(path),
      null,
    )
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
  importAll(docs: readonly WorkbookDocument[], undoLog: UndoLog): void {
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

  discardDrafts(ids: readonly string[]): void {
    for (const id of ids) tidily(() => removeFile(getWorkbookPath(id, true)))
  }

  saveDraft(doc: WorkbookDocument): WorksheetDraftResult {
    const stored = toStored(doc, true)
    writeWorkbook(stored)
    return { ok: true, updatedAt: stored.updatedAt }
  }

  /** Null for a blank name, and for a workbook that was never saved. */
  rename(id: string, name: string): WorksheetSummary | null {
    const doc = this.get(id, false)
    if (!doc || !trimmed(name)) return null
    return writeSaved({ ...doc, id, name: name.trim(), isDraft: false, updatedAt: new Date().toISOString() })
  }

  duplicate(id: string): WorksheetSummary | null {
    const doc = this.get(id, false)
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

  /** A draft that cannot be read is as old as its file. */
  pruneExpiredDrafts(nowMs = Date.now()): void {
    const prune = (path: string) => {
      const writtenMs = Date.parse(readWorkbookHead(path)?.updatedAt ?? '') || statSync(path).mtimeMs
      if (nowMs - writtenMs > DEFAULT_DRAFT_TTL_MS) removeFile(path)
    }
    tidily(() => {
      for (const path of listWorkbookPaths(true)) tidily(() => prune(path))
    })
  }
}
