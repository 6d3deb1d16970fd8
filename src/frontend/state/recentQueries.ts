import {
  canReadPreferences,
  readAllPreferences,
  readStoredText,
  removeStoredText,
  writeStoredText,
} from '@/frontend/shell/preferences'
import { APP_BRANDING } from '@/shared/app/branding'
import { isFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { isRecord } from '@/shared/isRecord'

/** A statement that ran without an error. */
export interface RecentQueryEntry {
  id: string
  sql: string
  executionTimeMs: number
  rowCount: number
  executedAt: string
}

const MAX_RECENT_QUERIES = 10
/** A few scripts as long as a dump would take all the room that the page has for its preferences. */
const MAX_SQL_LENGTH = 20_000

const KEY_PREFIX = `${APP_BRANDING.storageNamespace}.recentQueries.`

const recentQueriesStorageKey = (connectionId: string): string => KEY_PREFIX + connectionId

const isEntry = (value: unknown): value is RecentQueryEntry =>
  isRecord(value) &&
  [value.id, value.sql, value.executedAt].every((text) => typeof text === 'string') &&
  [value.executionTimeMs, value.rowCount].every((number) => typeof number === 'number')

const parseEntries = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

/** The newest first. */
export const loadRecentQueries = (connectionId: string): RecentQueryEntry[] => {
  const stored = parseEntries(readStoredText(recentQueriesStorageKey(connectionId)) ?? '')
  return Array.isArray(stored) ? stored.filter(isEntry).slice(0, MAX_RECENT_QUERIES) : []
}

export const forgetRecentQueries = (connectionId: string): void =>
  removeStoredText(recentQueriesStorageKey(connectionId))

/** Earlier versions kept the lists of deleted connections. No `connections` may mean a failed read. */
export const forgetStrayQueries = (connections: readonly { id: string }[]): void => {
  if (connections.length === 0 || !canReadPreferences()) return
  const kept = new Set(connections.map(({ id }) => id))
  for (const key of Object.keys(readAllPreferences())) {
    if (!key.startsWith(KEY_PREFIX)) continue
    const id = key.slice(KEY_PREFIX.length)
    if (!kept.has(id) && !isFederationConnectionId(id)) forgetRecentQueries(id)
  }
}

/** Puts the statement first; one that ran before moves up. */
export const recordRecentQuery = (
  connectionId: string,
  run: Pick<RecentQueryEntry, 'sql' | 'executionTimeMs' | 'rowCount'>,
): RecentQueryEntry[] => {
  const sql = run.sql.trim()
  const known = loadRecentQueries(connectionId)
  if (!sql || sql.length > MAX_SQL_LENGTH) return known
  const now = new Date()
  const entry: RecentQueryEntry = {
    id: `rq-${now.getTime()}-${Math.random().toString(36).slice(2, 6)}`,
    sql,
    executionTimeMs: run.executionTimeMs,
    rowCount: run.rowCount,
    executedAt: now.toISOString(),
  }
  const entries = [entry, ...known.filter((other) => other.sql.trim() !== sql)].slice(0, MAX_RECENT_QUERIES)
  writeStoredText(recentQueriesStorageKey(connectionId), JSON.stringify(entries))
  return entries
}
