/*
 * Reads stored lists of perspectives and metrics, whose shape is unknown, into typed records. Both
 * readers run through readById, which passes them each entry with its position and takes null as a
 * rejection.
 */
import { isRecord } from '@/shared/isRecord'
import { booleanOr, isStored, oneOf, trimmed, withoutAbsent } from '@/shared/storedValues'
import { normalizeThresholds } from './normalizeThresholds'
import type { ScorecardPerspective } from './scorecardConfig'
import { type ScorecardMetric, VALID_POLARITIES } from './scorecardMetric'

export const ACCENT_COUNT = 8

/** Undefined when there is no list. Names and colours that are missing follow from the stored position. */
export const normalizePerspectives = (list: unknown): ScorecardPerspective[] | undefined =>
  readById(list, (entry, position) => {
    if (!isStored<ScorecardPerspective>(entry)) return null
    const { accentSlot = position, collapsed } = entry
    // The default above covers undefined only; null or 1.5 falls back to the position here.
    const slot = Number.isInteger(accentSlot) ? accentSlot : position
    // The remainder is taken twice because % keeps the sign: -1 gives -1, then 7 after adding 8.
    return withoutAbsent({
      id: trimmed(entry.id),
      name: trimmed(entry.name) || `Perspective ${position + 1}`,
      description: trimmed(entry.description) || undefined,
      weight: readWeight(entry.weight) ?? 1,
      accentSlot: ((slot % ACCENT_COUNT) + ACCENT_COUNT) % ACCENT_COUNT,
      collapsed: typeof collapsed === 'boolean' ? collapsed : undefined,
    })
  })

export const normalizeMetrics = (list: unknown): ScorecardMetric[] | undefined =>
  readById(list, (entry, position) => {
    if (!isStored<ScorecardMetric>(entry)) return null
    // Members left in others pass through as stored. They are spread first, so the checked values
    // below win.
    const { actualSource, targetBinding, thresholds, ...others } = entry
    if (!isRecord(actualSource)) return null
    return {
      ...others,
      id: trimmed(entry.id),
      name: trimmed(entry.name) || `Metric ${position + 1}`,
      weight: readWeight(entry.weight) ?? 1,
      enabled: booleanOr(entry.enabled, true),
      polarity: oneOf(VALID_POLARITIES, entry.polarity, 'higher_better'),
      actualSource,
      targetBinding: isRecord(targetBinding) ? targetBinding : { kind: 'none' },
      ...(thresholds && { thresholds: normalizeThresholds(thresholds) }),
    }
  })

/**
 * Undefined leaves the choice to the caller: metrics and perspectives take 1, a row override
 * leaves the weight out.
 */
export const readWeight = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? Math.max(0, value) : undefined

/** Entries without an id are dropped, and so are later ones with the id of an earlier one. */
const readById = <T extends { id: string }>(
  list: unknown,
  read: (entry: unknown, position: number) => T | null,
): T[] | undefined => {
  if (!Array.isArray(list)) return undefined
  const byId = new Map<string, T>()
  for (const [position, entry] of list.entries()) {
    const record = read(entry, position)
    // Ids arrive here trimmed, so " b" and "b" are the same. Without the test, set would replace
    // the earlier record.
    if (record?.id && !byId.has(record.id)) byId.set(record.id, record)
  }
  // A Map keeps the order of insertion, even for ids that look like numbers.
  return [...byId.values()]
}
