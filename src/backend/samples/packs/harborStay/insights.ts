/*
 * Defines the hotel sample's charts, its scorecard and the dashboard that shows them together.
 * Most of them read a saved query, while the calendar and the guest rating go to a table directly.
 * The charts come first because scorecard metrics drill through to them, and the dashboard comes
 * last because it lays out all the others. Field names given here have to match the column aliases
 * in the queries.
 */
import { allInOneBands } from '@/backend/samples/kit/dashboards'
import { filterOn, PIN_CLUSTERS } from '@/backend/samples/kit/insights'
import { insightsOf } from '@/backend/samples/kit/insightsOf'
import { asDollars, asNumber, averageOf, sumOf } from '@/backend/samples/kit/measures'
import { fromCell, fromOther, fromRows, IN_PERCENT, measuredIn } from '@/backend/samples/kit/scorecards'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'
import { queries } from './queries'
import { workbook } from './workbook'

const make = insightsOf(HOSP_SLUG)

/**
 * Shared by the insights that total room revenue. Those that want another label spread it into a
 * new object, so the shared measure itself stays unchanged.
 */
const roomRevenue = sumOf('RoomRevenue', 'Room Revenue', asDollars())

/**
 * Needs no status filter, since the rev-decomp query already drops cancelled bookings. The same
 * holds for the tree below.
 */
const kpi = make.kpi('kpi-revenue', {
  name: 'Total Room Revenue',
  description: 'Confirmed and checked-out room revenue across all 25 global HarborStay properties.',
  source: queries['rev-decomp'],
  measure: { ...roomRevenue, alias: 'Total Room Revenue' },
  trendDateField: 'CheckInDate',
})

/**
 * The explained fields are columns of rev-decomp, which has one row per booking that was not
 * cancelled, so revenue can be split by them in any combination without double counting.
 */
const tree = make.tree('decomp', {
  name: 'Room Revenue Root-Cause Explorer',
  description: 'Drill down Room Revenue by Region, PropertyName, BookingChannel, and RoomTypeName.',
  source: queries['rev-decomp'],
  measure: roomRevenue,
  explainByFields: ['Region', 'PropertyName', 'BookingChannel', 'RoomTypeName'],
  smartSplitField: 'PropertyName',
})

/**
 * Reads the raw Bookings table, which still holds cancelled bookings, so unlike the query-based
 * insights it has to exclude them itself.
 */
const calendar = make.calendar('calendar', {
  name: 'Daily Check-Ins & Bookings',
  description: 'Daily room revenue intensity showing weekend leisure surges and summer/holiday peaks.',
  source: 'Bookings',
  filters: [filterOn('sample-hospitality-travel-flt-active', 'BookingStatus', 'neq', 'Cancelled')],
  dateField: 'CheckInDate',
  measure: { ...roomRevenue, alias: 'Room Revenue' },
})

/**
 * Pins are located by the Country column rather than by the coordinates the query also returns.
 * The query yields one row per hotel, including hotels with no bookings.
 */
const map = make.map('world-map', {
  name: 'Global Property Footprint',
  description: 'Interactive global cluster map of HarborStay properties sized by room revenue.',
  source: queries['global-footprint'],
  y: [roomRevenue],
  x: 'PropertyName',
  tooltip: ['PropertyName', 'City', 'Country', 'AvgADR'],
  mapConfig: { ...PIN_CLUSTERS, scope: 'world', locationField: 'Country', locationRole: 'country' },
})

/**
 * The query already returns a single row per month, so averaging AvgADR by Month leaves each
 * monthly figure as it was.
 */
const trend = make.chart('monthly-adr', {
  name: 'Monthly ADR Trend',
  description: 'The average daily rate of each month from 2024 to 2026.',
  visualType: 'line',
  source: queries['monthly-adr'],
  x: 'Month',
  y: [averageOf('AvgADR', 'Avg ADR', asDollars())],
})

/**
 * The query groups by channel and loyalty tier, so a channel can arrive as several rows; summing
 * RoomRevenue folds the tiers back into one slice.
 */
const share = make.chart('channel-donut', {
  name: 'Revenue Share by Booking Channel',
  description: 'Direct Web, Loyalty App, Corporate, and OTA Partner room revenue mix.',
  visualType: 'donut',
  source: queries['channel-mix'],
  x: 'BookingChannel',
  y: [roomRevenue],
})

/**
 * Averages monthly figures, not bookings, so a quiet month weighs as much as a busy one: months at
 * 500 and 560 average 530 whatever their booking counts.
 */
const monthly = (field: string) => fromRows(field, 'AVG', 'PeriodDate')

