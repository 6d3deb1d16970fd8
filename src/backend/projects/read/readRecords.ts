/*
 * Checks the connections, saved queries and worksheets of a project file one by one and builds
 * clean-cut records from them. Each validator takes a raw value and its place in the list, refuses
 * the file if something essential is missing, and drops or replaces lesser faults. Results are put
 * together from known members or by the same builders and normalizers that stored records use. The
 * order of the checks matters for the messages, since later ones name the record by a name or id
 * checked before.
 */
import { FORBIDDEN_IMPORT_CONNECTION_KEYS, findForbiddenKey } from '@/backend/projects/format/forbiddenKeys'
import {
  DEFAULT_SSH_PORT,
  findAmong,
  flagOf,
  isPresent,
  textOf,
} from '@/backend/projects/format/portableValues'
import { buildSavedQuery } from '@/backend/queries/savedQueryStore'
import { VALID_AUTH_MODES, VALID_ENVIRONMENT_TAGS } from '@/shared/connections/connectionProfile'
import { isPort } from '@/shared/connections/isPort'
import { ALL_DATA_SOURCE_TYPES } from '@/shared/data/dataSourceType'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { isRecord } from '@/shared/isRecord'
import type {
  PortableConnection,
  PortableFileHint,
  PortableSshTunnel,
} from '@/shared/projects/portableConnection'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { timeOr, withoutAbsent } from '@/shared/storedValues'
import { WORKSHEET_HARD_CELL_CAP } from '@/shared/worksheets/limits'
import { isWorksheetId, normalizeWorkbookDocument } from '@/shared/worksheets/storedWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { countWorkbookStats } from '@/shared/worksheets/worksheetSummary'
import { asText, refuseUnless } from './refusal'

const QUERY_MODES = ['sql', 'wizard'] as const

/**
 * A tunnel must be enabled and have a host and a numeric port. A number that is no valid port,
 * such as 70000, doesn't refuse the file but becomes the default SSH port.
 */
const readTunnel = (raw: unknown, it: string): PortableSshTunnel => {
  refuseUnless(isRecord(raw), `${it} has invalid sshTunnel.`)
  const { enabled, host, port } = raw
  refuseUnless(
    enabled === true && typeof host === 'string' && typeof port === 'number',
    `${it} has invalid sshTunnel structure.`,
  )
  return { enabled, host, port: isPort(port) ? port : DEFAULT_SSH_PORT }
}

const readFileHint = (raw: unknown, it: string): PortableFileHint => {
  refuseUnless(isRecord(raw), `${it} has invalid fileHint.`)
  const { originalFileName, relativePathHint, fileExtension, fileSizeBytes } = raw
  // This must be a bare file name, because it is later joined to the project's folder.
  // "data/x.csv" and ".." are refused.
  refuseUnless(
    isPresent(originalFileName) && originalFileName !== '..' && !/[/\\\0]/.test(originalFileName),
    `${it} has invalid fileHint.originalFileName.`,
  )
  // Only the kind of value and NUL characters are checked here. Whether the path is portable is
  // tested when the data file is looked for.
  refuseUnless(
    relativePathHint === undefined ||
      (typeof relativePathHint === 'string' && !relativePathHint.includes('\0')),
    `${it} has invalid fileHint.relativePathHint.`,
  )
  return withoutAbsent({
    originalFileName,
    relativePathHint,
    fileExtension: textOf(fileExtension),
    fileSizeBytes: typeof fileSizeBytes === 'number' ? fileSizeBytes : undefined,
  })
}

/** Refuses the file if something essential is wrong. Other members of the wrong kind are left out. */
export const validatePortableConnection = (raw: unknown, index: number): PortableConnection => {
  const nth = `Connection #${index + 1}`
  refuseUnless(isRecord(raw), `${nth} must be an object.`)
  // Searched before any member is used. The forbidden field is not just left out: the whole file
  // is refused, and the message names the field.
  const forbidden = findForbiddenKey(raw, FORBIDDEN_IMPORT_CONNECTION_KEYS)
  refuseUnless(!forbidden, `${nth} contains forbidden field "${forbidden?.key}".`, 'SECURITY_VIOLATION')
  const { id, name, port } = raw
  // A merge keeps ids. With the id of a sandbox, the file's items would turn up in that sandbox.
  refuseUnless(
    isPresent(id) && !id.trim().startsWith(makeFederationConnectionId('')),
    `${nth} is missing a valid id.`,
  )
  refuseUnless(isPresent(name), `${nth} is missing a valid name.`)

  const it = `Connection "${name}"`
  // The value comes from the program's own list, which also gives it its type. An unknown one is
  // refused, since nothing could connect with it.
  const type = findAmong(ALL_DATA_SOURCE_TYPES, raw.type)
  refuseUnless(type, `${it} has unsupported data source type "${asText(raw.type)}".`)
  const environment = findAmong(VALID_ENVIRONMENT_TAGS, raw.environment)
  refuseUnless(environment, `${it} has invalid environment "${asText(raw.environment)}".`)
  // Stricter than the tunnel's port: a wrong one is refused and not replaced. It may be absent,
  // though.
  refuseUnless(port === undefined || isPort(port), `${it} has invalid port.`)
  const authMode = findAmong(VALID_AUTH_MODES, raw.authMode)
  // The comparison with the raw value lets an absent mode pass, while an unknown one is refused.
  refuseUnless(authMode === raw.authMode, `${it} has invalid authMode.`)
  // Lists each member by name, so anything else in the file stays behind. A new member of a
  // portable connection has to be added here to survive an import.
  return withoutAbsent({
    id,
    name,
    type,
    environment,
    createdAt: timeOr(raw.createdAt, ''),
    updatedAt: timeOr(raw.updatedAt, ''),
    host: textOf(raw.host),
    port,
    database: textOf(raw.database),
    authMode,
    encryptTls: flagOf(raw.encryptTls),
    trustServerCertificate: flagOf(raw.trustServerCertificate),
    sshTunnel: raw.sshTunnel === undefined ? undefined : readTunnel(raw.sshTunnel, it),
    fileHint: raw.fileHint === undefined ? undefined : readFileHint(raw.fileHint, it),
    readOnly: flagOf(raw.readOnly),
    isSample: flagOf(raw.isSample),
  })
}

