/*
 * Builds the sample's charts, scorecard and dashboards on top of its tables, saved queries and
 * workbook. Single insights come first, then the scorecard that drills down to them, then the
 * dashboards that arrange them all. That order is needed: these are constants passed on as values,
 * and using one above its definition would throw when the module loads. Measures and colours that
 * several charts share are defined once, so that the charts agree.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, asPercent, averageOf, eachOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

/**
 * Binds the sample's slug once, so the calls below give only the last part of an id.
 */
const make = insightsOf(MKTG_SLUG)

/** The same in each chart, whatever its order. */
const CHANNEL_COLORS = {
  seriesColors: {
    'Paid Search': '#3B82F6',
    'Paid Social': '#EC4899',
    'LinkedIn ABM': '#14B8A6',
    'Programmatic Display': '#F59E0B',
    'Affiliate Partners': '#8B5CF6',
    'Lifecycle Email': '#84CC16',
  },
}

/**
 * Used with both `DailyPerformance` and the `attribution-decomp` query, so each of them must have
 * a column named `AttributedRevenue`.
 */
const revenue = sumOf('AttributedRevenue', 'Attributed Revenue', asDollars())
/**
 * The KPI and the budget pie share this measure, though one reads the table and the other the
 * query; both need a `Spend` column.
 */
const spend = sumOf('Spend', 'Media Spend', asDollars())

/**
 * Their order here is the order in which the dashboard receives them. Conversions are the sum of a
 * column, not a count of the rows in the `Conversions` table, which are generated separately and
 * would give another total.
 */
const kpis = [
  make.kpi('kpi-revenue', {
    name: 'Attributed Revenue',
    description: 'Total attributed marketing revenue across all paid, partner, and owned channels.',
    source: 'DailyPerformance',
    measure: revenue,
    trendDateField: 'PerfDate',
  }),
  make.kpi('kpi-conversions', {
    name: 'Total Conversions',
    description: 'Total attributed conversions across all active paid, partner, and lifecycle channels.',
    source: queries['attribution-decomp'],
    measure: sumOf('Conversions', 'Total Conversions', asNumber()),
    trendDateField: 'PerfDate',
  }),
  make.kpi('kpi-spend', {
    name: 'Total Media Spend',
    description: 'Total multi-channel advertising spend invested across all active ad sets.',
    source: 'DailyPerformance',
    measure: spend,
    trendDateField: 'PerfDate',
  }),
]

/**
 * Needs the query, because a row of `DailyPerformance` names its ad set and campaign only by id
 * and has no channel, region or device to split by. The field of the smart split is also one of
 * the `explainByFields`.
 */
const tree = make.tree('decomp-revenue', {
  name: 'Attributed Revenue Root-Cause',
  description:
    '2-level Smart-Split Decomposition Tree analyzing Attributed Revenue across Channel, CampaignType, Region, Device, and CreativeFormat.',
  source: queries['attribution-decomp'],
  measure: revenue,
  explainByFields: ['Channel', 'CampaignType', 'Region', 'Device', 'CreativeFormat'],
  smartSplitField: 'CampaignType',
})

/**
 * Reads the table directly, since a date and a sum are all it takes. The scorecard's conversion
 * rate drills down to it, so it has to stand above the scorecard.
 */
const calendar = make.calendar('calendar-conversions', {
  name: 'Daily Conversions',
  description: 'Daily conversion heatmap across 2024–2026 revealing launch spikes and Q4 promo waves.',
  source: 'DailyPerformance',
  dateField: 'PerfDate',
  measure: sumOf('Conversions', 'Conversions', asNumber()),
})

/**
 * `eachOf` leaves the revenue unaggregated, so each row of the query gives its own point. The
 * fields for colour, size and tooltip must therefore be columns of that same query.
 */
const campaigns = make.chart('scatter-campaigns', {
  name: 'Spend vs. Revenue by Campaign',
  description:
    'Campaign efficiency scatter comparing Media Spend against Attributed Revenue colored by Channel.',
  visualType: 'scatter',
  source: queries['campaign-scatter'],
  x: { field: 'Spend', format: asDollars() },
  y: [eachOf('AttributedRevenue', 'Attributed Revenue', asDollars())],
  color: 'Channel',
  size: { field: 'Conversions' },
  tooltip: ['CampaignName', 'ROAS'],
  colorConfig: CHANNEL_COLORS,
})

/**
 * Ratios are averaged because their sum would mean nothing: two rows of 4 and 6 give 5, not 10. A
 * channel with a single row simply keeps its figure.
 */
const channelRoas = make.chart('col-roas', {
  name: 'ROAS by Channel',
  description: 'Return on Ad Spend (ROAS) comparison across marketing acquisition channels.',
  visualType: 'bar',
  source: queries['channel-roas'],
  x: 'Channel',
  y: [averageOf('ROAS', 'ROAS (x)', asNumber(2))],
  sortBy: { target: 'y', direction: 'desc' },
  showDataLabels: true,
})

/**
 * Shares the colours of the scatter chart, so a channel is recognised from one to the other. A
 * channel whose name is missing from `CHANNEL_COLORS` has no colour fixed there.
 */
const budgetMix = make.chart('pie-budget', {
  name: 'Budget Mix by Channel',
  description: 'Share of total media spend invested across each marketing channel.',
  visualType: 'pie',
  source: queries['attribution-decomp'],
  x: 'Channel',
  y: [spend],
  colorConfig: CHANNEL_COLORS,
})

/**
 * Fixes the average and the date column for the monthly ratios. As averages with a date, they get
 * both a trend and a comparison with an earlier period from `historyOf`.
 */
