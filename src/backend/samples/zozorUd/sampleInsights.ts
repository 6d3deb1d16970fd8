/*
 * Builds the sample insights and the two dashboards that show them. The KPIs, maps, charts, pivot,
 * tree and calendar come first; the scorecard then takes some of them as drilldown destinations,
 * and the dashboards place them in bands of tiles. They are passed as objects, not ids, so a
 * constant must be declared above the one that uses it, or loading the module throws. An insight
 * reads either a table by name, with its conditions as filters, or a saved query, whose SQL has
 * applied them already. The column names given here must match the columns of that table or query.
 */
import { band, TREE_PX } from '@/backend/samples/kit/dashboards'
import { filterOn, PIN_CLUSTERS, US_STATE_CHOROPLETH } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, rowCountOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows } from '@/backend/samples/kit/scorecards'
import type { BackgroundConfig, BackgroundTint } from '@/shared/appearance/background'
import type { Aggregation } from '@/shared/insights/aggregation'
import { PRODUCT_FORECAST } from './forecastWorkbook'
import { queries } from './sampleSavedQueries'

const make = insightsOf('')

/**
 * Shared by the insights that read Orders directly. The saved queries state the same rule in SQL
 * as Status <> 'Cancelled', and the scorecard states it through fromOrders, so a change to what
 * counts as revenue has to be made in all three places.
 */
const notCancelled = [filterOn('sample-flt-orders-not-cancelled', 'Status', 'neq', 'Cancelled')]

/**
 * Callers choose only the preset, opacity and tint. Opacity is passed as 85, not 0.85. findUpgrade
 * copies these backgrounds into stored insights that have none.
 */
const editorial = (presetId: string, opacity: number, tint: BackgroundTint): BackgroundConfig => ({
  kind: 'preset',
  presetId,
  intensity: 'subtle',
  blur: false,
  opacity,
  tint,
})

/**
 * Pending and Processing orders count as revenue too, since only cancelled ones are filtered out.
 * findUpgrade gives the source, encoding and filters made here to a stored KPI that still reads a
 * saved query and has no trend date.
 */
const kpiRevenue = make.kpi('kpi-revenue', {
  name: 'Total Revenue',
  source: 'Orders',
  filters: notCancelled,
  measure: sumOf('TotalAmount', 'Total Revenue', asDollars(2)),
  trendDateField: 'OrderDate',
})

/**
 * Uses the same filter as kpiRevenue, so both KPIs cover the same orders: of 100 orders with 14
 * cancelled, this one counts 86.
 */
const kpiOrders = make.kpi('kpi-orders', {
  name: 'Total Orders',
  source: 'Orders',
  filters: notCancelled,
  measure: rowCountOf('OrderID', 'Total Orders'),
  trendDateField: 'OrderDate',
})

/**
 * The condition repeats the one in the 'active-customers' query, which feeds the scorecard metric
 * of the same name. Change both together, or the two figures will disagree.
 */
const kpiCustomers = make.kpi('kpi-customers', {
  name: 'Active Customers',
  source: 'Customers',
  filters: [filterOn('sample-flt-customers-active', 'AccountStatus', 'eq', 'Active')],
  measure: rowCountOf('CustomerID', 'Active Customers'),
})

/**
 * The later spreads win, so the radius of 38 replaces any that the shared settings bring. The
 * query joins orders with a LEFT JOIN, so a customer without orders still has a row, with a
 * LifetimeRevenue of 0.
 */
const usCustomerMap = make.map('us-customer-map', {
  name: 'US Customer Locations',
  source: queries['us-customer-map'],
  y: [sumOf('LifetimeRevenue', 'Lifetime Revenue', asDollars())],
  x: 'CompanyName',
  tooltip: ['CompanyName', 'City', 'State'],
  mapConfig: { ...US_STATE_CHOROPLETH, ...PIN_CLUSTERS, clusterRadiusPx: 38 },
})

/**
 * The query returns one row per state, so the sum leaves each figure as it is. Its INNER JOIN
 * drops states where no order remains after cancelled ones are excluded.
 */
const usStateRevenue = make.map('us-state-revenue', {
  name: 'Revenue by US State',
  source: queries['revenue-by-state'],
  y: [sumOf('Revenue', 'State Revenue', asDollars())],
  mapConfig: US_STATE_CHOROPLETH,
})

/**
 * Month is the first seven characters of OrderDate, so 2026-11-09 becomes 2026-11. The filter
 * value must keep that form, and must move along if the sample orders come to end in another
 * month.
 */
