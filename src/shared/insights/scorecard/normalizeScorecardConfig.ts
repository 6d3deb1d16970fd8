/*
 * Builds complete scorecard settings from a stored value of unknown shape.
 * normalizeScorecardConfig reads member by member, so a bad one does not cost the others. Choices
 * and switches fall back to DEFAULT_SCORECARD_CONFIG; optional members become undefined, and
 * withoutAbsent takes them out. Nested parts have readers of their own. A member not listed in the
 * result is lost, so a new setting has to be added there as well.
 */
import { VALID_DENSITIES } from '@/shared/insights/density'
import { isRecord } from '@/shared/isRecord'
import { booleanOr, isStored, oneOf, trimmed, withoutAbsent } from '@/shared/storedValues'
import { normalizeMetrics, normalizePerspectives, readWeight } from './normalizeMetrics'
import { normalizeThresholds } from './normalizeThresholds'
import {
  type ScorecardConfig,
  VALID_LAYOUTS,
  VALID_MODES,
  VALID_SORTS,
  VALID_WEIGHTING,
} from './scorecardConfig'
import { VALID_POLARITIES } from './scorecardMetric'
import {
  type ScorecardRowOverride,
  type ScorecardSingleQueryBindings,
  VALID_ROLLUPS,
} from './scorecardSingleQuery'
import { VALID_STATUS_FILTERS } from './scorecardStatus'
import { VALID_PRESETS } from './scorecardThresholds'

const normalizeSingleQueryBindings = (value: unknown): ScorecardSingleQueryBindings | undefined => {
  if (!isStored<ScorecardSingleQueryBindings>(value)) return undefined
  // The rollup is taken out of others, so that an unknown one cannot return with the spread below.
  const { metricField, actualField, periodRollup: storedRollup, ...others } = value
  // Without both names the bindings are given up as a whole. Empty texts pass, as choices not yet
  // made.
  if (typeof metricField !== 'string' || typeof actualField !== 'string') return undefined
  const periodRollup = VALID_ROLLUPS.find((known) => known === storedRollup)
  return { metricField, actualField, ...others, ...(periodRollup && { periodRollup }) }
}

/** By the name of the metric. Undefined when none is left. */
const normalizeRowOverrides = (value: unknown): Record<string, ScorecardRowOverride> | undefined => {
  // A value that is no record counts as one without entries. flatMap removes one level of array,
  // so the pair is wrapped once more, and an empty array drops the entry.
  const overrides = Object.entries(isRecord(value) ? value : {}).flatMap(([name, override]) =>
    isStored<ScorecardRowOverride>(override) ? [[name, normalizeRowOverride(override)] as const] : [],
  )
  // fromEntries defines each name as an own key, even "__proto__", where an assignment would set
  // the prototype.
  return overrides.length > 0 ? Object.fromEntries(overrides) : undefined
}

/**
 * An override states differences only, so nothing is filled in by default: an unknown polarity or
 * an unreadable weight is left out.
 */
const normalizeRowOverride = (override: ScorecardRowOverride): ScorecardRowOverride => {
  const { polarity: storedPolarity, weight: storedWeight, thresholds, ...others } = override
  const polarity = VALID_POLARITIES.find((known) => known === storedPolarity)
  const weight = readWeight(storedWeight)
  // Weight is compared with undefined because 0 is a valid weight that a plain truth test would
  // lose.
  return {
    ...others,
    ...(polarity && { polarity }),
    ...(weight !== undefined && { weight }),
    ...(thresholds && { thresholds: normalizeThresholds(thresholds) }),
  }
}

/**
 * Has the required members only. Optional ones are absent, so reading an empty object gives
 * exactly this.
 */
export const DEFAULT_SCORECARD_CONFIG: Readonly<ScorecardConfig> = {
  mode: 'single_query',
  layoutMode: 'matrix',
  density: 'comfortable',
  thresholdPreset: 'standard',
  weightingMode: 'balanced_perspectives',
  sortBy: 'order',
  statusFilter: 'all',
  showHealthHeader: true,
  showPerspectives: true,
  showBulletGauges: true,
  showSparklines: true,
  showOwners: true,
  showNotes: true,
  showPerspectiveScores: true,
}

/** Whatever was stored, as complete settings. */
export const normalizeScorecardConfig = (raw: unknown): ScorecardConfig => {
  const stored = isStored<ScorecardConfig>(raw) ? raw : {}
  // Tested before the call below, since normalizeThresholds answers undefined with the standard
  // preset, and absent custom thresholds would then look chosen.
  const { customThresholds } = stored
  const defaults = DEFAULT_SCORECARD_CONFIG
  // The format and the builder state are passed on as stored. Their ?? turns null into undefined,
  // which stands for absent here.
  return withoutAbsent({
    mode: oneOf(VALID_MODES, stored.mode, defaults.mode),
    singleQueryBindings: normalizeSingleQueryBindings(stored.singleQueryBindings),
    polarity: VALID_POLARITIES.find((known) => known === stored.polarity),
    rowOverrides: normalizeRowOverrides(stored.rowOverrides),
    perspectives: normalizePerspectives(stored.perspectives),
    metrics: normalizeMetrics(stored.metrics),
    layoutMode: oneOf(VALID_LAYOUTS, stored.layoutMode, defaults.layoutMode),
    density: oneOf(VALID_DENSITIES, stored.density, defaults.density),
    thresholdPreset: oneOf(VALID_PRESETS, stored.thresholdPreset, defaults.thresholdPreset),
    customThresholds: customThresholds ? normalizeThresholds(customThresholds) : undefined,
    weightingMode: oneOf(VALID_WEIGHTING, stored.weightingMode, defaults.weightingMode),
    defaultFormat: stored.defaultFormat ?? undefined,
    periodLabel: trimmed(stored.periodLabel) || undefined,
    sortBy: oneOf(VALID_SORTS, stored.sortBy, defaults.sortBy),
    statusFilter: oneOf(VALID_STATUS_FILTERS, stored.statusFilter, defaults.statusFilter),
    showHealthHeader: booleanOr(stored.showHealthHeader, defaults.showHealthHeader),
    showPerspectives: booleanOr(stored.showPerspectives, defaults.showPerspectives),
    showBulletGauges: booleanOr(stored.showBulletGauges, defaults.showBulletGauges),
    showSparklines: booleanOr(stored.showSparklines, defaults.showSparklines),
    showOwners: booleanOr(stored.showOwners, defaults.showOwners),
    showNotes: booleanOr(stored.showNotes, defaults.showNotes),
    showPerspectiveScores: booleanOr(stored.showPerspectiveScores, defaults.showPerspectiveScores),
    queryBuilderState: stored.queryBuilderState ?? undefined,
  })
}