const monthly = (field: string) => fromOther(queries['scorecard-kpis'], field, 'AVG', 'MonthDate')

/**
 * The metrics show each kind of source and target. Attributed revenue is a dated sum, so it gets a
 * trend but no comparison, and its target of 11,200,000 stands for the whole period. The cost per
 * acquisition has `atMost`, which makes lower better, and the paid mix is good between 65 and 78.
 * The planned ROAS is read from cell F4 of the model sheet, so it has no history, and moving that
 * cell in the workbook means changing the reference here.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Attribution & Media Efficiency Scorecard',
  description:
    'Executive Balanced Scorecard tracking Attributed Revenue, Blended ROAS, CPA, Conversion Rate, Paid/Owned Mix Band, and Planned Media Mix ROAS with 1-click drilldowns.',
  source: 'DailyPerformance',
  periodLabel: 'Omnichannel Media · FY 2024–2026',
  perspectives: {
    'persp-mktg-roas': {
      name: 'Attribution & ROAS',
      description: 'Attributed revenue scale and blended return on ad spend',
      weight: 2,
      metrics: {
        'sc-mktg-attributed-rev': {
          name: 'Attributed Revenue',
          owner: 'Elena Vance',
          note: 'Paid Search & Lifecycle Email retargeting waves surpass revenue plan.',
          weight: 2,
          actual: fromRows('AttributedRevenue', 'SUM', 'PerfDate'),
          target: 11_200_000,
          format: asDollars(),
          drillTo: tree,
        },
        'sc-mktg-blended-roas': {
          name: 'Blended ROAS',
          owner: 'Marcus Chen',
          note: 'High-intent Search & Affiliate efficiency hold portfolio ROAS above 5.0x.',
          weight: 1.5,
          actual: monthly('BlendedROAS'),
          target: 4.8,
          ...measuredIn('x', asNumber(2)),
          drillTo: channelRoas,
        },
      },
    },
    'persp-mktg-efficiency': {
      name: 'Acquisition Efficiency',
      description: 'Cost per acquisition containment and click-to-conversion funnel yield',
      weight: 1.5,
      accentSlot: 3,
      metrics: {
        'sc-mktg-cpa': {
          name: 'Cost per Acquisition (CPA)',
          owner: 'Hannah Brooks',
          note: 'Lower is better — Programmatic Display & Paid Social costs nudging CPA above $42.',
          weight: 1.5,
          actual: monthly('CPA'),
          target: { atMost: 42 },
          format: asDollars(2),
          drillTo: campaigns,
        },
        'sc-mktg-cvr': {
          name: 'Click-to-Conversion Rate',
          owner: 'Priya Patel',
          note: 'Desktop landing page tests keep click conversion cleanly ahead of 2.75%.',
          actual: monthly('ConversionRatePct'),
          target: 2.75,
          ...measuredIn('%', asPercent(2)),
          drillTo: calendar,
        },
      },
    },
    'persp-mktg-mix': {
      name: 'Channel Mix & Media Plan',
      description: 'Paid vs. owned/partner mix resilience and quarterly media model ROAS',
      weight: 1.5,
      metrics: {
        'sc-mktg-paid-mix': {
          name: 'Paid / Owned Revenue Mix (Band)',
          owner: 'Liam OConnor',
          note: 'Target band 65%–78% paid revenue ensures Partner & Lifecycle buffer CPC spikes.',
          weight: 1.5,
          actual: monthly('PaidRevMixPct'),
          target: { value: 72, bandMin: 65, bandMax: 78 },
          ...IN_PERCENT,
          drillTo: budgetMix,
        },
        'sc-mktg-planned-roas': {
          name: 'Planned Media Mix ROAS',
          owner: 'Sofia Lindqvist',
          note: 'Linked live to Media Mix Planner cell F4 — rebalance channel shares to test.',
          weight: 1.5,
          actual: fromCell(workbook, 'F4'),
          target: 4.5,
          ...measuredIn('x', asNumber(2)),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * The KPIs, scorecard, channel chart and calendar go through the shared executive layout. The
 * added band puts two charts side by side, with spans of 7 and 5 that make 12 columns together.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'AttributionHub Executive Dashboard',
  description:
    'Animated attribution command center pairing sparkline KPIs, 6-metric Marketing Scorecard, Channel ROAS, 52-week Conversion Calendar, Campaign Scatter, and Budget Mix.',
  bands: [
    ...executiveBands(kpis, [scorecard, channelRoas], calendar),
    band(348, { insight: campaigns, colSpan: 7 }, { insight: budgetMix, colSpan: 5 }),
  ],
})

/**
 * Uses the very same insight objects as the first dashboard, apart from the tree, which appears
 * only here. A change to a shared chart therefore shows on both.
 */
const deepDive = make.dashboard('deepdive-dashboard', {
  name: 'AttributionHub Root-Cause & ROAS Deep-Dive',
  description:
    'Analytical attribution board showcasing full-width 2-level Smart-Split Revenue Decomp Tree, Campaign Spend vs. Revenue Scatter, Hero Marketing Scorecard, and Channel ROAS.',
  bands: [...rootCauseBands(tree, campaigns, scorecard), band(276, channelRoas)],
})

/**
 * A new insight has to be added here as well as defined above. The scorecard's drill-downs hold
 * only ids and names, so leaving out one of their targets would leave them pointing to an insight
 * that is not in the list.
 */
export const insights = [
  ...kpis,
  tree,
  calendar,
  campaigns,
  channelRoas,
  budgetMix,
  scorecard,
  dashboard,
  deepDive,
]
