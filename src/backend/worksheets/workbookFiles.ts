/*
 * Maps workbook ids to JSON files in one folder for drafts and one for saved workbooks, and reads,
 * lists, writes and removes them. Reading and writing depend on each other: `writeWorkbook` puts
 * the sheets last, so that `readWorkbookHead` can stop before them.
 */
import { closeSync, existsSync, openSync, readdirSync, readFileSync, readSync, rmSync } from 'node:fs'
import { basename, join } from 'node:path'
import { replaceJsonFile } from '@/backend/stores/jsonFile'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isRecord } from '@/shared/isRecord'
import { isWorksheetId, normalizeWorkbookDocument } from '@/shared/worksheets/storedWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'

const FILE_SUFFIX = '.om-sheet.json'
const HEAD_BYTES = 8192
/**
 * Must match the indentation of the written files exactly. A name inside the JSON can't imitate
 * it, since a line break within a string is escaped.
 */
const SHEETS_MEMBER = '\n  "sheets": ['

export type WorkbookHead = Omit<WorkbookDocument, 'sheets'>

export const getWorksheetsDir = (): string => join(getStorageDir(), 'worksheets')

const folderOf = (isDraft: boolean): string => join(getWorksheetsDir(), isDraft ? 'drafts' : 'saved')

export const getWorkbookPath = (id: string, isDraft: boolean): string => {
  // Checked before the id becomes part of a path, so that it can't contain a separator and lead
  // out of the folder.
  if (!isWorksheetId(id))
    throw new Error('Invalid worksheet ID: must be 1–64 alphanumeric, hyphen, or underscore characters.')
  return join(folderOf(isDraft), id + FILE_SUFFIX)
}

export const listWorkbookPaths = (isDraft: boolean): string[] => {
  const folder = folderOf(isDraft)
  const names = existsSync(folder) ? readdirSync(folder) : []
  // The suffix also keeps out leftover files that end in .tmp.
  return names.filter((name) => name.endsWith(FILE_SUFFIX)).map((name) => join(folder, name))
}

export const workbookIdOf = (path: string): string => basename(path, FILE_SUFFIX)

/** Nothing for a file that is missing, unreadable or no JSON. */
export const readJson = (path: string, read = (file: string) => readFileSync(file, 'utf8')): unknown => {
  try {
    return JSON.parse(read(path))
  } catch {
    return undefined
  }
}

export const readDocFromPath = (path: string): WorkbookDocument | null =>
  normalizeWorkbookDocument(readJson(path))

const readWithoutSheets = (path: string): string => {
  const buffer = Buffer.alloc(HEAD_BYTES)
  const file = openSync(path, 'r')
  try {
    const start = buffer.toString('utf8', 0, readSync(file, buffer))
    // The text before the marker ends with a comma, so an empty list and a brace complete it.
    // Without the marker, indexOf gives -1 and the result is no usable head.
    return `${start.slice(0, start.indexOf(SHEETS_MEMBER))}"sheets": []}`
  } finally {
    closeSync(file)
  }
}

/** A workbook can be 100 MB, but all except its sheets stands in the first lines of a file that we wrote. */
export const readWorkbookHead = (path: string): WorkbookHead | null => {
  const head = readJson(path, readWithoutSheets)
  // Both dates must have been found in front of the sheets. If either is missing, or the head
  // didn't parse, the whole file is read instead.
  const isWhole = isRecord(head) && 'createdAt' in head && 'updatedAt' in head
  return (isWhole && normalizeWorkbookDocument(head)) || readDocFromPath(path)
}

/**
 * The sheets are taken out and added again to make them the last member, whatever order the
 * document had.
 */
export const writeWorkbook = ({ sheets, ...head }: WorkbookDocument): void =>
  replaceJsonFile(getWorkbookPath(head.id, head.isDraft), { ...head, sheets })

/** Also removes what a killed program left of its last write. Returns whether there was a file. */
export const removeFile = (path: string): boolean => {
  const wasThere = existsSync(path)
  rmSync(path, { force: true })
  rmSync(`${path}.tmp`, { force: true })
  return wasThere
}
