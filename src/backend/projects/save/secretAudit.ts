/*
 * Checks a finished project document for credentials and local secrets, and throws at the first
 * match. Forbidden member names come first, then key patterns over every gathered text, then
 * patterns for logins and home paths over the serialized connections, and last the values that the
 * caller knows to be secret. Gathered texts are split into the user's own and the others, because
 * known secrets are compared with the user's own alone. An error carries a code and a sentence,
 * which names the place if one of the payload's lists holds the match.
 */
import { FORBIDDEN_CONNECTION_KEYS, findForbiddenKey } from '@/backend/projects/format/forbiddenKeys'
import type { ProjectFileDocument, ProjectPayload } from '@/backend/projects/format/projectDocument'
import { isRecord } from '@/shared/isRecord'

export interface KnownSecretsForAudit {
  /** Must be nowhere in the file. */
  knownSecrets: readonly string[]
  /** Must not be among its connections. */
  connectionUsernames: readonly string[]
}

/** No message repeats what was found. */
const FINDINGS = {
  MISSING_ATTESTATION: 'credentialsIncluded must be explicitly false.',
  PRIVATE_KEY_DETECTED: 'private key PEM material detected in project file.',
  API_KEY_PATTERN_DETECTED: 'potential API key material detected in project file.',
  EMBEDDED_URI_CREDENTIAL: 'embedded URI credentials detected in connection metadata.',
  EMBEDDED_EZCONNECT_CREDENTIAL: 'embedded Oracle EZConnect credentials detected in connection host.',
  EMBEDDED_KV_PASSWORD: 'embedded connection-string password detected in connection metadata.',
  RAW_HOME_PATH_DETECTED: 'raw OS home directory path detected in connection metadata.',
  KNOWN_SECRET_LEAKED: 'a local secret value was detected in serialized project output.',
  CONNECTION_USERNAME_LEAKED: 'a connection username was detected inside exported connection metadata.',
}

/**
 * The two codes without an entry in FINDINGS get a message that is built where they are thrown,
 * because it names the offending key.
 */
type AuditCode = keyof typeof FINDINGS | 'FORBIDDEN_ENVELOPE_KEY' | 'FORBIDDEN_CREDENTIAL_KEY'

class ProjectSecurityAuditError extends Error {
  override readonly name = 'ProjectSecurityAuditError'

  constructor(
    readonly code: AuditCode,
    finding: string,
  ) {
    super(`Export aborted: ${finding}`)
  }
}

/**
 * The place is appended as it is, so it must be empty or begin with its own space.
 */
const refuse = (code: keyof typeof FINDINGS, place = ''): never => {
  throw new ProjectSecurityAuditError(code, FINDINGS[code] + place)
}

const refuseIf = (isFound: boolean, code: keyof typeof FINDINGS): void => {
  if (isFound) refuse(code)
}

/**
 * None of these expressions has the g flag, so test keeps no position between calls and they can
 * be used again and again.
 */
const PEM_PRIVATE_KEY_RE = /-----BEGIN [A-Z0-9 ]*PRIVATE KEY-----/
const AI_KEY_PATTERNS = [
  // OpenAI's prefix is also the beginning of Anthropic's and of OpenRouter's.
  /\bsk-[\w-]{20,}\b/,
  /\bAIza[\w-]{35}(?![\w-])/,
  /\bxai-[A-Za-z0-9]{20,}\b/,
]
const URI_EMBEDDED_CRED_RE = /[a-z][a-z0-9+.-]*:\/\/[^/\s:@"]+:[^/\s@"]+@/i
/**
 * Made for the compact output of JSON.stringify: a host of "ann/pw@db1" matches, and a space after
 * the colon of the member would prevent it.
 */
