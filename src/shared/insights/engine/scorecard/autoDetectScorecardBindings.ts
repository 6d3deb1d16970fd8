import { describeColumn } from '@/shared/columns/describeColumn'
import { readNameWords } from '@/shared/columns/nameWords'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { tellsRowsApart } from '@/shared/insights/recognition/pickBestFields'
import type { ScorecardSingleQueryBindings } from '@/shared/insights/scorecard/scorecardSingleQuery'
import { isCreditName, isTargetName } from '@/shared/insights/scorecard/targetNames'
import { withoutAbsent } from '@/shared/storedValues'

const METRIC_COL_RE = /(^metric|kpi|measure|indicator|objective|goal_name)/i
const ACTUAL_COL_RE = /(^actual|actual_|_actual$|current_val|achieved|value$|^result$)/i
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
type Column = Pick<ClassifiedField, 'name' | 'kind' | 'meaning'>

/** It would make a metric of each row, unless its name says that it names metrics. */
const isKey = ({ name, meaning }: Column): boolean =>
  meaning.role === 'key' && !(METRIC_COL_RE.test(name) && describeColumn({ name }).role === 'group')

const nameOf = ({ name }: Column): string => name

/** A dataset that names metrics with their actual and target values. */
export const isCanonicalScorecardDataset = (classifiedFields: Column[]): boolean => {
  const has = (kind: Column['kind'], matches: (name: string) => boolean) =>
    classifiedFields.some((field) => field.kind === kind && !isKey(field) && matches(field.name))
  return (
    has('dimension', (name) => METRIC_COL_RE.test(name)) &&
    has('measure', (name) => ACTUAL_COL_RE.test(name)) &&
    has('measure', isTargetName)
  )
}

/** The first name that matches, unless it has another role already. */
const find = (names: string[], pattern: RegExp, ...taken: (string | undefined)[]): string | undefined =>
  names.find((name) => pattern.test(name) && !taken.includes(name))

const findMetric = (dimensions: Column[]): string | undefined => {
  const groups = dimensions
    .filter((field) => !tellsRowsApart(field) && field.meaning.role !== 'period')
    .map(nameOf)
  return find(dimensions.map(nameOf), METRIC_COL_RE) ?? find(groups, TITLE_COL_RE) ?? groups[0]
}

const findActual = (measures: string[]): string | undefined =>
  find(measures, ACTUAL_COL_RE) ??
  measures.find((name) => !isTargetName(name) && !PRIOR_COL_RE.test(name) && !WEIGHT_COL_RE.test(name)) ??
  measures[0]

/** "ScrapBudget" is no target for units, unless the actual is called just that. */
const isTargetOf = (actual: string, name: string): boolean => {
  if (isCreditName(actual)) return false
  const subject = readNameWords(name).filter((word) => !isTargetName(word))
  const words = readNameWords(actual)
  return ACTUAL_COL_RE.test(actual) || subject.length === 0 || subject.some((word) => words.includes(word))
}

/** Which column plays which part in a scorecard; null without one for the metric and one for its value. */
export const autoDetectScorecardBindings = (
  classifiedFields: Column[],
): ScorecardSingleQueryBindings | null => {
  const ofKind = (...kinds: Column['kind'][]) => classifiedFields.filter(({ kind }) => kinds.includes(kind))
  const groups = ofKind('dimension', 'geo').filter((field) => !isKey(field))
  const dimensions = groups.map(nameOf)
  const measures = ofKind('measure').map(nameOf)
  const dateField = ofKind('date')[0]?.name

  const metricField = findMetric(groups)
  const actualField = findActual(measures)
  if (metricField === undefined || actualField === undefined) return null

  const targetField = measures.find(
    (name) =>
      name !== actualField &&
      isTargetName(name) &&
      isTargetOf(actualField, name) &&
      !BAND_MIN_COL_RE.test(name) &&
      !BAND_MAX_COL_RE.test(name),
  )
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
    actualAggregation: classifiedFields.find(({ name }) => name === actualField)?.meaning.adds,
    sparklineGranularity: 'month',
  })
}
