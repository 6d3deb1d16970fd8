import { allInOneBands, makeDashboardInsight } from '@/backend/samples/kit/dashboards'
import {
  asDollars,
  asNumber,
  averageOf,
  filterOn,
  makeCalendarInsight,
  makeChartInsight,
  makeDecompInsight,
  makeGeoInsight,
  makeKpiInsight,
  PIN_CLUSTERS,
  savedQuerySource,
  shelfOf,
  sumOf,
  tableSource,
} from '@/backend/samples/kit/insights'
import { itemIdsOf } from '@/backend/samples/kit/itemIds'
import {
  fromCell,
  fromRows,
  fromTable,
  IN_PERCENT,
  makeScorecardInsight,
} from '@/backend/samples/kit/scorecards'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { HOSPITALITY_WORKBOOK } from './workbook'

const id = itemIdsOf(HOSP_SLUG).insight

const stays = savedQuerySource(queries['rev-decomp'])
const roomRevenue = sumOf('RoomRevenue', 'Room Revenue', asDollars())

const kpi = makeKpiInsight({
  id: id('kpi-revenue'),
  name: 'Total Room Revenue',
  description: 'Confirmed and checked-out room revenue across all 25 global HarborStay properties.',
  source: stays,
  measure: { ...roomRevenue, alias: 'Total Room Revenue' },
  trendDateField: 'CheckInDate',
})

const tree = makeDecompInsight({
  id: id('decomp'),
  name: 'Room Revenue Root-Cause Explorer',
  description: 'Drill down Room Revenue by Region, PropertyName, BookingChannel, and RoomTypeName.',
  source: stays,
  measure: roomRevenue,
  explainByFields: ['Region', 'PropertyName', 'BookingChannel', 'RoomTypeName'],
  smartSplitField: 'PropertyName',
})

const calendar = makeCalendarInsight({
  id: id('calendar'),
  name: 'Daily Check-Ins & Bookings',
  description: 'Daily room revenue intensity showing weekend leisure surges and summer/holiday peaks.',
  source: tableSource('Bookings'),
  filters: [filterOn('sample-hospitality-travel-flt-active', 'BookingStatus', 'neq', 'Cancelled')],
  dateField: 'CheckInDate',
  measure: { ...roomRevenue, alias: 'Room Revenue' },
})

const map = makeGeoInsight({
  id: id('world-map'),
  name: 'Global Property Footprint',
  description: 'Interactive global cluster map of HarborStay properties sized by room revenue.',
  visualType: 'geo_points',
  source: savedQuerySource(queries['global-footprint']),
  encoding: { y: [roomRevenue], tooltip: shelfOf('PropertyName', 'City', 'Country', 'AvgADR') },
  mapConfig: { ...PIN_CLUSTERS, scope: 'world', locationField: 'Country', locationRole: 'country' },
})

const trend = makeChartInsight({
  id: id('monthly-adr'),
  name: 'Monthly ADR Trend',
  description: 'The average daily rate of each month from 2024 to 2026.',
  visualType: 'line',
  source: savedQuerySource(queries['monthly-adr']),
  encoding: {
    x: { field: 'Month' },
    y: [averageOf('AvgADR', 'Avg ADR', asDollars())],
    smoothLine: true,
    showLegend: false,
  },
})

const share = makeChartInsight({
  id: id('channel-donut'),
  name: 'Revenue Share by Booking Channel',
  description: 'Direct Web, Loyalty App, Corporate, and OTA Partner room revenue mix.',
  visualType: 'donut',
  source: savedQuerySource(queries['channel-mix']),
  encoding: { x: { field: 'BookingChannel' }, y: [roomRevenue], showLegend: true },
})

const monthly = (field: string) => fromRows(field, 'AVG', 'PeriodDate')