const monthlyRevenueTrend = make.chart('monthly-revenue-trend', {
  name: 'Monthly Revenue Trend',
  visualType: 'area',
  source: queries['monthly-revenue'],
  // The orders end in the middle of that month, which would look like a plunge.
  filters: [filterOn('sample-flt-whole-months', 'Month', 'neq', '2026-11')],
  x: 'Month',
  y: [sumOf('Revenue', 'Monthly Revenue', asDollars())],
})

/**
 * Revenue here adds up LineTotal from the order items, while kpiRevenue adds up TotalAmount from
 * the orders, so the two totals need not agree.
 */
const categoryPivot = make.pivot('category-pivot', {
  name: 'Category × Segment Pivot',
  source: queries['category-segment'],
  measure: sumOf('Revenue', 'Revenue before Tax', asDollars()),
  rowFields: ['Category'],
  columnFields: ['Segment'],
})

/**
 * Each field to explain by must be a column of the 'revenue-breakdown' query, which returns one
 * row per order item. findUpgrade copies the expandedDimensions made here into a stored tree that
 * has just one expanded dimension and an empty active path.
 */
const revenueRootCause = make.tree('revenue-root-cause', {
  name: 'Revenue Root-Cause Explorer',
  description:
    'Interactive Decomposition Tree analyzing LineTotal revenue across Region, Segment, Category, Country, and ProductName.',
  source: queries['revenue-breakdown'],
  measure: sumOf('LineTotal', 'Revenue before Tax', asDollars()),
  explainByFields: ['Region', 'Segment', 'Category', 'Country', 'ProductName'],
  smartSplitField: 'Segment',
})

/**
 * Days are measured by the money ordered, not by the number of orders. The source is the table
 * itself, so cancelled orders have to be filtered out here.
 */
const dailyOrderActivity = make.calendar('daily-order-activity', {
  name: 'Daily Order Activity',
  description: 'Daily revenue calendar across Orders (last 12 months, anchored to the latest order date).',
  source: 'Orders',
  filters: notCancelled,
  dateField: 'OrderDate',
  measure: sumOf('TotalAmount', 'Revenue', asDollars()),
})

/**
 * The filters come after the spread, so they replace any that fromRows sets. With 'eq' and
 * 'Fulfilled' only that status counts, whereas 'neq' and 'Cancelled' keeps Fulfilled, Processing
 * and Pending.
 */
const fromOrders = (field: string, aggregation: Aggregation, operator: 'eq' | 'neq', status: string) => ({
  ...fromRows(field, aggregation, 'OrderDate'),
  filters: [{ column: 'Status', operator, value: status }],
})

/**
 * A plain target is a value to reach, while { atMost: 180 } marks a metric where less is better.
 * Weights are given only where a perspective or metric should differ from the default. The active
 * customers come from a query that returns a single row, so SUM just hands its count through. The
 * forecast metric reads cell H13 of the worksheet, so moving that cell there means changing the
 * address here.
 */
const commercialScorecard = make.scorecard('commercial-scorecard', {
  name: 'Commercial Performance Scorecard',
  description:
    'Executive Balanced Scorecard combining live Orders tables, Active Customers query, and Q4 Forecast Worksheet cells with 1-click Decomp, Calendar & Worksheet drilldowns.',
  source: 'Orders',
  background: editorial('scenic-editorial-linen', 85, 'cool-slate'),
  periodLabel: 'FY 2024–2026',
  perspectives: {
    'persp-revenue': {
      name: 'Revenue & Growth',
      description: 'Top-line commercial bookings and order value attainment',
      weight: 2,
      metrics: {
        'sc-sales-net-revenue': {
          name: 'Total Revenue',
          owner: 'Elena Vance',
          note: 'Enterprise renewals and Analytics bundles tracking ahead of plan.',
          weight: 2,
          actual: fromOrders('TotalAmount', 'SUM', 'neq', 'Cancelled'),
          target: 3_600_000,
          format: asDollars(),
          drillTo: revenueRootCause,
        },
        'sc-sales-aov': {
          name: 'Average Order Value',
          owner: 'Marcus Chen',
          note: 'Multi-seat Security suites lifted Q4 deal sizes.',
          actual: fromOrders('TotalAmount', 'AVG', 'neq', 'Cancelled'),
          target: 2600,
          format: asDollars(),
          drillTo: monthlyRevenueTrend,
        },
      },
    },
    'persp-customers': {
      name: 'Customer & Fulfillment',
      description: 'Active account footprint, fulfillment throughput, and cancellation control',
      weight: 1.5,
      accentSlot: 2,
      metrics: {
        'sc-sales-fulfilled-orders': {
          name: 'Fulfilled Orders',
          owner: 'Priya Patel',
          note: 'Consistent daily cadence across North America & EMEA hubs.',
          actual: fromOrders('OrderID', 'COUNT', 'eq', 'Fulfilled'),
          target: 900,
          format: asNumber(),
          drillTo: dailyOrderActivity,
        },
        'sc-sales-cancelled-orders': {
          name: 'Cancelled Orders',
          owner: 'Hannah Brooks',
          note: 'Lower is better — reviewing SMB checkout friction to stay below 180.',
          weight: 1.5,
          actual: fromOrders('OrderID', 'COUNT', 'eq', 'Cancelled'),
          target: { atMost: 180 },
          format: asNumber(),
          drillTo: revenueRootCause,
        },
        'sc-sales-active-customers': {
          name: 'Active Customers',
          owner: 'Liam OConnor',
          note: 'Healthy US & international enterprise logo coverage.',
          actual: fromOther(queries['active-customers'], 'Active Customers', 'SUM'),
          target: 200,
          format: asNumber(),
          drillTo: usCustomerMap,
        },
      },
    },
    'persp-forecast': {
      name: 'Forecast & Margin Model',
      description: 'Live targets & modeled profit linked from Product Revenue Forecast Worksheet',
      accentSlot: 1,
      metrics: {
        'sc-sales-q4-forecast-profit': {
          name: 'Modeled Gross Profit in Stock',
          owner: 'Sofia Lindqvist',
          note: 'Linked live to Q4 Forecast Worksheet cell H13: what its planned sell-through would bring.',
          weight: 1.5,
          actual: fromCell(PRODUCT_FORECAST, 'H13'),
          target: 240_000,
          format: asDollars(),
          drillTo: PRODUCT_FORECAST,
        },
      },
    },
  },
})

