/*
 * Builds the record that a save stores. The request is copied and its parts are completed; from
 * the record stored before, just the creation time is taken over. The result must then pass the
 * check that reading applies, or the save fails.
 */
import { normalizeBackgroundConfig } from '@/shared/appearance/normalizeBackgroundConfig'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import { withoutAbsent } from '@/shared/storedValues'
import {
  completeVisualConfigs,
  normalizeEncoding,
  normalizeFilters,
  normalizeTiles,
} from './normalizeDefinition'
import { normalizeInsightRecord, toInsightName } from './normalizeInsightRecord'
import { normalizeOptionalDashboardConfig } from './optionalConfigs'

/** As it will be in the file, which has no place for NaN. */
const deepClone = <T>(value: T): T => JSON.parse(JSON.stringify(value))

/** The record that a save stores, made of the request alone. Throws when no later read would find it. */
export const buildInsightRecord = (
  id: string,
  input: InsightRecordInput,
  stored: InsightRecord | undefined,
  now = new Date().toISOString(),
): InsightRecord => {
  // The JSON round trip turns NaN into null and leaves no object shared with the caller, who may
  // go on changing the input.
  const request = deepClone(input)
  // Members are named one by one, so a member of the request that isn't listed here is not stored.
  // On a first save both times equal now.
  const record = withoutAbsent<InsightRecord>({
    id,
    schemaVersion: 1,
    connectionId: request.connectionId,
    name: toInsightName(request.name),
    description: request.description,
    visualType: request.visualType,
    source: request.source,
    encoding: normalizeEncoding(request.encoding),
    filters: normalizeFilters(request.filters),
    mapConfig: request.mapConfig,
    ...completeVisualConfigs(request),
    dashboardConfig: normalizeOptionalDashboardConfig(request.dashboardConfig),
    background: request.background === undefined ? undefined : normalizeBackgroundConfig(request.background),
    tiles: normalizeTiles(request.tiles),
    fieldOverrides: request.fieldOverrides,
    createdAt: stored?.createdAt ?? now,
    updatedAt: now,
  })
  // The normalized result serves as a test alone; the record is returned as built above.
  if (!normalizeInsightRecord(record)) {
    throw new Error(
      'An insight is saved with its connection, its kind of visual and its data source: one is missing.',
    )
  }
  return record
}