const scorecard = makeScorecardInsight({
  id: id('scorecard'),
  name: 'HarborStay Portfolio Scorecard',
  description:
    'Executive Balanced Scorecard tracking Room Revenue, ADR, Portfolio RevPAR, Guest Satisfaction, Cancellation Rate, and Direct Booking Mix across 25 global properties.',
  source: savedQuerySource(queries['monthly-kpis']),
  periodLabel: '25 Global Properties · FY 2024–2026',
  perspectives: [
    {
      id: 'persp-hosp-revenue',
      name: 'Revenue & Yield Management',
      description: 'Top-line room revenue, ADR pricing power, and RevPAR yield',
      weight: 2,
      accentSlot: 0,
      metrics: [
        {
          id: 'sc-hosp-room-revenue',
          name: 'Total Room Revenue',
          owner: 'Claire Mercer',
          note: 'Summer & Q4 holiday ADR lifts drove strong YoY portfolio growth.',
          weight: 2,
          actual: fromRows('RoomRevenue', 'SUM', 'PeriodDate'),
          target: 3_250_000,
          format: asDollars(),
          drillTo: tree,
        },
        {
          id: 'sc-hosp-adr',
          name: 'Avg Daily Rate (ADR)',
          owner: 'Julian Brooks',
          note: 'Suite and Waterfront rate optimization holding premium yield across EMEA & NA.',
          weight: 1.5,
          actual: monthly('AvgADR'),
          target: 525,
          format: asDollars(),
          drillTo: trend,
        },
        {
          id: 'sc-hosp-revpar',
          name: 'Portfolio RevPAR',
          owner: 'Claire Mercer',
          note: 'Held against what the RevPAR Forecast worksheet plans; inspect its regional uplift scenarios.',
          weight: 1.5,
          actual: monthly('AvgRevPAR'),
          target: fromCell(HOSPITALITY_WORKBOOK, 'F4'),
          format: asDollars(),
          drillTo: HOSPITALITY_WORKBOOK,
        },
      ],
    },
    {
      id: 'persp-hosp-guest',
      name: 'Guest Experience & Retention',
      description: 'Post-stay review scores and booking cancellation containment',
      weight: 1.5,
      accentSlot: 2,
      metrics: [
        {
          id: 'sc-hosp-guest-rating',
          name: 'Guest Satisfaction Rating',
          owner: 'Amara Singh',
          note: 'Housekeeping & concierge scores steady above 4.3; targeting 4.50 flagship bar.',
          weight: 1.5,
          actual: fromTable('GuestReviews', 'OverallRating', 'AVG', 'ReviewDate'),
          target: 4.5,
          format: asNumber(2),
          unitSuffix: '/ 5',
          drillTo: map,
        },
        {
          id: 'sc-hosp-cancel-rate',
          name: 'Cancellation Rate',
          owner: 'Mateo Morales',
          note: 'Lower is better — OTA Partner flexible fares drive 2× higher cancellation risk.',
          weight: 1.5,
          polarity: 'lower_better',
          actual: monthly('CancellationRatePct'),
          target: 9.5,
          ...IN_PERCENT,
          drillTo: calendar,
        },
      ],
    },
    {
      id: 'persp-hosp-distribution',
      name: 'Distribution & Channel Mix',
      description: 'Balanced direct web/app share to curb third-party OTA commissions',
      weight: 1,
      accentSlot: 1,
      metrics: [
        {
          id: 'sc-hosp-direct-mix',
          name: 'Direct Booking Mix (Band)',
          owner: 'Hannah Brooks',
          note: 'Healthy 50%–62% Direct Web + Loyalty App band maximizes margin & discovery.',
          weight: 1,
          actual: monthly('DirectBookingMixPct'),
          target: { value: 56, bandMin: 50, bandMax: 62 },
          ...IN_PERCENT,
          drillTo: share,
        },
      ],
    },
  ],
})

const dashboard = makeDashboardInsight({
  id: id('dashboard'),
  name: 'HarborStay Executive Dashboard',
  description:
    'Portfolio Balanced Scorecard, global property cluster map, monthly ADR seasonality, booking channel share, daily check-ins calendar, and 2-level room revenue root-cause explorer.',
  bands: allInOneBands({ scorecard, kpi, share, map, trend, calendar, tree }),
})

export const HOSPITALITY_INSIGHTS = [scorecard, kpi, tree, calendar, map, trend, share, dashboard]
