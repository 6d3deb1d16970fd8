/*
 * Turns an evaluated scorecard into two tables with one row for each metric, in the order of the
 * flat metrics. The summary table holds formatted texts for reading and ends with a row on the
 * overall health. The flat dataset holds typed values for further calculation and has more
 * columns, such as weight, polarity and band limits. Both take their comment from the same
 * function, so errors, gaps and notes are worded alike.
 */
import type { CellValue } from '@/shared/data/cellValue'
import { computedTable, twoDecimals } from '@/shared/exports/computedTable'
import type { ExportSummaryTable, FlatExportDataset } from '@/shared/exports/insightExport'
import {
  formatMetricTarget,
  formatScorecardExportNumber,
  formatSignedPct,
  nameMetricStatus,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type {
  ScorecardMetricResult,
  ScorecardResult,
} from '@/shared/insights/engine/scorecard/scorecardResult'
import { describeGaps, STATUSES } from '@/shared/insights/engine/scorecard/statusTexts'
import { formatExportPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { MISSING_NUMBER } from '@/shared/insights/numbers/numberFormats'

/** An error replaces the note. Gaps in the data are listed before the note. */
const commentOn = (metric: ScorecardMetricResult): string | undefined => {
  // Empty parts are filtered out first, so no separator is left dangling: "First 2 rows" and
  // "Late" become "First 2 rows · Late". If nothing remains, the empty text becomes undefined and
  // counts as no comment.
  const { error, note } = metric
  return error ? `Error: ${error}` : [describeGaps(metric), note].filter(Boolean).join(' · ') || undefined
}

/**
 * Returns nine cells that must stay in the order of the summary table's headers, as they are
 * matched by position. The coverage stands under Metric, the score under Actual, and the period
 * with the breakdown under Commentary.
 */
const describeHealth = (result: ScorecardResult): string[] => {
  const { healthScore0to100: score, statusCounts: counts, periodLabel } = result
  // Metrics without a target or with an error aren't in the breakdown, so its counts can add up to
  // less than the total number of metrics.
  const breakdown = (['exceeded', 'on_track', 'at_risk', 'off_track'] as const)
    .map((status) => `${counts[STATUSES[status].counted]} ${STATUSES[status].label}`)
    .join(' · ')
  // A score of 80 is written as "80.0 / 100". A null score gives a dash, whereas a score of zero
  // is still written as a number.
  return [
    'Composite Health',
    `${result.scoredMetricCount} of ${result.totalMetrics} KPIs scored`,
    score === null ? MISSING_NUMBER : `${score.toFixed(1)} / 100`,
    '100.0',
    formatExportPercentage(score),
    MISSING_NUMBER,
    STATUSES[result.healthStatus].label,
    MISSING_NUMBER,
    periodLabel ? `${periodLabel} (${breakdown})` : breakdown,
  ]
}

/**
 * Cells are matched to headers by position, so a new column needs a change in the headers, the row
 * and describeHealth. Owners and comments that are blank after trimming become a dash.
 */
export const buildScorecardSummaryTable = (result: ScorecardResult): ExportSummaryTable => ({
  headers: [
    'Perspective',
    'Metric',
    'Actual',
    'Target',
    'Attainment',
    'vs Prior',
    'Status',
    'Owner',
    'Commentary',
  ],
  rows: result.flatMetrics.map((metric) => [
    metric.perspectiveName,
    metric.name,
    formatScorecardExportNumber(metric.actual, metric.format, metric.unitSuffix),
    formatMetricTarget(metric),
    formatExportPercentage(metric.attainmentPct),
    formatSignedPct(metric.deltaVsPriorPct),
    nameMetricStatus(metric),
    metric.owner?.trim() || MISSING_NUMBER,
    commentOn(metric)?.trim() || MISSING_NUMBER,
  ]),
  totalsRow: describeHealth(result),
})

type Column = [
  name: string,
  dataType: 'TEXT' | 'REAL',
  nullable: boolean,
  read: (metric: ScorecardMetricResult) => CellValue | undefined,
]

/**
 * The description and the reader of a column share one entry, so the dataset's columns and cells
 * can't get out of step. Actual, target, band and prior are passed on as they are, while deltas,
 * percentages and scores are rounded to two decimals. ComparedWithPrior stays null without a
 * delta. Otherwise it falls back to the actual just for null or undefined, so a compared value of
 * 0 is kept.
 */
const COLUMNS: Column[] = [
  ['Perspective', 'TEXT', false, (metric) => metric.perspectiveName],
  ['Metric', 'TEXT', false, (metric) => metric.name],
  ['Actual', 'REAL', true, (metric) => metric.actual],
  ['Target', 'REAL', true, (metric) => metric.target],
  ['BandMin', 'REAL', true, (metric) => metric.bandMin],
  ['BandMax', 'REAL', true, (metric) => metric.bandMax],
  ['Prior', 'REAL', true, (metric) => metric.prior],
  [
    'ComparedWithPrior',
    'REAL',
    true,
    ({ deltaVsPrior, comparedWithPrior, actual }) =>
      deltaVsPrior === null ? null : (comparedWithPrior ?? actual),
  ],
  ['DeltaVsTarget', 'REAL', true, (metric) => twoDecimals(metric.deltaVsTarget)],
  ['DeltaVsTargetPct', 'REAL', true, (metric) => twoDecimals(metric.deltaVsTargetPct)],
  ['DeltaVsPrior', 'REAL', true, (metric) => twoDecimals(metric.deltaVsPrior)],
  ['DeltaVsPriorPct', 'REAL', true, (metric) => twoDecimals(metric.deltaVsPriorPct)],
  ['AttainmentPct', 'REAL', true, (metric) => twoDecimals(metric.attainmentPct)],
  ['Score0to100', 'REAL', true, (metric) => twoDecimals(metric.score0to100)],
  ['Status', 'TEXT', false, (metric) => metric.status],
  ['Polarity', 'TEXT', false, (metric) => metric.polarity],
  ['Weight', 'REAL', false, (metric) => metric.weight],
  ['Owner', 'TEXT', true, (metric) => metric.owner],
  ['Note', 'TEXT', true, commentOn],
]

/** One typed row for each metric. */
export const buildScorecardFlatExportDataset = ({ flatMetrics }: ScorecardResult): FlatExportDataset =>
  computedTable(
    COLUMNS.map(([name, dataType, nullable]) => ({ name, dataType, nullable })),
    flatMetrics.map((metric) => COLUMNS.map(([, , , read]) => read(metric))),
  )
