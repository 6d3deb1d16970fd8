import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { ID_LIKE_RE } from '@/shared/insights/recognition/fieldNames'
import type { ScorecardSingleQueryBindings } from '@/shared/insights/scorecard/scorecardSingleQuery'
import { withoutAbsent } from '@/shared/storedValues'

const METRIC_COL_RE = /(^metric|kpi|measure|indicator|objective|goal_name)/i
const ACTUAL_COL_RE = /(^actual|actual_|_actual$|current_val|achieved|value$|^result$)/i
const TARGET_COL_RE = /(target|goal|budget|plan|benchmark|quota|threshold)/i
const PRIOR_COL_RE = /(prior|previous|prev|baseline|_ly$|^ly_)/i
const GROUP_COL_RE = /(perspective|pillar|category|department|group|domain)/i
const OWNER_COL_RE = /(owner|lead|manager|assignee|sponsor)/i
const NOTE_COL_RE = /(^note|notes$|comment|commentary|status_note|remarks)/i
const UNIT_COL_RE = /(^unit|unit_suffix|format_hint)/i
const POLARITY_COL_RE = /(polarity|goal_direction|direction)/i
const WEIGHT_COL_RE = /(^weight$|metric_weight)/i
const BAND_MIN_COL_RE = /(band_?min|target_?min|lower_?bound)/i
const BAND_MAX_COL_RE = /(band_?max|target_?max|upper_?bound)/i
const TITLE_COL_RE = /name|title|label|category/i

/** All that is read of a field here. */
type Column = Pick<ClassifiedField, 'name' | 'kind'>

/** A dataset that names metrics with their actual and target values. */
export const isCanonicalScorecardDataset = (classifiedFields: Column[]): boolean => {
  const has = (kind: Column['kind'], pattern: RegExp) =>
    classifiedFields.some((field) => field.kind === kind && pattern.test(field.name))
  return has('dimension', METRIC_COL_RE) && has('measure', ACTUAL_COL_RE) && has('measure', TARGET_COL_RE)
}

/** The first name that matches, unless it has another role already. */
const find = (names: string[], pattern: RegExp, ...taken: (string | undefined)[]): string | undefined =>
  names.find((name) => pattern.test(name) && !taken.includes(name))

const findActual = (measures: string[]): string | undefined =>
  find(measures, ACTUAL_COL_RE) ??
  measures.find((name) => ![TARGET_COL_RE, PRIOR_COL_RE, WEIGHT_COL_RE].some((role) => role.test(name))) ??
  measures[0]

/** Which column plays which part in a scorecard; null without one for the metric and one for its value. */
export const autoDetectScorecardBindings = (
  classifiedFields: Column[],
): ScorecardSingleQueryBindings | null => {
  const namesOf = (...kinds: Column['kind'][]) =>
    classifiedFields.filter(({ kind }) => kinds.includes(kind)).map(({ name }) => name)
  const dimensions = namesOf('dimension', 'geo')
  const measures = namesOf('measure')
  const [dateField] = namesOf('date')

  // A key would make a metric of each row.
  const metricField =
    find(dimensions, METRIC_COL_RE) ??
    find(dimensions, TITLE_COL_RE) ??
    dimensions.find((name) => !ID_LIKE_RE.test(name)) ??
    dimensions[0]
  const actualField = findActual(measures)
  if (metricField === undefined || actualField === undefined) return null

  const bounds = measures.filter((name) => BAND_MIN_COL_RE.test(name) || BAND_MAX_COL_RE.test(name))
  const targetField = find(measures, TARGET_COL_RE, actualField, ...bounds)
  const groupField = find(dimensions, GROUP_COL_RE, metricField)
  return withoutAbsent<ScorecardSingleQueryBindings>({
    metricField,
    actualField,
    targetField,
    priorField: find(measures, PRIOR_COL_RE, actualField, targetField),
    groupField,
    dateField,
    ownerField: find(dimensions, OWNER_COL_RE, metricField, groupField),
    noteField: find(dimensions, NOTE_COL_RE, metricField),
    unitField: find(dimensions, UNIT_COL_RE),
    polarityField: find(dimensions, POLARITY_COL_RE),
    weightField: find(measures, WEIGHT_COL_RE),
    bandMinField: find(measures, BAND_MIN_COL_RE),
    bandMaxField: find(measures, BAND_MAX_COL_RE),
    periodRollup: dateField === undefined ? 'sum_all' : 'latest_period',
    actualAggregation: 'SUM',
    sparklineGranularity: 'month',
  })
}
