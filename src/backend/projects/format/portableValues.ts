/*
 * Narrows unknown values from a project file to typed ones. What doesn't fit becomes undefined or
 * drops out of its list, so one bad entry doesn't cost the others.
 */
import { parseTableViewPrefEntry } from '@/shared/data/tableViewPrefEntry'
import { isRecord } from '@/shared/isRecord'
import type { ProjectTableViewPref } from '@/shared/projects/projectExport'
import { trimmed } from '@/shared/storedValues'

export const DEFAULT_SSH_PORT = 22

/** A text of a project file counts only when it isn't blank. */
export const isPresent = (value: unknown): value is string => trimmed(value) !== ''

/**
 * Returns the text as it stands: blanks around it count for the check but aren't cut off.
 */
export const textOf = (value: unknown): string | undefined => (isPresent(value) ? value : undefined)

export const flagOf = (value: unknown): boolean | undefined =>
  typeof value === 'boolean' ? value : undefined

/**
 * Returns the list's own member, so the caller gets the narrow type without a cast.
 */
export const findAmong = <Known>(known: readonly Known[], value: unknown): Known | undefined =>
  known.find((candidate) => candidate === value)

export const parseTableViewPrefs = (entries: readonly unknown[]): ProjectTableViewPref[] =>
  entries.flatMap((entry) => {
    if (!isRecord(entry)) return []
    const { connectionId, tableFullName } = entry
    const pref = parseTableViewPrefEntry(entry.pref)
    return pref && isPresent(connectionId) && isPresent(tableFullName)
      ? [{ connectionId, tableFullName, pref }]
      : []
  })

export const firstOfEach = <Entry>(entries: readonly Entry[], keyOf: (entry: Entry) => string): Entry[] => {
  const seen = new Set<string>()
  // Set.add returns the set, which is truthy, so the first entry with a key passes and later ones
  // don't. The order stays.
  return entries.filter((entry) => !seen.has(keyOf(entry)) && seen.add(keyOf(entry)))
}
