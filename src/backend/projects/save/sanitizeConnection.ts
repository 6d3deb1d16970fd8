/*
 * Turns a stored connection into the form that may travel in a project file. The result is built
 * up from named fields, so a new field of the profile stays out until it is added here. Free text
 * such as host and database can carry credentials inside it and passes through a chain of
 * strippers: key-value pairs, then the user part of a URL, then for hosts a leading user, then the
 * query string. File-based and server connections take separate branches.
 */
import {
  buildPortableFileHint,
  extractBaseName,
  type FileHintOptions,
} from '@/backend/projects/format/fileHint'
import { DEFAULT_SSH_PORT, findAmong, flagOf } from '@/backend/projects/format/portableValues'
import {
  type ConnectionProfile,
  VALID_AUTH_MODES,
  VALID_ENVIRONMENT_TAGS,
} from '@/shared/connections/connectionProfile'
import { isPort } from '@/shared/connections/isPort'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { PortableConnection } from '@/shared/projects/portableConnection'
import { oneOf, timeOr, trimmed, withoutAbsent } from '@/shared/storedValues'

/**
 * Anchored at both ends, so it has to match the whole key: "Password" is dropped, "PasswordPolicy"
 * is kept. The \s* accepts "User Id" as well as "UserId".
 */
const KV_SENSITIVE_KEY_RE =
  /^(?:uid|user|username|password|pwd|pass|passphrase|secret|token|user\s*id|api\s*key|access\s*token)$/i
const URI_USER_INFO_RE = /^([a-z][a-z0-9+.-]*:\/\/)[^/\s]+@(?=[^/\s])/i

/**
 * Cuts at the first "=", and the s flag lets the cut run across line breaks in the value. A text
 * without "=" is returned whole.
 */
const keyOf = (pair: string): string => pair.replace(/=.*/s, '').trim()

const decodeSafe = (text: string): string => {
  // decodeURIComponent throws on a malformed escape such as "%zz"; the key is then tested as it is
  // written.
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** "Server=db;Password=…". A text without credentials stays as it is, to the blank. */
const stripKeyValueCredentials = (text: string): string => {
  const segments = text.split(';').flatMap((segment) => segment.trim() || [])
  // The "=" is required, so that a plain database name such as "user" is not mistaken for a key.
  const kept = segments.filter(
    (segment) => !(segment.includes('=') && KV_SENSITIVE_KEY_RE.test(keyOf(segment))),
  )
  // "Server=db1; User Id=sa;Password=x" has three segments and keeps one, "Server=db1". Joining
  // again drops the blanks after the semicolons, hence the original text when nothing was removed.
  return kept.length < segments.length ? kept.join(';') : text
}

const stripQueryStringCredentials = (text: string): string => {
  const mark = text.indexOf('?')
  if (mark < 0) return text
  const parameters = text
    .slice(mark + 1)
    .split('&')
    .filter(Boolean)
  // Keys are decoded for the test only: "pass%77ord" is recognized as "password", while the kept
  // parameters stay encoded as they were.
  const kept = parameters.filter((parameter) => !KV_SENSITIVE_KEY_RE.test(decodeSafe(keyOf(parameter))))
  if (kept.length === parameters.length) return text
  // When no parameter is left, the question mark goes too.
  return text.slice(0, mark) + (kept.length > 0 ? `?${kept.join('&')}` : '')
}

/** "user@host", "user:password@host", "user/password@host" */
const stripLeadingUser = (text: string): string => {
  const at = text.lastIndexOf('@')
  // URLs are left alone, because their user part has been handled before and a later @ may belong
  // to the path or the query.
  return (at > 0 && !text.includes('://') && text.slice(at + 1).trim()) || text
}

const stripEmbeddedCredentialsFromText = (
  raw: unknown,
  stripMore = (text: string) => text,
): string | undefined => {
  const text = stripKeyValueCredentials(trimmed(raw)).replace(URI_USER_INFO_RE, '$1')
  // A text that consisted of credentials alone ends as undefined, so the field is missing from the
  // JSON.
  return stripQueryStringCredentials(stripMore(text)).trim() || undefined
}

const stripEmbeddedCredentialsFromHost = (host: unknown) =>
  stripEmbeddedCredentialsFromText(host, stripLeadingUser)

/**
 * Accepts "/x", "C:\x" or "C:/x", and network paths that start with two backslashes.
 */
const looksLikeAbsoluteOsPath = (text: string): boolean => /^(?:\/|[a-z]:[/\\]|\\\\)/i.test(text)

/**
 * The database of a file connection may repeat the full path, so an absolute one is cut down to
 * its file name: "/tmp/Orders.XLSX" becomes "Orders.XLSX".
 */
const describeFile = (profile: ConnectionProfile, options: FileHintOptions): Partial<PortableConnection> => {
  const database = stripEmbeddedCredentialsFromText(profile.database)
  return {
    database:
      database && looksLikeAbsoluteOsPath(database) ? extractBaseName(database) || undefined : database,
    authMode: 'none',
    fileHint: buildPortableFileHint(profile.filePath ?? '', options),
  }
}

/**
 * Taking sshTunnel apart field by field leaves its username and key path behind. A tunnel that is
 * switched off is omitted, and an invalid port becomes the default, so 0 travels as 22. A path in
 * database is not shortened here as it is in describeFile; the audit in the save tests rejects one
 * that points into a home directory.
 */
const describeServer = ({ sshTunnel, ...profile }: ConnectionProfile): Partial<PortableConnection> => ({
  host: stripEmbeddedCredentialsFromHost(profile.host),
  port: isPort(profile.port) ? profile.port : undefined,
  database: stripEmbeddedCredentialsFromText(profile.database),
  authMode: findAmong(VALID_AUTH_MODES, profile.authMode),
  encryptTls: flagOf(profile.encryptTls),
  trustServerCertificate: flagOf(profile.trustServerCertificate),
  sshTunnel: sshTunnel?.enabled
    ? {
        enabled: true,
        host: stripEmbeddedCredentialsFromHost(sshTunnel.host) ?? '',
        port: isPort(sshTunnel.port) ? sshTunnel.port : DEFAULT_SSH_PORT,
      }
    : undefined,
})

/** Takes what is named here and nothing else: no user, no secret, no place on this machine. */
export const sanitizeConnectionForExport = (
  profile: ConnectionProfile,
  options: FileHintOptions = {},
): PortableConnection => {
  // Settled first because updatedAt falls back to it; a profile without usable times gets the same
  // moment for both.
  const createdAt = timeOr(profile.createdAt, new Date().toISOString())
  return withoutAbsent({
    id: profile.id,
    name: trimmed(profile.name) || 'Untitled Connection',
    type: profile.type,
    environment: oneOf(VALID_ENVIRONMENT_TAGS, profile.environment, 'local'),
    createdAt,
    updatedAt: timeOr(profile.updatedAt, createdAt),
    ...(isFileBasedDataSource(profile.type) ? describeFile(profile, options) : describeServer(profile)),
    readOnly: flagOf(profile.readOnly),
    isSample: flagOf(profile.isSample),
  })
}
