/*
 * Defines the insights of the insurance pack: KPI cards, charts, a scorecard and two dashboards.
 * The charts read either a table or a saved query. The scorecard then points its metrics at those
 * charts and at the worksheet, and the dashboards arrange the finished items in bands. As items
 * refer to each other by constant, each must be declared above its first use.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, asPercent, averageOf, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { SHIELDPOINT_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

/**
 * Binds the pack's slug once, so each item below gives only its short id, which has to be unique
 * within the pack.
 */
const make = insightsOf(SHIELDPOINT_SLUG)

/**
 * Sums claims of every status: denied ones add 0, open and reviewed ones their partial payout.
 */
const kpiPaid = make.kpi('kpi-paid', {
  name: 'Claims Paid since 2024',
  description: 'Cumulative paid indemnity across all policy lines.',
  source: 'Claims',
  measure: sumOf('PayoutAmount', 'Claims Paid since 2024', asDollars()),
  trendDateField: 'FiledDate',
})

/**
 * Has no trend date, unlike the two claim cards, so it stands as one total over all policies.
 */
const kpiPremiums = make.kpi('kpi-premiums', {
  name: 'Premiums per Year',
  description: 'Total written annual premium across all 860 policies, lapsed ones included.',
  source: 'Policies',
  measure: sumOf('AnnualPremium', 'Premiums per Year', asDollars()),
})

/**
 * Counts rows whatever their status, so denied claims are included here although they add nothing
 * to the paid sum.
 */
const kpiClaimCount = make.kpi('kpi-claim-count', {
  name: 'Claims Filed since 2024',
  description: 'All claims filed across US regions and storm corridors.',
  source: 'Claims',
  measure: rowCountOf('ClaimID', 'Claims Filed'),
  trendDateField: 'FiledDate',
})

/**
 * The split field is one of the explaining fields, and all five must be columns of the saved
 * query. ChannelTier belongs to the agent and not to the claim, so the Claims table alone would
 * not do as a source.
 */
const tree = make.tree('decomp-severity', {
  name: 'Claims Severity Root-Cause Explorer',
  description: 'Isolates payouts by policy line, cause of loss, region, severity band and sales channel.',
  source: queries['severity-decomp'],
  measure: sumOf('PayoutAmount', 'Claims Paid', asDollars()),
  explainByFields: ['PolicyLine', 'CauseOfLoss', 'Region', 'SeverityBand', 'ChannelTier'],
  smartSplitField: 'CauseOfLoss',
})

/**
 * A day's value is the money paid on claims filed that day, not their number, so one catastrophic
 * claim can outweigh many minor ones.
 */
const calendar = make.calendar('calendar-filed', {
  name: 'Daily Filed Claims',
  description: 'Daily claims intake from 2024 to 2026, with its hurricane, hail and winter storm surges.',
  source: 'Claims',
  dateField: 'FiledDate',
  measure: sumOf('PayoutAmount', 'Payouts', asDollars()),
})

/**
 * The shared map preset is spread first, so that the mode and the coordinate fields given after it
 * win. The points are the jittered places of the incidents, not the addresses of the holders.
 */
const heatmap = make.map('map-heatmap', {
  name: 'US Claim Density Heatmap',
  description: 'Concentration of claim payouts across US catastrophe corridors.',
  source: queries['heatmap-points'],
  y: [sumOf('PayoutAmount', 'Claims Payout', asDollars())],
  tooltip: ['PolicyLine', 'CauseOfLoss', 'State'],
  mapConfig: {
    ...US_STATE_CHOROPLETH,
    mode: 'heatmap',
    latField: 'IncidentLat',
    lonField: 'IncidentLon',
    heatmapRadiusPx: 24,
  },
})

/**
 * Averages the ratio because percentages don't add up: 50 and 70 should show as 60, not 120. The
 * sort index 0 refers to the only measure in `y`.
 */
const lossRatios = make.chart('col-lossratio', {
  name: 'Loss Ratio by Policy Line',
  description: 'The actuarial loss ratio of each line: claims paid over earned premium, in percent.',
  visualType: 'bar',
  source: queries['loss-ratio'],
  x: 'PolicyLine',
  y: [averageOf('LossRatioPct', 'Loss Ratio %', asPercent())],
  sortBy: { target: 'y', measureIndex: 0, direction: 'desc' },
})

/**
 * The query delivers payouts already summed. Summing them again stays correct, because partial
 * sums add up to the whole.
 */
const pivot = make.pivot('pivot-severity', {
  name: 'Policy Line × Cause of Loss Pivot',
  description: 'Cross-tab of total payout by policy line and cause of loss.',
  source: queries['line-cause-pivot'],
  measure: sumOf('TotalPayout', 'Total Payout', asDollars()),
  rowFields: ['PolicyLine'],
  columnFields: ['CauseOfLoss'],
})

/**
 * Gives the fields that the two monthly metrics share, to be spread into each of them. AVG runs
 * over the query's rows, so a row of 50 and one of 70 give 60, however many claims stand behind
 * each.
 */
const monthlyPercent = (field: string) => ({
  actual: fromOther(queries['underwriting-kpis'], field, 'AVG', 'MonthDate'),
  ...IN_PERCENT,
})

