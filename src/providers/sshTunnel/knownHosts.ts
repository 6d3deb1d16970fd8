import { createHash, createHmac } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { readErrorCode } from '@/shared/errorCode'

interface KnownKey {
  /** Such as ssh-ed25519. */
  type: string
  /** In base64, as the file has it. */
  key: string
  isRevoked: boolean
}

export type HostKeyVerdict = 'known' | 'unknown' | 'changed' | 'revoked'

const readOptionalFile = (path: string): Promise<string> =>
  readFile(path, 'utf8').catch((error) => {
    if (readErrorCode(error) === 'ENOENT') return ''
    throw error
  })

/** The user's list and the machine's. */
export const readKnownHosts = async (): Promise<string> => {
  const paths = [join(homedir(), '.ssh', 'known_hosts'), '/etc/ssh/ssh_known_hosts']
  return (await Promise.all(paths.map(readOptionalFile))).join('\n')
}

const formatHost = (host: string, port: number): string => (port === 22 ? host : `[${host}]:${port}`)

const matchesPattern = (pattern: string, host: string): boolean => {
  const source = pattern
    .toLowerCase()
    .replace(/[\\^$.+|(){}[\]]/g, '\\$&')
    .replaceAll('*', '.*')
    .replaceAll('?', '.')
  return new RegExp(`^${source}$`).test(host)
}

const matchesHash = (hashed: string, host: string): boolean => {
  const [, , salt = '', hash] = hashed.split('|')
  return createHmac('sha1', Buffer.from(salt, 'base64')).update(host).digest('base64') === hash
}

const matchesHost = (hosts: string, host: string): boolean => {
  if (hosts.startsWith('|1|')) return matchesHash(hosts, host)
  const patterns = hosts.split(',')
  const excluded = patterns.filter((pattern) => pattern.startsWith('!')).map((pattern) => pattern.slice(1))
  return (
    patterns.some((pattern) => matchesPattern(pattern, host)) &&
    !excluded.some((pattern) => matchesPattern(pattern, host))
  )
}

const findKeys = (knownHosts: string, hostName: string): KnownKey[] => {
  const host = hostName.toLowerCase()
  return knownHosts.split('\n').flatMap((line) => {
    const words = line.trim().split(/\s+/)
    const marker = words[0]?.startsWith('@') ? words.shift() : undefined
    const [hosts = '', type, key] = words
    // The other marker names an authority that signs host keys: no key of the host itself.
    if (marker === '@cert-authority' || hosts.startsWith('#') || !type || !key) return []
    return matchesHost(hosts, host) ? [{ type, key, isRevoked: marker === '@revoked' }] : []
  })
}

/** An entry without a port is valid for every port that has no entry of its own. */
const findComparableKeys = (knownHosts: string, host: string, port: number): KnownKey[] => {
  const keys = findKeys(knownHosts, formatHost(host, port))
  return keys.some(({ isRevoked }) => !isRevoked) ? keys : [...keys, ...findKeys(knownHosts, host)]
}

/** A server has keys of several types: it must be asked for one that can be compared. */
export const findKnownKeyTypes = (knownHosts: string, host: string, port: number): string[] =>
  findComparableKeys(knownHosts, host, port).flatMap(({ type, isRevoked }) => (isRevoked ? [] : [type]))

/** Judges as the system's own ssh does: what that accepts is accepted here. */
export const judgeHostKey = (
  knownHosts: string,
  host: string,
  port: number,
  hostKey: Buffer,
): HostKeyVerdict => {
  const key = hostKey.toString('base64')
  const matches = findComparableKeys(knownHosts, host, port).filter((known) => known.key === key)
  if (matches.some(({ isRevoked }) => isRevoked)) return 'revoked'
  if (matches.length) return 'known'
  const hasOwnKey = findKeys(knownHosts, formatHost(host, port)).some(({ isRevoked }) => !isRevoked)
  return hasOwnKey ? 'changed' : 'unknown'
}

/** As the system's own ssh shows it. */
export const formatFingerprint = (hostKey: Buffer): string =>
  `SHA256:${createHash('sha256').update(hostKey).digest('base64').replace(/=+$/, '')}`
