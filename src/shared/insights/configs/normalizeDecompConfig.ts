/*
 * Turns an unknown stored value into complete settings for a decomposition tree. Simple members
 * are checked one by one against their defaults, while the lists drop the entries that don't fit.
 * The levels have to be read first: the locks are derived from those that remain, and their number
 * limits the path. Entries are copied member by member, so unknown members don't survive.
 */
import {
  type DecompConfig,
  type DecompDimension,
  type DecompLevelSetting,
  type DecompPathStep,
  VALID_COLOR_MODES,
  VALID_CONNECTOR_STYLES,
  VALID_SCALE_MODES,
  VALID_SORT_ORDERS,
  VALID_SPLIT_MODES,
} from '@/shared/insights/decompConfig'
import { VALID_DENSITIES } from '@/shared/insights/density'
import { booleanOr, isStored, oneOf, trimmed, withoutAbsent } from '@/shared/storedValues'
import { decompDimKey } from './decompDimKey'

/** The raw value of the node that a level's remaining nodes are folded into. */
export const DECOMP_OTHER_VALUE = '__other__'

/**
 * `lockedLevels` is missing because no locks are stored as an absent member, not as an empty list.
 */
export const DEFAULT_DECOMP_CONFIG: Readonly<DecompConfig> = {
  explainByFields: [],
  expandedDimensions: [],
  activePath: [],
  scaleMode: 'parent',
  colorMode: 'active_path',
  maxNodesPerLevel: 8,
  sortOrder: 'desc',
  connectorStyle: 'ribbon',
  density: 'comfortable',
  showPercentOfParent: true,
  showPercentOfTotal: false,
  smartSplitPreference: 'high',
  autoPan: true,
}

/** Whatever was stored, as complete settings whose path and locks fit the levels. */
export const normalizeDecompConfig = (raw: unknown): DecompConfig => {
  const stored = isStored<DecompConfig>(raw) ? raw : {}
  const defaults = DEFAULT_DECOMP_CONFIG
  const levels = readLevels(stored.expandedDimensions, stored.lockedLevels)
  // Positions are counted anew among the remaining levels. If stored level 0 is dropped, a lock
  // stored as 1 becomes 0 here.
  const lockedLevels = levels.flatMap(({ locked }, position) => (locked ? [position] : []))
  return withoutAbsent({
    explainByFields: readDimensions(stored.explainByFields),
    expandedDimensions: levels,
    activePath: readPath(stored.activePath, levels.length),
    lockedLevels: lockedLevels.length > 0 ? lockedLevels : undefined,
    scaleMode: oneOf(VALID_SCALE_MODES, stored.scaleMode, defaults.scaleMode),
    colorMode: oneOf(VALID_COLOR_MODES, stored.colorMode, defaults.colorMode),
    maxNodesPerLevel: isCount(stored.maxNodesPerLevel)
      ? Math.floor(stored.maxNodesPerLevel)
      : defaults.maxNodesPerLevel,
    sortOrder: oneOf(VALID_SORT_ORDERS, stored.sortOrder, defaults.sortOrder),
    connectorStyle: oneOf(VALID_CONNECTOR_STYLES, stored.connectorStyle, defaults.connectorStyle),
    density: oneOf(VALID_DENSITIES, stored.density, defaults.density),
    showPercentOfParent: booleanOr(stored.showPercentOfParent, defaults.showPercentOfParent),
    showPercentOfTotal: booleanOr(stored.showPercentOfTotal, defaults.showPercentOfTotal),
    smartSplitPreference: stored.smartSplitPreference === 'low' ? 'low' : 'high',
    autoPan: booleanOr(stored.autoPan, defaults.autoPan),
  })
}

/**
 * Zero passes; NaN, infinity, negative numbers and numeric texts don't.
 */
const isCount = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0

/**
 * Anything but an array reads as an empty list, so the readers below need no check of their own.
 */
const readEntries = (list: unknown): unknown[] => (Array.isArray(list) ? list : [])

/** Each once. */
export const readDimensions = (list: unknown): DecompDimension[] => {
  // A map keeps the order of insertion, so dimensions stay in their stored order.
  const byKey = new Map<string, DecompDimension>()
  for (const entry of readEntries(list)) {
    if (!isStored<DecompDimension>(entry)) continue
    const { dateBucket, alias } = entry
    const field = trimmed(entry.field)
    const key = decompDimKey(field, dateBucket)
    // The first entry of a key wins, together with its alias.
    if (!field || byKey.has(key)) continue
    // An empty bucket or alias is left out instead of being set to undefined.
    byKey.set(key, { field, ...(dateBucket && { dateBucket }), ...(alias && { alias }) })
  }
  return [...byKey.values()]
}

/** Locks are stored as positions among all stored levels, the invalid ones included. */
const readLevels = (list: unknown, lockedPositions: unknown): DecompLevelSetting[] => {
  // A set compares without conversion, so a lock stored as the text "1" locks nothing.
  const locks = new Set(readEntries(lockedPositions))
  // `position` counts dropped entries too, which is what the stored locks refer to. The locks must
  // therefore be matched in this pass, before the list gets shorter. Unlike dimensions, levels may
  // repeat a field.
  return readEntries(list).flatMap((entry, position) => {
    if (!isStored<DecompLevelSetting>(entry)) return []
    const { dateBucket, locked } = entry
    const field = trimmed(entry.field)
    if (!field) return []
    // A level is locked by its own flag or by its position in the stored list; either is enough.
    return {
      field,
      ...(dateBucket && { dateBucket }),
      splitMode: oneOf(VALID_SPLIT_MODES, entry.splitMode, 'manual'),
      ...((locked || locks.has(position)) && { locked: true }),
    }
  })
}

/**
 * Steps come back in order of level, whatever their stored order; steps on the same level keep
 * theirs.
 */
const readPath = (list: unknown, levelCount: number): DecompPathStep[] =>
  readEntries(list)
    .flatMap((entry) => {
      if (!isStored<DecompPathStep>(entry)) return []
      const { levelIndex, dateBucket, value } = entry
      const field = trimmed(entry.field)
      // With 2 levels, the indexes 0 and 1 pass and 2 does not.
      const isOnLevel = isCount(levelIndex) && levelIndex < levelCount
      // An empty text is still a value, so only other types and the folded node are refused.
      if (!isOnLevel || !field || typeof value !== 'string' || value === DECOMP_OTHER_VALUE) return []
      return { levelIndex, field, ...(dateBucket && { dateBucket }), value }
    })
    .sort((a, b) => a.levelIndex - b.levelIndex)
