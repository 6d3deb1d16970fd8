/*
 * Reads one entry of the insights file as a record. An entry without a usable id, connection,
 * visual type or source is turned down; anything else that is missing or malformed gets a default
 * or stays as stored. Saving runs its new record through the same check.
 */
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { isRecord } from '@/shared/isRecord'
import { isStored, timeOr, trimmed, withoutAbsent } from '@/shared/storedValues'
import { normalizeEncoding, normalizeFilters, normalizeTiles } from './normalizeDefinition'
import {
  normalizeOptionalBackgroundConfig,
  normalizeOptionalCalendarConfig,
  normalizeOptionalDashboardConfig,
  normalizeOptionalDecompConfig,
  normalizeOptionalScorecardConfig,
} from './optionalConfigs'

/**
 * A name of blanks alone is trimmed to nothing and gets the default too.
 */
export const toInsightName = (name: unknown): string => trimmed(name) || 'Untitled Insight'

/**
 * An entry of the file as a record; null when it can't be one. Members that nobody knows stay, for the
 * version that wrote them.
 */
export const normalizeInsightRecord = (raw: unknown): InsightRecord | null => {
  if (!isStored<InsightRecord>(raw)) return null
  const { id, connectionId, visualType, source } = raw
  if (!isText(id) || !isText(connectionId) || !isText(visualType) || !isRecord(source)) return null
  // Worked out first because it also stands in for a missing updatedAt.
  const createdAt = timeOr(raw.createdAt, new Date().toISOString())
  // The raw entry is spread first, so the members below replace its own. Where settings are no
  // object, ?? puts the stored value back: a decompConfig of null stays null.
  return withoutAbsent({
    ...raw,
    id,
    schemaVersion: 1,
    connectionId,
    name: toInsightName(raw.name),
    visualType,
    source,
    encoding: normalizeEncoding(raw.encoding),
    filters: normalizeFilters(raw.filters),
    decompConfig: normalizeOptionalDecompConfig(raw.decompConfig) ?? raw.decompConfig,
    calendarConfig: normalizeOptionalCalendarConfig(raw.calendarConfig) ?? raw.calendarConfig,
    scorecardConfig: normalizeOptionalScorecardConfig(raw.scorecardConfig) ?? raw.scorecardConfig,
    dashboardConfig: normalizeOptionalDashboardConfig(raw.dashboardConfig) ?? raw.dashboardConfig,
    background: normalizeOptionalBackgroundConfig(raw.background),
    tiles: normalizeTiles(raw.tiles) ?? raw.tiles,
    createdAt,
    updatedAt: timeOr(raw.updatedAt, createdAt),
  })
}

/**
 * Also narrows the type. A number is no text here, so an id of 1 is turned down.
 */
const isText = (value: unknown): value is string => trimmed(value) !== ''
