/*
 * Takes a project file from text to a typed project, or to a single refusal. The text is parsed,
 * then the structure, the envelope and the payload are checked in that order, each step relying on
 * the ones before it. Checks throw a ProjectRefusal, which orRefusal turns into a value for both
 * exported functions. Broken containers and limits refuse the file, whereas stray library entries
 * are dropped and missing descriptive members get defaults. The checksum is judged apart from
 * this, on the parsed root.
 */
import { randomUUID } from 'node:crypto'
import { normalizeGroupRecord } from '@/backend/library/normalizeGroup'
import { firstOfEach, parseTableViewPrefs, textOf } from '@/backend/projects/format/portableValues'
import {
  computeProjectContentHash,
  computeProjectSummaryCounts,
  PROJECT_FILE_FORMAT_ID,
  PROJECT_MAX_CONNECTIONS,
  PROJECT_MAX_ITEMS_PER_COLLECTION,
  PROJECT_MAX_JSON_BYTES,
  PROJECT_SCHEMA_VERSION,
  type ProjectFileDocument,
  type ProjectPayload,
  unlessEmpty,
} from '@/backend/projects/format/projectDocument'
import { APP_BRANDING } from '@/shared/app/branding'
import { isRecord } from '@/shared/isRecord'
import { parseExplorerFavoritesMap } from '@/shared/library/favoriteRef'
import type { LibraryAssignment } from '@/shared/library/libraryAssignment'
import { isLibraryCategory } from '@/shared/library/libraryCategory'
import { readItemKey } from '@/shared/library/libraryItemKey'
import type { IntegrityStatus, ProjectFileErrorCode } from '@/shared/projects/projectInspection'
import { timeOr, trimmed } from '@/shared/storedValues'
import { validateBundledBackgrounds } from './bundledBackgrounds'
import { validateInsight } from './readInsight'
import { validatePortableConnection, validateSavedQuery, validateWorkbook } from './readRecords'
import { ProjectRefusal, refuseUnless } from './refusal'

/**
 * The format has been checked by then, and the integrity section is reported as a status beside
 * the project.
 */
type ReadProject = Omit<ProjectFileDocument, 'format' | 'integrity'>

type Refused = { ok: false; error: string; errorCode: ProjectFileErrorCode }

type ProjectValidationResult = { ok: true; project: ReadProject; integrityStatus: IntegrityStatus } | Refused

export const PROJECT_TOO_LARGE = 'Project file exceeds the 50 MB safety limit.'

/**
 * JSON.parse makes "__proto__" an ordinary own key, but assigning it to another object later would
 * replace that object's prototype. The match is exact and depends on case.
 */
const PROTOTYPE_POLLUTION_KEYS = new Set(['__proto__', 'constructor', 'prototype'])
const MAX_DEPTH = 200

const { productName } = APP_BRANDING
const ITEM_LIMIT = `the ${PROJECT_MAX_ITEMS_PER_COLLECTION.toLocaleString()} item limit`

/** Goes level by level, since a file may nest deeper than the stack allows. After this, recursion is safe. */
const assertSafeStructure = (root: unknown): void => {
  // The root is depth 0. For [[1]] the levels are the outer array, the inner array, and then
  // nothing, as numbers are not added. Depth 200 still passes, so 201 arrays inside each other are
  // accepted and 202 are refused.
  let level = [root]
  for (let depth = 0; level.length > 0; depth++) {
    refuseUnless(depth <= MAX_DEPTH, 'Project file is nested too deeply.')
    const below: unknown[] = []
    // null gets in too, its typeof being 'object', but it has no members and adds nothing further.
    const add = (value: unknown) => typeof value === 'object' && below.push(value)
    for (const value of level) {
      if (Array.isArray(value)) value.forEach(add)
      if (!isRecord(value)) continue
      for (const key in value) {
        if (PROTOTYPE_POLLUTION_KEYS.has(key)) {
          throw new ProjectRefusal(
            `Project file rejected: unsafe key "${key}" is not permitted.`,
            'SECURITY_VIOLATION',
          )
        }
        add(value[key])
      }
    }
    level = below
  }
}

const parseJson = (text: string): unknown => {
  // \s also matches the byte order mark, so a file with just that mark and blanks counts as empty.
  refuseUnless(/\S/.test(text), 'Project file is empty.', 'INVALID_JSON')
  // Counted in UTF-8 bytes, not characters: 'é' is two. This comes before parsing, so an oversized
  // text is never parsed.
  refuseUnless(Buffer.byteLength(text) <= PROJECT_MAX_JSON_BYTES, PROJECT_TOO_LARGE, 'TOO_LARGE')
  try {
    // JSON.parse doesn't accept a leading byte order mark, which some editors write.
    return JSON.parse(text.replace(/^\uFEFF/, ''))
  } catch {
    throw new ProjectRefusal('This file is not valid JSON and cannot be opened as a project.', 'INVALID_JSON')
  }
}

