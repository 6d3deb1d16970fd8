/*
 * Reads the field bindings and the per-metric adjustments of a scorecard fed by a single query.
 * Both exported readers return undefined when nothing usable is left. Members with a rule are
 * taken out and checked; the others pass through as stored.
 */
import { isRecord } from '@/shared/isRecord'
import { isStored } from '@/shared/storedValues'
import { readWeight } from './normalizeMetrics'
import { normalizeThresholds } from './normalizeThresholds'
import { VALID_POLARITIES } from './scorecardMetric'
import {
  type ScorecardRowOverride,
  type ScorecardSingleQueryBindings,
  VALID_ROLLUPS,
} from './scorecardSingleQuery'

export const normalizeSingleQueryBindings = (value: unknown): ScorecardSingleQueryBindings | undefined => {
  if (!isStored<ScorecardSingleQueryBindings>(value)) return undefined
  const { metricField, actualField, periodRollup: storedRollup, ...others } = value
  if (typeof metricField !== 'string' || typeof actualField !== 'string') return undefined
  // Finding the value in the list also gives it the narrow type; an unknown rollup becomes
  // undefined and adds no key.
  const periodRollup = VALID_ROLLUPS.find((known) => known === storedRollup)
  return { metricField, actualField, ...others, ...(periodRollup && { periodRollup }) }
}

/** By the name of the metric. Undefined when none is left. */
export const normalizeRowOverrides = (value: unknown): Record<string, ScorecardRowOverride> | undefined => {
  // Entries that are no stored record, such as a plain text, vanish here without affecting their
  // neighbours.
  const overrides = Object.entries(isRecord(value) ? value : {}).flatMap(([name, override]) =>
    isStored<ScorecardRowOverride>(override) ? [[name, normalizeRowOverride(override)] as const] : [],
  )
  return overrides.length > 0 ? Object.fromEntries(overrides) : undefined
}

const normalizeRowOverride = (override: ScorecardRowOverride): ScorecardRowOverride => {
  const { polarity: storedPolarity, weight: storedWeight, thresholds, ...others } = override
  const polarity = VALID_POLARITIES.find((known) => known === storedPolarity)
  // Negative numbers come back as 0, which is kept; undefined means no usable number.
  const weight = readWeight(storedWeight)
  return {
    ...others,
    ...(polarity && { polarity }),
    ...(weight !== undefined && { weight }),
    ...(thresholds && { thresholds: normalizeThresholds(thresholds) }),
  }
}