/**
 * Metrics take their actuals from the monthly-kpis rows, except guest satisfaction, which averages
 * GuestReviews because that query holds no ratings. Targets come in several forms: a plain number
 * to reach, a ceiling for the cancellation rate, a band of 50 to 62 around 56 for the direct mix,
 * and cell F4 of the workbook for RevPAR. That last one ties the scorecard to the worksheet's
 * layout, so moving the summary there means changing the reference here.
 */
const scorecard = make.scorecard('scorecard', {
  name: 'HarborStay Portfolio Scorecard',
  description:
    'Executive Balanced Scorecard tracking Room Revenue, ADR, Portfolio RevPAR, Guest Satisfaction, Cancellation Rate, and Direct Booking Mix across 25 global properties.',
  source: queries['monthly-kpis'],
  periodLabel: '25 Global Properties · FY 2024–2026',
  perspectives: {
    'persp-hosp-revenue': {
      name: 'Revenue & Yield Management',
      description: 'Top-line room revenue, ADR pricing power, and RevPAR yield',
      weight: 2,
      metrics: {
        'sc-hosp-room-revenue': {
          name: 'Total Room Revenue',
          owner: 'Claire Mercer',
          note: 'Summer & Q4 holiday ADR lifts drove strong YoY portfolio growth.',
          weight: 2,
          actual: fromRows('RoomRevenue', 'SUM', 'PeriodDate'),
          target: 3_250_000,
          format: asDollars(),
          drillTo: tree,
        },
        'sc-hosp-adr': {
          name: 'Avg Daily Rate (ADR)',
          owner: 'Julian Brooks',
          note: 'Suite and Waterfront rate optimization holding premium yield across EMEA & NA.',
          weight: 1.5,
          actual: monthly('AvgADR'),
          target: 525,
          format: asDollars(),
          drillTo: trend,
        },
        'sc-hosp-revpar': {
          name: 'Portfolio RevPAR',
          owner: 'Claire Mercer',
          note: 'Held against what the RevPAR Forecast worksheet plans; inspect its regional uplift scenarios.',
          weight: 1.5,
          actual: monthly('AvgRevPAR'),
          target: fromCell(workbook, 'F4'),
          format: asDollars(),
          drillTo: workbook,
        },
      },
    },
    'persp-hosp-guest': {
      name: 'Guest Experience & Retention',
      description: 'Post-stay review scores and booking cancellation containment',
      weight: 1.5,
      accentSlot: 2,
      metrics: {
        'sc-hosp-guest-rating': {
          name: 'Guest Satisfaction Rating',
          owner: 'Amara Singh',
          note: 'Housekeeping & concierge scores steady above 4.3; targeting 4.50 flagship bar.',
          weight: 1.5,
          actual: fromOther('GuestReviews', 'OverallRating', 'AVG', 'ReviewDate'),
          target: 4.5,
          ...measuredIn('/ 5', asNumber(2)),
          drillTo: map,
        },
        'sc-hosp-cancel-rate': {
          name: 'Cancellation Rate',
          owner: 'Mateo Morales',
          note: 'Lower is better — OTA Partner flexible fares drive 2× higher cancellation risk.',
          weight: 1.5,
          actual: monthly('CancellationRatePct'),
          target: { atMost: 9.5 },
          ...IN_PERCENT,
          drillTo: calendar,
        },
      },
    },
    'persp-hosp-distribution': {
      name: 'Distribution & Channel Mix',
      description: 'Balanced direct web/app share to curb third-party OTA commissions',
      accentSlot: 1,
      metrics: {
        'sc-hosp-direct-mix': {
          name: 'Direct Booking Mix (Band)',
          owner: 'Hannah Brooks',
          note: 'Healthy 50%–62% Direct Web + Loyalty App band maximizes margin & discovery.',
          actual: monthly('DirectBookingMixPct'),
          target: { value: 56, bandMin: 50, bandMax: 62 },
          ...IN_PERCENT,
          drillTo: share,
        },
      },
    },
  },
})

/**
 * Takes the insight objects themselves, so each has to be defined above this point. The key names
 * are the slots that allInOneBands fills.
 */
const dashboard = make.dashboard('dashboard', {
  name: 'HarborStay Executive Dashboard',
  description:
    'Portfolio Balanced Scorecard, global property cluster map, monthly ADR seasonality, booking channel share, daily check-ins calendar, and 2-level room revenue root-cause explorer.',
  bands: allInOneBands({ scorecard, kpi, share, map, trend, calendar, tree }),
})

/**
 * Holds eight entries, the same number as insightCount in pack.ts, so adding or removing an
 * insight means changing both.
 */
export const insights = [scorecard, kpi, tree, calendar, map, trend, share, dashboard]
