/*
 * Builds the retail pack's insights: KPI cards, a revenue tree, a calendar, a state map, a trend,
 * a margin pivot, a scorecard and two dashboards. Revenue and margin are defined once as measures
 * and shared by the insights that show them. Sources are saved queries, the Orders table and one
 * cell of the holiday workbook. The single insights come first, since the scorecard drills into
 * them and the dashboards arrange them, and a constant must exist before it is referred to.
 */
import { band, executiveBands, rootCauseBands } from '@/backend/samples/kit/dashboards'
import { filterOn, US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { RETAIL_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

const make = insightsOf(RETAIL_SLUG)

/**
 * Shared by the revenue card, the tree and the trend, so name and format stay the same across
 * them. Each query used with it must offer a NetRevenue column.
 */
const netRevenue = sumOf('NetRevenue', 'Net Revenue', asDollars())
const grossMargin = sumOf('GrossMargin', 'Gross Margin', asDollars())

/**
 * Needed wherever Orders is read directly, because the table also holds cancelled orders. The
 * caller supplies the id, so the card and the calendar each have their own filter.
 */
const notCancelled = (filterId: string) => [filterOn(filterId, 'OrderStatus', 'neq', 'Cancelled')]

/**
 * The two money cards take rows from net-revenue-drivers as they come, while the order card counts
 * the Orders table and so brings its own filter. All three name OrderDate as trend field, so that
 * query must keep selecting it.
 */
const kpis = [
  make.kpi('kpi-revenue', {
    name: 'Net Revenue',
    description: 'Total non-cancelled omnichannel net revenue across all stores and digital channels.',
    source: queries['net-revenue-drivers'],
    measure: netRevenue,
    trendDateField: 'OrderDate',
  }),
  make.kpi('kpi-orders', {
    name: 'Total Orders',
    description: 'Completed and in-flight omnichannel order count excluding cancellations.',
    source: 'Orders',
    filters: notCancelled('flt-retail-ecommerce-kpi-orders-not-cancelled'),
    measure: rowCountOf('OrderID', 'Total Orders'),
    trendDateField: 'OrderDate',
  }),
  make.kpi('kpi-margin', {
    name: 'Gross Margin $',
    description: 'Total omnichannel gross margin dollars generated across all non-cancelled order items.',
    source: queries['net-revenue-drivers'],
    measure: grossMargin,
    trendDateField: 'OrderDate',
  }),
]

/**
 * Has the same source and measure as the revenue card, so both start from one total. The scorecard
 * sends two metrics here, net revenue and the item return rate.
 */
const tree = make.tree('decomp-revenue', {
  name: 'Net Revenue Root-Cause Explorer',
  description:
    'Interactive 2-level Smart-Split Decomposition Tree breaking down Net Revenue across Channel, Category, Region, Segment, and Brand.',
  source: queries['net-revenue-drivers'],
  measure: netRevenue,
  explainByFields: ['Channel', 'Category', 'Region', 'Segment', 'Brand'],
  smartSplitField: 'Category',
})

/**
 * Counts orders with the same condition as the order card, so its days add up to that card's
 * total. Dropping the filter from either would part the two.
 */
const calendar = make.calendar('calendar-orders', {
  name: 'Daily Order Volume',
  description:
    'Daily omnichannel order activity highlighting weekend cadence and Black Friday / Cyber Monday surges.',
  source: 'Orders',
  filters: notCancelled('flt-retail-ecommerce-not-cancelled'),
  dateField: 'OrderDate',
  measure: rowCountOf('OrderID', 'Orders'),
})

/**
 * Names no x column, unlike the charts; the map settings come from the shared US state
 * configuration. The query therefore has to fit that configuration as well as supply Revenue.
 */
const stateMap = make.map('map-us-revenue', {
  name: 'Revenue by US State',
  description: 'US choropleth map of omnichannel retail revenue across all 29 active states.',
  source: queries['us-state-perf'],
  y: [sumOf('Revenue', 'State Revenue', asDollars())],
  mapConfig: US_STATE_CHOROPLETH,
})

/**
 * Reads a query other than the revenue card's, yet through the same measure, so its rows must
 * carry NetRevenue beside Month.
 */
const trend = make.chart('area-monthly', {
  name: 'Monthly Revenue Trend',
  description: 'Smooth multi-year monthly net revenue trajectory capturing YoY growth and Q4 holiday peaks.',
  visualType: 'area',
  source: queries['monthly-revenue'],
  x: 'Month',
  y: [netRevenue],
})

/**
 * Puts categories in rows and channels in columns, with the margin measure of the KPI card in the
 * cells. Since the source is the same too, the cells together make up that card's figure.
 */
const marginPivot = make.pivot('pivot-margin', {
  name: 'Category × Channel Margin',
  description:
    'Gross margin cross-tab comparing Product Categories across Web, Mobile App, In-Store, and BOPIS.',
  source: queries['net-revenue-drivers'],
  rowFields: ['Category'],
  columnFields: ['Channel'],
  measure: grossMargin,
})

/**
 * One source serves two metrics: SUM gives revenue and AVG gives the mean order value. Orders of
 * 300 and 500 yield 800 and 400. Cancelled orders must stay out of both, or they would swell the
 * sum and shift the mean. The const assertion keeps the operator a literal type instead of a plain
 * string.
 */
const orderTotals = (aggregation: 'SUM' | 'AVG') => ({
  ...fromRows('TotalAmount', aggregation, 'OrderDate'),
  filters: [{ column: 'OrderStatus', operator: 'neq', value: 'Cancelled' } as const],
})

/**
 * Averages the rows of scorecard-kpis, each counting the same: values of 40 and 48 give 44,
 * however much was sold behind either. The result is thus a mean of rates, not a rate worked out
 * over all orders.
 */
const monthly = (field: string) => fromOther(queries['scorecard-kpis'], field, 'AVG', 'MonthDate')

/**
 * Most targets are levels to reach. The return rate has a ceiling instead, so 11.5 meets it and
 * 12.5 doesn't, and the return cycle has a band from 12 to 18 days around 15, where being too
 * quick also counts as outside. The profit metric reads cell F3 of the workbook and drills into
 * that same workbook; if the summary there moves, this address must move with it. Percent and day
 * metrics spread their format in, while the money metrics set it directly.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'Omnichannel Retail Scorecard',
  description:
    'Executive Balanced Scorecard tracking Net Revenue, Gross Margin %, Avg Order Value, Return Rate, Return Cycle Band, and Q4 Holiday Profit Target with 1-click drilldowns.',
  source: 'Orders',
  periodLabel: 'Omnichannel · FY 2024–2026',
  perspectives: {
    'persp-retail-revenue': {
      name: 'Revenue & Margin',
      description: 'Top-line omnichannel revenue, blended gross margin, and basket value',
      weight: 2,
      metrics: {
        'sc-retail-net-revenue': {
          name: 'Net Revenue',
          owner: 'Elena Vance',
          note: 'Web & Mobile App Q4 surges put omnichannel revenue ahead of plan.',
          weight: 2,
          actual: orderTotals('SUM'),
          target: 580_000,
          format: asDollars(),
          drillTo: tree,
        },
        'sc-retail-gross-margin-pct': {
          name: 'Gross Margin %',
          owner: 'Marcus Chen',
          note: 'Apparel & Outdoor full-price sell-through offsets Electronics promo mix.',
          weight: 1.5,
          actual: monthly('GrossMarginPct'),
          target: 44,
          ...IN_PERCENT,
          drillTo: marginPivot,
        },
        'sc-retail-aov': {
          name: 'Average Order Value',
          owner: 'Priya Patel',
          note: 'VIP Loyalty multi-item baskets lifted AOV cleanly past $400.',
          actual: orderTotals('AVG'),
          target: 395,
          format: asDollars(),
          drillTo: trend,
        },
      },
    },
    'persp-retail-fulfillment': {
      name: 'Fulfillment & Returns',
      description: 'Return leakage containment and customer refund turnaround balance',
      weight: 1.5,
      accentSlot: 3,
      metrics: {
        'sc-retail-return-rate': {
          name: 'Item Return Rate',
          owner: 'Hannah Brooks',
          note: 'Lower is better — Wrong Size returns in Apparel & Footwear exceed 12% goal.',
          weight: 1.5,
          actual: monthly('ReturnRatePct'),
          target: { atMost: 12 },
          ...IN_PERCENT,
          drillTo: tree,
        },
        'sc-retail-return-cycle': {
          name: 'Fulfillment Return Cycle (Band)',
          owner: 'Liam OConnor',
          note: 'Target band 12–18 days balances rapid customer restock with QA inspection.',
          actual: monthly('ReturnCycleDays'),
          target: { value: 15, bandMin: 12, bandMax: 18 },
          ...measuredIn('days', asNumber(1)),
          drillTo: calendar,
        },
      },
    },
    'persp-retail-holiday': {
      name: 'Holiday Forecast Model',
      description: 'Live Q4 gross profit target linked to the Holiday Margin Forecast Worksheet',
      accentSlot: 1,
      metrics: {
        'sc-retail-holiday-profit': {
          name: 'Modeled Gross Profit in Stock',
          owner: 'Sofia Lindqvist',
          note: 'Linked live to Holiday Forecast Worksheet cell F3: what its planned sell-through would bring.',
          weight: 1.5,
          actual: fromCell(workbook, 'F3'),
          target: 30_000,
          format: asDollars(),
          drillTo: workbook,
        },
      },
    },
  },
})

/**
 * Hands the whole layout to executiveBands. The trend is the optional last argument, which the HR
 * pack leaves out in favour of a band of its own.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'RetailPulse Executive Dashboard',
  description:
    'Animated omnichannel command center linking sparkline KPIs, 6-metric Retail Scorecard, US State Map, 52-week Daily Order Calendar, and Monthly Revenue Trend.',
  bands: executiveBands(kpis, [scorecard, stateMap], calendar, trend),
})

/**
 * Adds the pivot alone in the last band, passed as a bare insight without a column span, since it
 * shares the row with nothing.
 */
const deepDive = make.dashboard('deepdive-dashboard', {
  name: 'RetailPulse Root-Cause & Margin Deep-Dive',
  description:
    'Analytical root-cause board pairing full-width 2-level Smart-Split Decomp Tree, US State Map, Hero Retail Scorecard, and full-width Category × Channel Margin Pivot.',
  bands: [...rootCauseBands(tree, stateMap, scorecard), band(348, marginPivot)],
})

/**
 * A flat list of everything built above. An insight left out here would still be referred to by
 * the dashboards and drill targets, so new ones belong in this list too.
 */
export const insights = [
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