const EZCONNECT_CRED_RE = /"host":"[^"\s/]+\/[^"\s@]+@/
const KV_PASSWORD_RE = /(?:^|[;,\s"'])(?:password|pwd)\s*=\s*[^;\s"']/i
/**
 * In JSON text a backslash is written as two, hence four in the pattern for each one in the path.
 * The leading quote limits it to paths at the start of a string.
 */
const RAW_HOME_PATH_RE = /"(?:\/Users\/|\/home\/|[A-Za-z]:\\\\Users\\\\)/

/**
 * Shorter values would turn up by chance inside ordinary words. The length counts after trimming,
 * so " abc " isn't looked for and "abcd" is.
 */
const MIN_SOUGHT_LENGTH = 4

/** The program writes these values itself: every file has a "postgres", even if that is also a password. */
const OWN_MEMBER_RE =
  /^(?:type|environment|mode|kind|dialect|format|algorithm|category|colorToken|icon|id|itemKey|appVersion|sourcePlatform|contentHash|sha256|mimeType|visualType)$|(?:Mode|Kind|Id|At)$/

/** The keys of these records are the user's own columns and categories. */
const KEYED_BY_USER = ['seriesColors', 'fieldOverrides', 'rowOverrides']

/** Collects the texts as the user sees them, without JSON's escapes. */
const gatherTexts = (root: unknown): { usersOwn: string[]; others: string[] } => {
  const usersOwn: string[] = []
  const others = new Set<string>()
  const visit = (value: unknown, member: string): void => {
    // An element is judged by the name of the member that holds the array, since it has none
    // itself.
    if (Array.isArray(value)) for (const element of value) visit(element, member)
    else if (isRecord(value)) {
      for (const key in value) {
        if (KEYED_BY_USER.includes(member)) usersOwn.push(key)
        else others.add(key)
        // Encoded bytes are not text that anyone typed, so only the key of this member is
        // collected.
        if (key !== 'dataBase64') visit(value[key], key)
      }
    } else if (typeof value !== 'string') return
    else if (OWN_MEMBER_RE.test(member)) others.add(value)
    else usersOwn.push(value)
  }
  visit(root, '')
  return { usersOwn, others: [...others] }
}

const auditMemberNames = (root: object, connections: unknown[]): void => {
  // The key is put in lowercase before the lookup, so an entry of the set has to be lowercase to
  // match. Only the top level is checked here; the connections are searched separately.
  const onEnvelope = Object.keys(root).find((key) => FORBIDDEN_CONNECTION_KEYS.has(key.toLowerCase()))
  if (onEnvelope) {
    const finding = `forbidden field "${onEnvelope}" found on project envelope.`
    throw new ProjectSecurityAuditError('FORBIDDEN_ENVELOPE_KEY', finding)
  }
  const found = findForbiddenKey(connections, FORBIDDEN_CONNECTION_KEYS, 'payload.connections')
  if (found) {
    const finding = `forbidden credential or machine-local field "${found.key}" found at ${found.path}.`
    throw new ProjectSecurityAuditError('FORBIDDEN_CREDENTIAL_KEY', finding)
  }
}

/** Tells the user where to remove the secret. A name that contains it isn't repeated. */
const tellPlace = (
  { connections, savedQueries, insights, worksheets }: ProjectPayload,
  isFound: (text: string) => boolean,
): string => {
  const items = Object.entries({
    connection: connections,
    'saved query': savedQueries,
    insight: insights,
    worksheet: worksheets,
  }).flatMap(([kind, list]) => list.map((item) => ({ kind, item })))
  // Searches in the order of the lists above and stops at the first item. A match that lies
  // elsewhere, such as in the project's own name, gives an empty place.
  const found = items.find(({ item }) => gatherTexts(item).usersOwn.some(isFound))
  if (!found) return ''
  const { kind, item } = found
  return isFound(item.name) ? ` It is in the name of one ${kind}.` : ` It is in the ${kind} "${item.name}".`
}

/** The last look at a project, on all that is to be written. Throws at the first finding. */
export const assertNoSecrets = (
  project: ProjectFileDocument,
  { knownSecrets, connectionUsernames }: KnownSecretsForAudit,
): void => {
  const { payload } = project
  const { connections } = payload
  // Compared with false itself, so a missing member is refused as well as true.
  refuseIf(project.credentialsIncluded !== false, 'MISSING_ATTESTATION')
  auditMemberNames(project, connections)

  const { usersOwn, others } = gatherTexts(project)
  // The separator keeps neighbours apart: without it "ab" and "cd" would read as "abcd" and match
  // a secret that nobody wrote.
  const usersText = usersOwn.join('\0')
  const refuseAnywhere = (pattern: RegExp, code: keyof typeof FINDINGS) => {
    const isFound = (text: string) => pattern.test(text)
    if (isFound(usersText) || others.some(isFound)) refuse(code, tellPlace(payload, isFound))
  }
  refuseAnywhere(PEM_PRIVATE_KEY_RE, 'PRIVATE_KEY_DETECTED')
  for (const pattern of AI_KEY_PATTERNS) refuseAnywhere(pattern, 'API_KEY_PATTERN_DETECTED')

  // Serialized with its member names, which the host pattern needs to tell a host from other
  // texts.
  const connectionsText = JSON.stringify(connections)
  refuseIf(URI_EMBEDDED_CRED_RE.test(connectionsText), 'EMBEDDED_URI_CREDENTIAL')
  refuseIf(EZCONNECT_CRED_RE.test(connectionsText), 'EMBEDDED_EZCONNECT_CREDENTIAL')
  refuseIf(KV_PASSWORD_RE.test(connectionsText), 'EMBEDDED_KV_PASSWORD')
  refuseIf(RAW_HOME_PATH_RE.test(connectionsText), 'RAW_HOME_PATH_DETECTED')

  // A connection's name and address are part of the file in any case.
  const addresses = new Set(
    connections.filter(isRecord).flatMap(({ name, host, database }) => [name, host, database]),
  )
  // With a connection named "Sales" on the database "sales", a password "sales" is left out here;
  // otherwise that project could never be exported.
  const sought = (texts: readonly string[]) =>
    texts
      .map((text) => text.trim())
      .filter((text) => text.length >= MIN_SOUGHT_LENGTH && !addresses.has(text))
  // A secret counts even in the middle of a longer text, such as a password inside an SQL
  // statement.
  const leaked = sought(knownSecrets).find((secret) => usersText.includes(secret))
  if (leaked !== undefined)
    refuse(
      'KNOWN_SECRET_LEAKED',
      tellPlace(payload, (text) => text.includes(leaked)),
    )
  // This is a list and not one joined text, so a user name must equal a whole value: "admin" is
  // found in "admin" but not in "admin console".
  const connectionTexts = gatherTexts(connections).usersOwn
  refuseIf(
    sought(connectionUsernames).some((name) => connectionTexts.includes(name)),
    'CONNECTION_USERNAME_LEAKED',
  )
}
