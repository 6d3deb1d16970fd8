import { band, executiveBands, makeDashboardInsight, rootCauseBands } from '@/backend/samples/kit/dashboards'
import {
  asDollars,
  asNumber,
  asPercent,
  averageOf,
  eachOf,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeKpiInsight,
  savedQuerySource,
  shelfOf,
  sumOf,
  tableSource,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import { fromCell, fromRows, IN_PERCENT, makeScorecardInsight } from '@/backend/samples/kit/scorecards'
import { MKTG_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { MARKETING_WORKBOOK } from './workbook'

const id = itemIdsOf(MKTG_SLUG).insight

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

const delivery = tableSource('DailyPerformance')
const attribution = savedQuerySource(queries['attribution-decomp'])
const revenue = sumOf('AttributedRevenue', 'Attributed Revenue', asDollars())
const spend = sumOf('Spend', 'Media Spend', asDollars())

const kpis = [
  makeKpiInsight({
    id: id('kpi-revenue'),
    name: 'Attributed Revenue',
    description: 'Total attributed marketing revenue across all paid, partner, and owned channels.',
    source: delivery,
    measure: revenue,
    trendDateField: 'PerfDate',
  }),
  makeKpiInsight({
    id: id('kpi-conversions'),
    name: 'Total Conversions',
    description: 'Total attributed conversions across all active paid, partner, and lifecycle channels.',
    source: attribution,
    measure: sumOf('Conversions', 'Total Conversions', asNumber()),
    trendDateField: 'PerfDate',
  }),
  makeKpiInsight({
    id: id('kpi-spend'),
    name: 'Total Media Spend',
    description: 'Total multi-channel advertising spend invested across all active ad sets.',
    source: delivery,
    measure: spend,
    trendDateField: 'PerfDate',
  }),
]

const tree = makeDecompInsight({
  id: id('decomp-revenue'),
  name: 'Attributed Revenue Root-Cause',
  description:
    '2-level Smart-Split Decomposition Tree analyzing Attributed Revenue across Channel, CampaignType, Region, Device, and CreativeFormat.',
  source: attribution,
  measure: revenue,
  explainByFields: ['Channel', 'CampaignType', 'Region', 'Device', 'CreativeFormat'],
  smartSplitField: 'CampaignType',
})

const calendar = makeCalendarInsight({
  id: id('calendar-conversions'),
  name: 'Daily Conversions',
  description: 'Daily conversion heatmap across 2024–2026 revealing launch spikes and Q4 promo waves.',
  source: delivery,
  dateField: 'PerfDate',
  measure: sumOf('Conversions', 'Conversions', asNumber()),
})

const campaigns = makeChartInsight({
  id: id('scatter-campaigns'),
  name: 'Spend vs. Revenue by Campaign',
  description:
    'Campaign efficiency scatter comparing Media Spend against Attributed Revenue colored by Channel.',
  visualType: 'scatter',
  source: savedQuerySource(queries['campaign-scatter']),
  encoding: {
    x: { field: 'Spend', format: asDollars() },
    y: [eachOf('AttributedRevenue', 'Attributed Revenue', asDollars())],
    color: { field: 'Channel' },
    size: { field: 'Conversions' },
    tooltip: shelfOf('CampaignName', 'ROAS'),
    showLegend: true,
    colorConfig: CHANNEL_COLORS,
  },
})

const channelRoas = makeChartInsight({
  id: id('col-roas'),
  name: 'ROAS by Channel',
  description: 'Return on Ad Spend (ROAS) comparison across marketing acquisition channels.',
  visualType: 'bar',
  source: savedQuerySource(queries['channel-roas']),
  encoding: {
    x: { field: 'Channel' },
    y: [averageOf('ROAS', 'ROAS (x)', asNumber(2))],
    sortBy: { target: 'y', direction: 'desc' },
    showLegend: false,
    showDataLabels: true,
  },
})

const budgetMix = makeChartInsight({
  id: id('pie-budget'),
  name: 'Budget Mix by Channel',
  description: 'Share of total media spend invested across each marketing channel.',
  visualType: 'pie',
  source: attribution,
  encoding: { x: { field: 'Channel' }, y: [spend], showLegend: true, colorConfig: CHANNEL_COLORS },
})

const monthly = (field: string) => ({
  ...fromRows(field, 'AVG', 'MonthDate'),
  ...savedQuerySource(queries['scorecard-kpis']),
})

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'Attribution & Media Efficiency Scorecard',
  description:
    'Executive Balanced Scorecard tracking Attributed Revenue, Blended ROAS, CPA, Conversion Rate, Paid/Owned Mix Band, and Planned Media Mix ROAS with 1-click drilldowns.',
  source: delivery,
  periodLabel: 'Omnichannel Media · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-mktg-roas',
      name: 'Attribution & ROAS',
      description: 'Attributed revenue scale and blended return on ad spend',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-mktg-attributed-rev',
          name: 'Attributed Revenue',
          owner: 'Elena Vance',
          note: 'Paid Search & Lifecycle Email retargeting waves surpass revenue plan.',
          weight: 2,
          actual: fromRows('AttributedRevenue', 'SUM', 'PerfDate'),
          target: 11_200_000,
          format: asDollars(),
          drillTo: tree,
        },
        {
          id: 'sc-mktg-blended-roas',
          name: 'Blended ROAS',
          owner: 'Marcus Chen',
          note: 'High-intent Search & Affiliate efficiency hold portfolio ROAS above 5.0x.',
          weight: 1.5,
          actual: monthly('BlendedROAS'),
          target: 4.8,
          format: asNumber(2),
          unitSuffix: 'x',
          drillTo: channelRoas,
        },
      ],
    },
    {
      id: 'persp-mktg-efficiency',
      name: 'Acquisition Efficiency',
      description: 'Cost per acquisition containment and click-to-conversion funnel yield',
      weight: 1.5,
      accentSlot: 3,
      metrics: [
        {
          id: 'sc-mktg-cpa',
          name: 'Cost per Acquisition (CPA)',
          owner: 'Hannah Brooks',
          note: 'Lower is better — Programmatic Display & Paid Social costs nudging CPA above $42.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: monthly('CPA'),
          target: 42,
          format: asDollars(2),
          drillTo: campaigns,
        },
        {
          id: 'sc-mktg-cvr',
          name: 'Click-to-Conversion Rate',
          owner: 'Priya Patel',
          note: 'Desktop landing page tests keep click conversion cleanly ahead of 2.75%.',
          weight: 1,
          actual: monthly('ConversionRatePct'),
          target: 2.75,
          format: asPercent(2),
          unitSuffix: '%',
          drillTo: calendar,
        },
      ],
    },
    {
      id: 'persp-mktg-mix',
      name: 'Channel Mix & Media Plan',
      description: 'Paid vs. owned/partner mix resilience and quarterly media model ROAS',
      weight: 1.5,
      accentSlot: 2,
      metrics: [
        {
          id: 'sc-mktg-paid-mix',
          name: 'Paid / Owned Revenue Mix (Band)',
          owner: 'Liam OConnor',
          note: 'Target band 65%–78% paid revenue ensures Partner & Lifecycle buffer CPC spikes.',
          weight: 1.5,
          actual: monthly('PaidRevMixPct'),
          target: { value: 72, bandMin: 65, bandMax: 78 },
          ...IN_PERCENT,
          drillTo: budgetMix,
        },
        {
          id: 'sc-mktg-planned-roas',
          name: 'Planned Media Mix ROAS',
          owner: 'Sofia Lindqvist',
          note: 'Linked live to Media Mix Planner cell F4 — rebalance channel shares to test.',
          weight: 1.5,
          actual: fromCell(MARKETING_WORKBOOK, 'F4'),
          target: 4.5,
          format: asNumber(2),
          unitSuffix: 'x',
          drillTo: MARKETING_WORKBOOK,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'AttributionHub Executive Dashboard',
  description:
    'Animated attribution command center pairing sparkline KPIs, 6-metric Marketing Scorecard, Channel ROAS, 52-week Conversion Calendar, Campaign Scatter, and Budget Mix.',
  bands: [
    ...executiveBands(kpis, [scorecard, channelRoas], calendar),
    band(348, { insight: campaigns, colSpan: 7 }, { insight: budgetMix, colSpan: 5 }),
  ],
})

const deepDive = makeDashboardInsight({
  id: id('deepdive-dashboard'),
  name: 'AttributionHub Root-Cause & ROAS Deep-Dive',
  description:
    'Analytical attribution board showcasing full-width 2-level Smart-Split Revenue Decomp Tree, Campaign Spend vs. Revenue Scatter, Hero Marketing Scorecard, and Channel ROAS.',
  bands: [...rootCauseBands(tree, campaigns, scorecard), band(276, channelRoas)],
})

export const MARKETING_INSIGHTS = [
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
