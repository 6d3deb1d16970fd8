import { isRecord } from '@/shared/isRecord'

/** In lower case. A file is refused if one of its connections has a member with such a name. */
export const FORBIDDEN_IMPORT_CONNECTION_KEYS: ReadonlySet<string> = new Set([
  'username',
  'user',
  'password',
  'passwd',
  'pwd',
  'secret',
  'secrets',
  'sshpassword',
  'sshpassphrase',
  'privatekey',
  'privatekeypath',
  'hasstoredpassword',
  'hasstoredpassphrase',
  'apikey',
  'accesstoken',
  'refreshtoken',
  'connectionstring',
  'filepath',
  'keychain',
])

/** What the writer refuses in addition to the reader. */
export const FORBIDDEN_CONNECTION_KEYS: ReadonlySet<string> = new Set([
  ...FORBIDDEN_IMPORT_CONNECTION_KEYS,
  'lastconnectedat',
])

/** The first forbidden member at any depth, as it is written, and the path of its record. */
export const findForbiddenKey = (
  value: unknown,
  forbidden: ReadonlySet<string>,
  path = '',
): { key: string; path: string } | undefined => {
  if (!isRecord(value) && !Array.isArray(value)) return undefined
  for (const [key, member] of Object.entries(value)) {
    if (forbidden.has(key.toLowerCase())) return { key, path }
    const found = findForbiddenKey(
      member,
      forbidden,
      Array.isArray(value) ? `${path}[${key}]` : `${path}.${key}`,
    )
    if (found) return found
  }
  return undefined
}