/** Enough to store it. Whoever reads its tables examines the rest first, with `isDrawableGraph`. */
export const hasTables = (graph: unknown): graph is QueryGraphIr =>
  isRecord(graph) && Array.isArray(graph.tables)

export const validateSavedQuery = (raw: unknown, index: number): SavedQuery => {
  const nth = `Saved query #${index + 1}`
  refuseUnless(isRecord(raw), `${nth} must be an object.`)
  const { id, connectionId, name, sql } = raw
  refuseUnless(isPresent(id), `${nth} is missing a valid id.`)
  refuseUnless(isPresent(connectionId), `${nth} is missing a valid connectionId.`)
  // Unlike the name of a connection, this one may be empty. It only has to be text.
  refuseUnless(typeof name === 'string', `${nth} is missing a valid name.`)
  const kind = findAmong(QUERY_MODES, raw.kind)
  refuseUnless(kind, `Saved query "${name}" has invalid kind "${asText(raw.kind)}".`)
  refuseUnless(typeof sql === 'string', `Saved query "${name}" is missing SQL text.`)
  // Not essential, so an unknown mode is dropped, whereas an unknown kind above refuses the file.
  const preferredMode = findAmong(QUERY_MODES, raw.preferredMode)
  // A graph without a list of tables is dropped too. The query keeps its SQL and can still be
  // used.
  const queryGraphIr = hasTables(raw.queryGraphIr) ? raw.queryGraphIr : undefined
  // Built like a new query, without an earlier one to take anything from.
  const query = buildSavedQuery(id, { connectionId, name, kind, sql, preferredMode, queryGraphIr }, undefined)
  const createdAt = timeOr(raw.createdAt, query.createdAt)
  // The file's times replace those of the builder. An unreadable creation time falls back to the
  // builder's, an unreadable update time to an empty text.
  return { ...query, createdAt, updatedAt: timeOr(raw.updatedAt, '') }
}

export const validateWorkbook = (raw: unknown, index: number): WorkbookDocument => {
  const nth = `Worksheet #${index + 1}`
  refuseUnless(isRecord(raw), `${nth} must be an object.`)
  // Checked first, because the messages below name the worksheet by its id.
  refuseUnless(
    isWorksheetId(raw.id),
    `${nth} has an invalid id (must be 1-64 alphanumeric, hyphen, or underscore characters).`,
  )
  const it = `Worksheet "${raw.id}"`
  refuseUnless(isPresent(raw.connectionId), `${it} is missing a valid connectionId.`)
  // The normalizer gives the workbook that is returned, but the raw sheets are examined as well,
  // so that a broken sheet is refused with a message.
  const workbook = normalizeWorkbookDocument(raw)
  refuseUnless(workbook && Array.isArray(raw.sheets), `${it} is missing a valid sheets array.`)
  for (const sheet of raw.sheets) {
    refuseUnless(isRecord(sheet), `${it} contains an invalid sheet entry.`)
    // A sheet without cells is simply empty. Cells that are null or a text refuse the file.
    refuseUnless(sheet.cells === undefined || isRecord(sheet.cells), `${it} contains an invalid cells map.`)
  }
  // Counts over all sheets of the normalized workbook together. A worksheet with exactly the cap
  // still passes, one more cell doesn't.
  refuseUnless(
    countWorkbookStats(workbook.sheets).totalPopulatedCells <= WORKSHEET_HARD_CELL_CAP,
    `${it} exceeds the ${WORKSHEET_HARD_CELL_CAP.toLocaleString()} cell safety limit.`,
  )
  // The description is taken from the raw record, and one that isn't usable text is left
  // undefined. An imported worksheet is never a draft, whatever the file says.
  return { ...workbook, description: textOf(raw.description), isDraft: false }
}