/**
 * Metrics draw on three kinds of source: `fromRows` reads the scorecard's own Claims, `fromOther`
 * names another table or query, and `fromCell` reads the worksheet. `atMost` marks a metric where
 * lower is better, a plain number one to reach, and the band accepts 50 to 65 around 58. Targets
 * must use the unit of their source: 62 is in percent, while 0.95 is a fraction like cell F4. That
 * address is fixed, so moving the summary in the worksheet means changing it here. The notes are
 * fixed text too and don't follow the data.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Underwriting & Claims Scorecard',
  description:
    'Executive scorecard uniting annual premiums, the loss ratio, average claim severity, settlement days, the auto and property mix band and the live combined ratio of the worksheet.',
  source: 'Claims',
  periodLabel: 'P&C Portfolio · FY 2024–2026',
  perspectives: {
    'persp-shield-underwriting': {
      name: 'Underwriting & Premiums',
      description: 'Written premium scale and loss ratio discipline',
      weight: 2,
      metrics: {
        'sc-shield-total-premiums': {
          name: 'Premiums per Year',
          owner: 'Joanna Caldwell',
          note: 'Commercial property brings nearly half of the written premium.',
          weight: 2,
          actual: fromOther('Policies', 'AnnualPremium', 'SUM'),
          target: 7_200_000,
          format: asDollars(),
          drillTo: lossRatios,
        },
        'sc-shield-loss-ratio': {
          name: 'Monthly Incurred Loss Ratio',
          owner: 'Malcolm Ibarra',
          note: 'Lower is better — more claims were filed in 2026, most of all in the storm-exposed South.',
          weight: 2,
          ...monthlyPercent('MonthlyLossRatioPct'),
          target: { atMost: 62 },
          drillTo: lossRatios,
        },
      },
    },
    'persp-shield-claims': {
      name: 'Claims Severity & Cycle',
      description: 'Containment of indemnity severity and speed of settlement',
      weight: 2,
      accentSlot: 3,
      metrics: {
        'sc-shield-avg-severity': {
          name: 'Avg Claim Severity',
          owner: 'Farah Ellison',
          note: 'Lower is better — wind and hail catastrophe clusters are the largest source of severity variance.',
          weight: 1.5,
          actual: fromRows('PayoutAmount', 'AVG', 'FiledDate'),
          target: { atMost: 5400 },
          format: asDollars(),
          drillTo: tree,
        },
        'sc-shield-settlement-days': {
          name: 'Claims Settlement Days',
          owner: 'Derek Navarro',
          note: 'Lower is better — fast-track desk adjusting shortens the cycle of minor and moderate claims.',
          weight: 1.5,
          actual: fromOther('ClaimAdjustments', 'SettlementDays', 'AVG', 'AdjustedDate'),
          target: { atMost: 22 },
          ...measuredIn('days', asNumber(1)),
          drillTo: calendar,
        },
      },
    },
    'persp-shield-actuarial': {
      name: 'Line Mix & Combined Ratio',
      description: 'A balanced personal-lines mix and modeled underwriting profitability',
      weight: 1.5,
      metrics: {
        'sc-shield-auto-prop-mix': {
          name: 'Auto & Property Claim Mix',
          owner: 'Tessa Harmon',
          note: 'The 50% to 65% band keeps personal and commercial lines balanced.',
          ...monthlyPercent('AutoPropertyMixPct'),
          target: { value: 58, bandMin: 50, bandMax: 65 },
          drillTo: pivot,
        },
        'sc-shield-combined-ratio': {
          name: 'Modeled Combined Ratio',
          owner: 'Victor Sato',
          note: 'Linked live to cell F4 of the reserve model — change the catastrophe load or the rate increase to test it.',
          weight: 1.5,
          actual: fromCell(workbook, 'F4'),
          target: { atMost: 0.95 },
          format: asPercent(1),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * Places the cards first, then the scorecard with the heatmap, the calendar and the loss ratios.
 * The items are passed as objects, so a change to one of them shows here without editing the
 * board.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'ShieldPoint Underwriting & Claims Board',
  description:
    'Flagship executive board: underwriting KPI cards with sparklines, the scorecard, the US catastrophe claim heatmap, the daily storm intake calendar and loss ratios by line.',
  bands: executiveBands([kpiPremiums, kpiPaid, kpiClaimCount], [scorecard, heatmap], calendar, lossRatios),
})

/**
 * Reuses the heatmap and the scorecard of the executive board. The root-cause helper returns
 * several bands, hence the spread, and the pivot gets a band to itself.
 */
const forensicsDashboard = make.dashboard('forensics-dashboard', {
  name: 'ShieldPoint Claims Severity & Forensics',
  description:
    "Deep-dive claims board: a two-level smart-split severity decomposition, the US catastrophe density heatmap, the scorecard's health ring and a full-width line by cause pivot.",
  bands: [...rootCauseBands(tree, heatmap, scorecard), band(348, pivot)],
})

/**
 * An item made above but left out of this list is not exported. The dashboards come last, after
 * the items that they show.
 */
export const insights = [
  kpiPaid,
  kpiPremiums,
  kpiClaimCount,
  scorecard,
  tree,
  calendar,
  heatmap,
  lossRatios,
  pivot,
  dashboard,
  forensicsDashboard,
]
