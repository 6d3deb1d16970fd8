import { join } from 'node:path'
import { replaceJsonFile } from '@/backend/stores/jsonFile'
import { newestFirst } from '@/backend/stores/newestFirst'
import { normalizeSummary } from '@/shared/worksheets/storedWorkbook'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { getWorksheetsDir, readJson } from './workbookFiles'

/** These summaries take the place of those with these ids. */
export interface ListChange {
  isDraft: boolean
  ids: string[]
  summaries: WorksheetSummary[]
}

const getManifestPath = (isDraft: boolean): string =>
  join(getWorksheetsDir(), isDraft ? 'drafts.json' : 'index.json')

/** Null if it is missing or no list. */
const loadList = (isDraft: boolean): WorksheetSummary[] | null => {
  const stored = readJson(getManifestPath(isDraft))
  return Array.isArray(stored) ? stored.flatMap((entry) => normalizeSummary(entry) ?? []) : null
}

export const isListLost = (): boolean => [false, true].some((isDraft) => !loadList(isDraft))

/** The saved workbooks, or the drafts, the newest first. Nobody has to read the workbooks to list them. */
export const readManifest = (isDraft: boolean): WorksheetSummary[] => loadList(isDraft) ?? []

const writeManifest = (isDraft: boolean, summaries: WorksheetSummary[]): void =>
  replaceJsonFile(
    getManifestPath(isDraft),
    newestFirst(summaries, ({ updatedAt }) => updatedAt),
  )

let write = ({ isDraft, ids, summaries }: ListChange): boolean => {
  const listed = loadList(isDraft)
  const others = (listed ?? []).filter(({ id }) => !ids.includes(id))
  const isSame = summaries.length === 0 && others.length === listed?.length
  if (!isSame) writeManifest(isDraft, [...summaries, ...others])
  return listed !== null
}

/** False if the list was lost, and begins anew with this change alone. */
export const changeList = (change: ListChange): boolean => write(change)

/** Threads would overwrite each other's changes, so they hand them to the program, which writes them all. */
export const handOnListChanges = (listener: (change: ListChange) => void): void => {
  write = (change) => {
    listener(change)
    return true
  }
}
