/*
 * Keeps which explorer sections are expanded as a stored preference. Loading lays the valid stored
 * values over the defaults, so the map has a value for each known section.
 */
import { readPreference, writePreference } from '@/frontend/shell/preferences'
import { isRecord } from '@/shared/isRecord'
import { booleanOr } from '@/shared/storedValues'
import { SECTION_KEYS, type SectionKey } from './sections'

export type ExpandedSectionMap = Record<SectionKey, boolean>

const NAME = 'explorerSections'

export const DEFAULT_EXPANDED_SECTIONS: Readonly<ExpandedSectionMap> = {
  favorites: true,
  tables: true,
  views: true,
  procedures: false,
  functions: false,
  triggers: false,
  savedQueries: true,
  insights: true,
  worksheets: true,
  localFiles: true,
}

/** One map for all connections. What isn't valid falls back alone. */
export const loadExpandedSections = (): ExpandedSectionMap => {
  // A copy, since writing into the shared defaults would change them for later loads.
  const map = { ...DEFAULT_EXPANDED_SECTIONS }
  const stored = readPreference(NAME)
  // Goes through the known sections instead of the stored keys, which is what leaves unknown ones
  // out of the map and so out of the next save.
  if (isRecord(stored))
    for (const section of SECTION_KEYS) map[section] = booleanOr(stored[section], map[section])
  return map
}

export const saveExpandedSections = (map: ExpandedSectionMap): void => writePreference(NAME, map)
