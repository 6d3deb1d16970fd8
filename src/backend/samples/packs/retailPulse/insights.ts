import { band, executiveBands, makeDashboardInsight, rootCauseBands } from '@/backend/samples/kit/dashboards'
import {
  asDollars,
  asNumber,
  filterOn,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeGeoInsight,
  makeKpiInsight,
  makePivotInsight,
  rowCountOf,
  savedQuerySource,
  sumOf,
  tableSource,
  US_STATE_CHOROPLETH,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import { fromCell, fromRows, IN_PERCENT, makeScorecardInsight } from '@/backend/samples/kit/scorecards'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { RETAIL_WORKBOOK } from './workbook'

const id = itemIdsOf(RETAIL_SLUG).insight

const orders = tableSource('Orders')
const soldLines = savedQuerySource(queries['net-revenue-drivers'])
const netRevenue = sumOf('NetRevenue', 'Net Revenue', asDollars())
const grossMargin = sumOf('GrossMargin', 'Gross Margin', asDollars())

const notCancelled = (filterId: string) => [filterOn(filterId, 'OrderStatus', 'neq', 'Cancelled')]

const kpis = [
  makeKpiInsight({
    id: id('kpi-revenue'),
    name: 'Net Revenue',
    description: 'Total non-cancelled omnichannel net revenue across all stores and digital channels.',
    source: soldLines,
    measure: netRevenue,
    trendDateField: 'OrderDate',
  }),
  makeKpiInsight({
    id: id('kpi-orders'),
    name: 'Total Orders',
    description: 'Completed and in-flight omnichannel order count excluding cancellations.',
    source: orders,
    filters: notCancelled('flt-retail-ecommerce-kpi-orders-not-cancelled'),
    measure: rowCountOf('OrderID', 'Total Orders'),
    trendDateField: 'OrderDate',
  }),
  makeKpiInsight({
    id: id('kpi-margin'),
    name: 'Gross Margin $',
    description: 'Total omnichannel gross margin dollars generated across all non-cancelled order items.',
    source: soldLines,
    measure: grossMargin,
    trendDateField: 'OrderDate',
  }),
]

const tree = makeDecompInsight({
  id: id('decomp-revenue'),
  name: 'Net Revenue Root-Cause Explorer',
  description:
    'Interactive 2-level Smart-Split Decomposition Tree breaking down Net Revenue across Channel, Category, Region, Segment, and Brand.',
  source: soldLines,
  measure: netRevenue,
  explainByFields: ['Channel', 'Category', 'Region', 'Segment', 'Brand'],
  smartSplitField: 'Category',
})

const calendar = makeCalendarInsight({
  id: id('calendar-orders'),
  name: 'Daily Order Volume',
  description:
    'Daily omnichannel order activity highlighting weekend cadence and Black Friday / Cyber Monday surges.',
  source: orders,
  filters: notCancelled('flt-retail-ecommerce-not-cancelled'),
  dateField: 'OrderDate',
  measure: rowCountOf('OrderID', 'Orders'),
})

const stateMap = makeGeoInsight({
  id: id('map-us-revenue'),
  name: 'Revenue by US State',
  description: 'US choropleth map of omnichannel retail revenue across all 29 active states.',
  visualType: 'geo_region',
  source: savedQuerySource(queries['us-state-perf']),
  encoding: { x: { field: 'State' }, y: [sumOf('Revenue', 'State Revenue', asDollars())] },
  mapConfig: US_STATE_CHOROPLETH,
})

const trend = makeChartInsight({
  id: id('area-monthly'),
  name: 'Monthly Revenue Trend',
  description: 'Smooth multi-year monthly net revenue trajectory capturing YoY growth and Q4 holiday peaks.',
  visualType: 'area',
  source: savedQuerySource(queries['monthly-revenue']),
  encoding: { x: { field: 'Month' }, y: [netRevenue], showLegend: false, smoothLine: true },
})

const marginPivot = makePivotInsight({
  id: id('pivot-margin'),
  name: 'Category × Channel Margin',
  description:
    'Gross margin cross-tab comparing Product Categories across Web, Mobile App, In-Store, and BOPIS.',
  source: soldLines,
  rowFields: ['Category'],
  columnFields: ['Channel'],
  measure: grossMargin,
})

const orderTotals = (aggregation: 'SUM' | 'AVG') => ({
  ...fromRows('TotalAmount', aggregation, 'OrderDate'),
  filters: [{ column: 'OrderStatus', operator: 'neq', value: 'Cancelled' } as const],
})

const monthly = (field: string) => ({
  ...fromRows(field, 'AVG', 'MonthDate'),
  ...savedQuerySource(queries['scorecard-kpis']),
})

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'Omnichannel Retail Scorecard',
  description:
    'Executive Balanced Scorecard tracking Net Revenue, Gross Margin %, Avg Order Value, Return Rate, Return Cycle Band, and Q4 Holiday Profit Target with 1-click drilldowns.',
  source: orders,
  periodLabel: 'Omnichannel · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-retail-revenue',
      name: 'Revenue & Margin',
      description: 'Top-line omnichannel revenue, blended gross margin, and basket value',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-retail-net-revenue',
          name: 'Net Revenue',
          owner: 'Elena Vance',
          note: 'Web & Mobile App Q4 surges put omnichannel revenue ahead of plan.',
          weight: 2,
          actual: orderTotals('SUM'),
          target: 580_000,
          format: asDollars(),
          drillTo: tree,
        },
        {
          id: 'sc-retail-gross-margin-pct',
          name: 'Gross Margin %',
          owner: 'Marcus Chen',
          note: 'Apparel & Outdoor full-price sell-through offsets Electronics promo mix.',
          weight: 1.5,
          actual: monthly('GrossMarginPct'),
          target: 44,
          ...IN_PERCENT,
          drillTo: marginPivot,
        },
        {
          id: 'sc-retail-aov',
          name: 'Average Order Value',
          owner: 'Priya Patel',
          note: 'VIP Loyalty multi-item baskets lifted AOV cleanly past $400.',
          weight: 1,
          actual: orderTotals('AVG'),
          target: 395,
          format: asDollars(),
          drillTo: trend,
        },
      ],
    },
    {
      id: 'persp-retail-fulfillment',
      name: 'Fulfillment & Returns',
      description: 'Return leakage containment and customer refund turnaround balance',
      weight: 1.5,
      accentSlot: 3,
      metrics: [
        {
          id: 'sc-retail-return-rate',
          name: 'Item Return Rate',
          owner: 'Hannah Brooks',
          note: 'Lower is better — Wrong Size returns in Apparel & Footwear exceed 12% goal.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: monthly('ReturnRatePct'),
          target: 12,
          ...IN_PERCENT,
          drillTo: tree,
        },
        {
          id: 'sc-retail-return-cycle',
          name: 'Fulfillment Return Cycle (Band)',
          owner: 'Liam OConnor',
          note: 'Target band 12–18 days balances rapid customer restock with QA inspection.',
          weight: 1,
          actual: monthly('ReturnCycleDays'),
          target: { value: 15, bandMin: 12, bandMax: 18 },
          format: asNumber(1),
          unitSuffix: 'days',
          drillTo: calendar,
        },
      ],
    },
    {
      id: 'persp-retail-holiday',
      name: 'Holiday Forecast Model',
      description: 'Live Q4 gross profit target linked to the Holiday Margin Forecast Worksheet',
      weight: 1,
      accentSlot: 1,
      metrics: [
        {
          id: 'sc-retail-holiday-profit',
          name: 'Modeled Gross Profit in Stock',
          owner: 'Sofia Lindqvist',
          note: 'Linked live to Holiday Forecast Worksheet cell F3: what its planned sell-through would bring.',
          weight: 1.5,
          actual: fromCell(RETAIL_WORKBOOK, 'F3'),
          target: 30_000,
          format: asDollars(),
          drillTo: RETAIL_WORKBOOK,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'RetailPulse Executive Dashboard',
  description:
    'Animated omnichannel command center linking sparkline KPIs, 6-metric Retail Scorecard, US State Map, 52-week Daily Order Calendar, and Monthly Revenue Trend.',
  bands: executiveBands(kpis, [scorecard, stateMap], calendar, trend),
})

const deepDive = makeDashboardInsight({
  id: id('deepdive-dashboard'),
  name: 'RetailPulse Root-Cause & Margin Deep-Dive',
  description:
    'Analytical root-cause board pairing full-width 2-level Smart-Split Decomp Tree, US State Map, Hero Retail Scorecard, and full-width Category × Channel Margin Pivot.',
  bands: [
    ...rootCauseBands(tree, stateMap, scorecard),
    band(348, { insight: marginPivot, crossFilterSource: false }),
  ],
})

export const RETAIL_INSIGHTS = [
  ...kpis,
  tree,
  calendar,
  stateMap,
  trend,
  marginPivot,
  scorecard,
  dashboard,
  deepDive,
]
