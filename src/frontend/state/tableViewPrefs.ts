/*
 * Remembers the sorting and row limit a user chose for a table, with all connections sharing one
 * stored map. Each save or removal reads the whole map, changes one entry and writes it back, and
 * the write is where the map is cut to its maximum size.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { parseTableViewPrefEntry, type TableViewPrefEntry } from '@/shared/data/tableViewPrefEntry'
import { readMembers } from '@/shared/storedValues'

const PREFERENCE = 'tableViewPrefs'

export const MAX_SAVED_TABLE_VIEWS = 200

/** By connection and table. */
type TableViewPrefsMap = Record<string, TableViewPrefEntry>

/**
 * Trimmed and in lower case, so " DBO.orders" and "dbo.Orders" under connection "a" both give
 * "a::dbo.orders". The connection id is used as it is.
 */
const makeTableViewPrefKey = (connectionId: string, tableFullName: string): string =>
  `${connectionId}::${tableFullName.trim().toLowerCase()}`

export const readAllPrefs = (): TableViewPrefsMap =>
  readMembers(readPreference(PREFERENCE), parseTableViewPrefEntry)

/** Of too many, the ones saved last stay. */
const writeAllPrefs = (prefs: TableViewPrefsMap): void => {
  // ISO timestamps in UTC sort as text in order of time. An entry with an empty savedAt sorts last
  // and is the first to be cut.
  const newestFirst = Object.entries(prefs).toSorted(([, a], [, b]) => b.savedAt.localeCompare(a.savedAt))
  writePreference(PREFERENCE, Object.fromEntries(newestFirst.slice(0, MAX_SAVED_TABLE_VIEWS)))
}

/** How the user wants this table to open. */
export const loadTableViewPref = (connectionId: string, tableFullName: string): TableViewPrefEntry | null =>
  readAllPrefs()[makeTableViewPrefKey(connectionId, tableFullName)] ?? null

export const saveTableViewPref = (
  connectionId: string,
  tableFullName: string,
  { sortBy, limit }: Pick<TableViewPrefEntry, 'sortBy' | 'limit'>,
): TableViewPrefEntry => {
  // Copies just the column and direction of each sort, so the entry shares no objects with the
  // caller. The check against undefined lets a limit of 0 through.
  const entry: TableViewPrefEntry = {
    sortBy: sortBy.map(({ column, direction }) => ({ column, direction })),
    ...(limit !== undefined && { limit }),
    savedAt: new Date().toISOString(),
  }
  writeAllPrefs({ ...readAllPrefs(), [makeTableViewPrefKey(connectionId, tableFullName)]: entry })
  return entry
}

export const clearTableViewPref = (connectionId: string, tableFullName: string): void => {
  const { [makeTableViewPrefKey(connectionId, tableFullName)]: removed, ...rest } = readAllPrefs()
  // Without an entry for the table there is nothing to write.
  if (removed) writeAllPrefs(rest)
}
