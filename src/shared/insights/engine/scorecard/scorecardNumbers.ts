/*
 * Turns a scorecard metric's figures and goals into text, for the screen and for exports. The two
 * number formatters share one signature, so one goal writer serves both and needs only the
 * formatter and a prefix for upper limits. A figure that isn't a finite number becomes
 * MISSING_NUMBER, and the status name relies on that exact text to tell a metric without a goal
 * from one that has a goal but no verdict.
 */
import { formatExportNumber, formatExportPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'
import { LARGEST_FRACTION } from '@/shared/insights/numbers/numberScale'
import { writeAmount } from '@/shared/insights/numbers/writeAmount'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { MetricFigures } from './bulletGeometry'
import type { ScorecardMetricResult } from './scorecardResult'
import { STATUSES } from './statusTexts'

interface MetricUnit {
  format?: ValueFormat
  unitSuffix?: string
}

type FormatNumber = (
  value: number | null | undefined,
  format?: ValueFormat,
  unitSuffix?: string,
  compact?: boolean,
) => string

const CURRENCY_SIGNS = new Map([
  ['$', 'USD'],
  ['€', 'EUR'],
  ['£', 'GBP'],
])

/** What the text of a unit column says about its numbers. */
export const inferFormatFromUnit = (unit = ''): MetricUnit => {
  // Signs must match exactly, codes in either case: "eur" misses the signs, then matches EUR once
  // upper-cased.
  const text = unit.trim()
  const currencyCode =
    CURRENCY_SIGNS.get(text) ?? [...CURRENCY_SIGNS.values()].find((code) => code === text.toUpperCase())
  // No suffix goes with a currency, as the screen formatter would append it to the amount.
  if (currencyCode) return { format: { style: 'currency', currencyCode, decimals: 0 } }
  if (text === '%') return { format: { style: 'percent', decimals: 1 }, unitSuffix: text }
  return text ? { unitSuffix: text } : {}
}

const isFiniteNumber = (value: unknown): value is number => Number.isFinite(value)

/**
 * An explicit `isFraction` wins. Otherwise a "%" suffix means the value is a percentage already,
 * so 0.5 stays half a percent.
 */
const isFraction = (value: number, format: ValueFormat, unitSuffix?: string): boolean =>
  format.isFraction ?? (unitSuffix !== '%' && Math.abs(value) <= LARGEST_FRACTION)

const withUnit = (text: string, unit: string, closeUnits: string[]): string =>
  unit === '' || closeUnits.includes(unit) ? text + unit : `${text} ${unit}`

/** For the screen, in the user's locale. `compact` is for where room is short. */
export const formatScorecardNumber: FormatNumber = (value, format = {}, unitSuffix = '', compact = false) => {
  if (!isFiniteNumber(value)) return MISSING_NUMBER
  const text = writeAmount(value, format, { isFraction: isFraction(value, format, unitSuffix), compact })
  return format.style === 'percent' ? text : withUnit(text, unitSuffix.trim(), ['%', 'x'])
}

export const formatScorecardExportNumber: FormatNumber = (
  value,
  format = {},
  unitSuffix = '',
  compact = false,
) => {
  if (!isFiniteNumber(value)) return MISSING_NUMBER
  const text = formatExportNumber(value, format, {
    compact,
    isFraction: isFraction(value, format, unitSuffix),
  })
  // The screen formatter drops the unit for percentages only; here currencies go without it too.
  if (format.style === 'currency' || format.style === 'percent') return text
  const unit = unitSuffix.trim()
  // The pattern also matches an empty start, so "5" becomes "$5" and "-5" becomes "-$5".
  return CURRENCY_SIGNS.has(unit)
    ? text.replace(/^-?/, (sign) => sign + unit)
    : withUnit(text, unit, ['%', '°', 'x'])
}

type Goal = Omit<MetricFigures, 'actual'> & MetricUnit

const writeGoal = (goal: Goal, compact: boolean, formatNumber: FormatNumber, ceiling: string): string => {
  const { polarity, target, bandMin, bandMax, format, unitSuffix } = goal
  const write = (value: number | null) => formatNumber(value, format, unitSuffix, compact)
  // A band needs both bounds, of which 0 is a valid one. With one missing, the target is written
  // instead.
  if (polarity === 'target_band' && isFiniteNumber(bandMin) && isFiniteNumber(bandMax)) {
    // Signs are repeated on both bounds, while a word follows the upper one only, as in "5–10
    // days".
    const isSign = format?.style === 'percent' || CURRENCY_SIGNS.has(unitSuffix?.trim() ?? '')
    return `${isSign ? write(bandMin) : formatNumber(bandMin, format, '', compact)}–${write(bandMax)}`
  }
  // A missing target gets no prefix, or it would no longer equal MISSING_NUMBER.
  return polarity === 'lower_better' && isFiniteNumber(target) ? ceiling + write(target) : write(target)
}

/** A metric's target or band, for the screen. */
export const formatTargetDisplay = (metric: Goal, compact = false): string =>
  writeGoal(metric, compact, formatScorecardNumber, '≤ ')

/** The same for exports. */
export const formatMetricTarget = (metric: Goal, compact = false): string =>
  writeGoal(metric, compact, formatScorecardExportNumber, '')

/** One with a target isn't judged either where rows are missing. */
export const nameMetricStatus = (metric: ScorecardMetricResult): string =>
  metric.status === 'no_target' && formatTargetDisplay(metric) !== MISSING_NUMBER
    ? 'Not Scored'
    : STATUSES[metric.status].label

export const isInBand = ({ polarity, status }: ScorecardMetricResult): boolean =>
  polarity === 'target_band' && status === 'on_track'

export const formatSignedPct = (percent: number | null): string => formatExportPercentage(percent, true)
