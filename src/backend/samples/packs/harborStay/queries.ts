import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(HOSP_SLUG).query

const NOT_CANCELLED = {
  field: 'b.BookingStatus',
  aggregate: 'WHERE',
  criteria: "<> 'Cancelled'",
  show: false,
} as const

export const HOSPITALITY_QUERIES = {
  stays: makeSavedQuery({
    id: id('rev-decomp'),
    name: 'Room Revenue by Property, Channel & Room Type',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-bookings', name: 'Bookings', alias: 'b' },
        { id: 't-props', name: 'Properties', alias: 'p' },
        { id: 't-rooms', name: 'RoomTypes', alias: 'r' },
      ],
      joins: [
        { source: 'b.PropertyID', target: 'p.PropertyID' },
        { source: 'b.RoomTypeID', target: 'r.RoomTypeID' },
      ],
      columns: [
        'p.Region',
        'p.PropertyName',
        'b.BookingChannel',
        'r.RoomTypeName',
        'b.CheckInDate',
        'b.Nights',
        'b.NightlyRate',
        'b.RoomRevenue',
        NOT_CANCELLED,
      ],
    }),
  }),
  channelMix: makeSavedQuery({
    id: id('channel-mix'),
    name: 'Booking Channel & Loyalty Tier Revenue Mix',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-bookings', name: 'Bookings', alias: 'b' },
        { id: 't-guests', name: 'Guests', alias: 'g' },
        { id: 't-props', name: 'Properties', alias: 'p' },
      ],
      joins: [
        { source: 'b.GuestID', target: 'g.GuestID' },
        { source: 'b.PropertyID', target: 'p.PropertyID' },
      ],
      columns: [
        { field: 'b.BookingChannel', aggregate: 'GROUP_BY' },
        { field: 'g.LoyaltyTier', aggregate: 'GROUP_BY' },
        { field: 'b.BookingID', aggregate: 'COUNT', alias: 'Bookings' },
        { field: 'b.RoomRevenue', aggregate: 'SUM', alias: 'RoomRevenue', sort: 'DESC', sortOrder: 0 },
        { field: 'b.NightlyRate', aggregate: 'AVG', alias: 'AvgADR' },
        NOT_CANCELLED,
      ],
    }),
  }),
  monthlyRates: makeSavedQuery({
    id: id('monthly-adr'),
    name: 'Monthly ADR & Occupancy Trend',
    sql: `
SELECT
  SUBSTR(CheckInDate, 1, 7) AS Month,
  COUNT(BookingID) AS Bookings,
  SUM(Nights) AS RoomNights,
  ROUND(AVG(NightlyRate), 2) AS AvgADR,
  ROUND(SUM(RoomRevenue), 2) AS RoomRevenue,
  ROUND(MIN(96.0, 100.0 * SUM(Nights) / 310), 1) AS OccupancyPct
FROM Bookings
WHERE BookingStatus <> 'Cancelled'
GROUP BY SUBSTR(CheckInDate, 1, 7)
ORDER BY Month ASC;`,
  }),
  footprint: makeSavedQuery({
    id: id('global-footprint'),
    name: 'Global Property Footprint & RevPAR',
    sql: `
SELECT
  p.PropertyName, p.PropertyStyle, p.City, p.Country, p.Region, p.Latitude, p.Longitude, p.RoomCount,
  COUNT(b.BookingID) AS BookingCount,
  ROUND(COALESCE(SUM(b.RoomRevenue), 0), 2) AS RoomRevenue,
  ROUND(COALESCE(AVG(b.NightlyRate), p.BaseAdr), 2) AS AvgADR
FROM Properties p
LEFT JOIN Bookings b ON b.PropertyID = p.PropertyID AND b.BookingStatus <> 'Cancelled'
GROUP BY
  p.PropertyID, p.PropertyName, p.PropertyStyle, p.City, p.Country, p.Region,
  p.Latitude, p.Longitude, p.RoomCount, p.BaseAdr
ORDER BY RoomRevenue DESC;`,
  }),
  monthlyKpis: makeSavedQuery({
    id: id('monthly-kpis'),
    name: 'Monthly Portfolio Scorecard KPIs',
    sql: `
SELECT
  SUBSTR(CheckInDate, 1, 7) || '-01' AS PeriodDate,
  COUNT(BookingID) AS TotalBookings,
  ROUND(SUM(CASE WHEN BookingStatus <> 'Cancelled' THEN RoomRevenue ELSE 0 END), 2) AS RoomRevenue,
  ROUND(AVG(CASE WHEN BookingStatus <> 'Cancelled' THEN NightlyRate END), 2) AS AvgADR,
  ROUND(AVG(CASE WHEN BookingStatus <> 'Cancelled' THEN RevPAR END), 2) AS AvgRevPAR,
  ROUND(100.0 * SUM(BookingStatus = 'Cancelled') / COUNT(BookingID), 2) AS CancellationRatePct,
  ROUND(100.0 * SUM(BookingStatus <> 'Cancelled' AND BookingChannel IN ('Direct Web', 'Loyalty App'))
    / NULLIF(SUM(BookingStatus <> 'Cancelled'), 0), 2) AS DirectBookingMixPct
FROM Bookings
GROUP BY SUBSTR(CheckInDate, 1, 7)
ORDER BY PeriodDate ASC;`,
  }),
}