/**
 * Tile ids must start with 'sample-tile-', because findUpgrade takes any other tile for the user's
 * work. If a stored dashboard has only such ids and one of them is gone from here, its tiles,
 * source and description are replaced by these, so renaming an id resets the layout of stored
 * copies.
 */
const executiveDashboard = make.dashboard('executive-dashboard', {
  name: 'ZozorUD Executive Dashboard',
  description:
    'Flagship boardroom command center uniting sparkline KPIs, 6-metric Commercial Scorecard health, US state revenue map, 52-week order calendar, and monthly revenue trajectory.',
  background: editorial('scenic-editorial-paper', 85, 'warm-gold'),
  bands: [
    band(
      96,
      { id: 'sample-tile-kpi-revenue', insight: kpiRevenue, crossFilterTarget: true },
      { id: 'sample-tile-kpi-orders', insight: kpiOrders, crossFilterTarget: true },
      { id: 'sample-tile-kpi-customers', insight: kpiCustomers, crossFilterTarget: true },
    ),
    band(
      348,
      { id: 'sample-tile-exec-scorecard', insight: commercialScorecard },
      { id: 'sample-tile-us-choropleth', insight: usStateRevenue },
    ),
    band(276, { id: 'sample-tile-daily-order-activity', insight: dailyOrderActivity }),
    band(276, { id: 'sample-tile-monthly-trend', insight: monthlyRevenueTrend }),
  ],
})

/**
 * Shows the same scorecard object as the executive dashboard, under a tile id of its own. The
 * spans of 8 and 4 give the map twice the width of the scorecard. findUpgrade adds only a missing
 * background to stored copies, so a change to these bands does not reach them.
 */
const rootCauseGeoDashboard = make.dashboard('root-cause-geo-dashboard', {
  name: 'ZozorUD Root-Cause & Geo Vuzuveru',
  description:
    'Interactive analytical deep-dive pairing a full-width AI Smart Split Decomposition Tree with US customer clusters, Hero Health Ring Scorecard, and full-width Category × Segment Pivot.',
  background: editorial('scenic-editorial-linen', 85, 'cool-slate'),
  bands: [
    band(TREE_PX, { id: 'sample-tile-rc-decomp', insight: revenueRootCause }),
    band(
      348,
      { id: 'sample-tile-rc-us-map', insight: usCustomerMap, colSpan: 8 },
      { id: 'sample-tile-rc-scorecard', insight: commercialScorecard, colSpan: 4 },
    ),
    band(348, { id: 'sample-tile-rc-category-pivot', insight: categoryPivot }),
  ],
})

/**
 * The constants above are not exported, so other modules reach an insight only through this
 * object. findUpgrade takes several of them by key and matches stored records by their id.
 */
export const SAMPLE_INSIGHTS = {
  kpiRevenue,
  kpiOrders,
  kpiCustomers,
  usCustomerMap,
  usStateRevenue,
  monthlyRevenueTrend,
  categoryPivot,
  revenueRootCause,
  dailyOrderActivity,
  commercialScorecard,
  executiveDashboard,
  rootCauseGeoDashboard,
}