const assertEnvelope = ({
  format,
  schemaVersion: version,
  credentialsIncluded,
}: Record<string, unknown>): void => {
  // The format goes first, so that unrelated JSON is called unrecognized and not blamed for its
  // version.
  refuseUnless(
    format === PROJECT_FILE_FORMAT_ID,
    `Unrecognized project format. Expected a ${productName} project file (.omproj).`,
  )
  // The text '1' and the number 1.5 both stop here, so the comparison below works on whole
  // numbers.
  refuseUnless(
    typeof version === 'number' && Number.isInteger(version),
    'Project file is missing a valid schemaVersion.',
  )
  // The wording depends on the direction: with 1 as the current version, 2 brings the advice to
  // update and 0 the plain message.
  refuseUnless(
    version === PROJECT_SCHEMA_VERSION,
    version > PROJECT_SCHEMA_VERSION
      ? `This project was created with a newer version of ${productName} (format v${version}). Please update ${productName} to open it.`
      : `Unsupported project schema version v${version}.`,
    'UNSUPPORTED_VERSION',
  )
  // Only the boolean false passes. A missing member or the text 'false' is refused.
  refuseUnless(
    credentialsIncluded === false,
    'Project file failed security validation (credentialsIncluded must be false).',
    'SECURITY_VIOLATION',
  )
}

/**
 * Gives null unless the category, both ids and the item key are usable. Only assignedAt may be
 * replaced, by the time of reading.
 */
const readAssignment = (raw: unknown, now: string): LibraryAssignment | null => {
  if (!isRecord(raw) || !isLibraryCategory(raw.category)) return null
  const [connectionId, groupId] = [raw.connectionId, raw.groupId].map(trimmed)
  const itemKey = readItemKey(raw.itemKey)
  if (!connectionId || !itemKey || !groupId) return null
  return { connectionId, category: raw.category, itemKey, groupId, assignedAt: timeOr(raw.assignedAt, now) }
}

/** Invalid entries are dropped silently. */
const readLibraryMap = <Entry>(
  map: Record<string, unknown>,
  name: string,
  readEntry: (raw: unknown, now: string, position: number) => Entry | null,
): Record<string, Entry[]> | undefined => {
  // Taken once, so entries without a usable time of their own all get the same one.
  const now = new Date().toISOString()
  let total = 0
  const lists = Object.entries(map).flatMap(([connectionId, list]) => {
    const kept: Entry[] = []
    // A blank connection id, or a list that is no array, is treated as having no entries.
    for (const raw of connectionId && Array.isArray(list) ? list : []) {
      // The position counts kept entries, so a dropped one leaves no gap: from [group, 7, group]
      // the two groups get 0 and 1.
      const entry = readEntry(raw, now, kept.length)
      if (entry) kept.push(entry)
    }
    total += kept.length
    // The total runs across all connections, so two lists that are each within the limit can
    // exceed it together. Dropped entries don't count.
    refuseUnless(total <= PROJECT_MAX_ITEMS_PER_COLLECTION, `Project library ${name} exceed ${ITEM_LIMIT}.`)
    return kept.length > 0 ? [[connectionId, kept] as const] : []
  })
  return unlessEmpty(Object.fromEntries(lists))
}

const readPayload = (raw: unknown): ProjectPayload => {
  refuseUnless(isRecord(raw), 'Project file is missing a valid payload section.')
  const {
    connections,
    libraryGroupsByConnection: groups = {},
    libraryAssignmentsByConnection: assignments = {},
  } = raw
  // Connections are the one collection that must be present, even if empty; the others may be
  // missing.
  refuseUnless(Array.isArray(connections), 'Project payload is missing connections array.')
  refuseUnless(
    connections.length <= PROJECT_MAX_CONNECTIONS,
    `Project contains more than ${PROJECT_MAX_CONNECTIONS} connections.`,
  )
  // `??` takes null as absent, while the defaults above stand in only for undefined. So
  // favoritesByConnection: null is accepted, but libraryGroupsByConnection: null is refused for
  // its type.
  const favorites = raw.favoritesByConnection ?? {}
  const lists = [raw.savedQueries, raw.insights, raw.worksheets, raw.tableViewPrefs].map((list) => list ?? [])
  refuseUnless(
    lists.every(Array.isArray) && isRecord(favorites) && isRecord(groups) && isRecord(assignments),
    'Project payload collections have invalid types.',
  )
  // Comes before the entries are read, so a huge list is refused without work on its members.
  refuseUnless(
    lists.every(({ length }) => length <= PROJECT_MAX_ITEMS_PER_COLLECTION),
    `Project collection exceeds ${ITEM_LIMIT}.`,
  )
  // The names must follow the order of the array above, or a collection would reach the wrong
  // reader.
  const [savedQueries = [], insights = [], worksheets = [], tableViewPrefs = []] = lists
  return {
    connections: firstOfEach(connections.map(validatePortableConnection), ({ id }) => id),
    savedQueries: savedQueries.map(validateSavedQuery),
    insights: insights.map(validateInsight),
    worksheets: worksheets.map(validateWorkbook),
    favoritesByConnection: parseExplorerFavoritesMap(favorites),
    tableViewPrefs: parseTableViewPrefs(tableViewPrefs),
    libraryGroupsByConnection: readLibraryMap(groups, 'groups', normalizeGroupRecord),
    libraryAssignmentsByConnection: readLibraryMap(assignments, 'assignments', readAssignment),
    bundledBackgrounds: validateBundledBackgrounds(raw.bundledBackgrounds),
  }
}

/** Checks the payload as it stands in the file. The result is only shown to the user. */
const checkIntegrity = (root: unknown): IntegrityStatus => {
  const { integrity, payload } = isRecord(root) ? root : {}
  const stored = isRecord(integrity) && integrity.algorithm === 'sha256' ? trimmed(integrity.contentHash) : ''
  if (!stored) return 'missing'
  // The stored hash is lowered to match the computed one, so its case doesn't matter.
  return stored.toLowerCase() === computeProjectContentHash(payload) ? 'verified' : 'modified'
}

const readProject = (root: unknown): ReadProject => {
  // Must come first, even before the root's type is checked, because the later steps go through
  // nested values and copy keys.
  assertSafeStructure(root)
  refuseUnless(isRecord(root), 'Project file root must be a JSON object.')
  assertEnvelope(root)
  const payload = readPayload(root.payload)
  // With no options at all, includeWorksheetSnapshots is true, as only an explicit false turns it
  // off; bundleLocalFiles is false, and includeCustomBackgrounds is not set.
  const options = isRecord(root.options) ? root.options : {}
  // Members not listed here are left behind. The counts are worked out from the payload just read,
  // so stored counts have no influence.
  return {
    schemaVersion: PROJECT_SCHEMA_VERSION,
    projectId: textOf(root.projectId) ?? randomUUID(),
    name: trimmed(root.name) || 'Untitled Project',
    description: trimmed(root.description) || undefined,
    exportedAt: textOf(root.exportedAt) ?? new Date().toISOString(),
    appVersion: textOf(root.appVersion) ?? 'unknown',
    sourcePlatform: typeof root.sourcePlatform === 'string' ? root.sourcePlatform : 'darwin',
    credentialsIncluded: false,
    options: {
      includeWorksheetSnapshots: options.includeWorksheetSnapshots !== false,
      bundleLocalFiles: Boolean(options.bundleLocalFiles),
      ...('includeCustomBackgrounds' in options && {
        includeCustomBackgrounds: Boolean(options.includeCustomBackgrounds),
      }),
    },
    summaryCounts: computeProjectSummaryCounts(payload),
    payload,
  }
}

const orRefusal = <Result>(read: () => Result): Result | Refused => {
  try {
    return read()
  } catch (error) {
    if (error instanceof ProjectRefusal)
      return { ok: false, error: error.message, errorCode: error.errorCode }
    // Any other error thrown while reading becomes a general refusal, so callers need no catch of
    // their own, and the inner error's text doesn't reach them.
    return {
      ok: false,
      error: 'Project file holds a record that cannot be read.',
      errorCode: 'INVALID_SCHEMA',
    }
  }
}

/** The text may come from anyone. The result is fully checked, or gives one reason for a refusal. */
export const validateProjectFileJson = (text: string): ProjectValidationResult =>
  orRefusal(() => {
    const root = parseJson(text)
    // The members are evaluated in this order, so the checksum is computed only for a root whose
    // depth and keys have passed.
    return { ok: true, project: readProject(root), integrityStatus: checkIntegrity(root) }
  })

/** Why another machine would refuse this project; undefined when it wouldn't. */
export const findRefusal = (project: ProjectFileDocument): string | undefined =>
  orRefusal(() => {
    // Runs the checks of an import on a document in memory and discards the project. No text is
    // involved, so parsing and the byte limit in parseJson play no part.
    readProject(project)
    return undefined
  })?.error
