/*
 * Holds the saved SQL queries that feed the hotel insights, ranging from one row per booking to
 * one row per month or hotel. Cancelled bookings are left out of every revenue and rate figure,
 * and the column aliases are the names the insights refer to.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { HOSP_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The footprint query tests the status inside the LEFT JOIN; in a WHERE clause it would drop
 * hotels without bookings, which now show zero revenue and their base rate. The monthly KPIs keep
 * cancelled rows because the cancellation rate needs them, and use a CASE without ELSE so that AVG
 * skips the resulting NULLs. Summing a comparison counts matches, as SQLite yields 1 or 0. With
 * 100 bookings, 10 cancelled and 54 direct, the cancellation rate is 10 and the direct mix 54 / 90
 * = 60; NULLIF turns a month with only cancellations into NULL.
 */
export const queries = queriesOf(HOSP_SLUG, {
  'rev-decomp': {
    name: 'Room Revenue by Property, Channel & Room Type',
    canvas: `
SELECT
  p.Region, p.PropertyName, b.BookingChannel, r.RoomTypeName, b.CheckInDate, b.Nights, b.NightlyRate,
  b.RoomRevenue
FROM Bookings b
INNER JOIN Properties p ON b.PropertyID = p.PropertyID
INNER JOIN RoomTypes r ON b.RoomTypeID = r.RoomTypeID
WHERE b.BookingStatus <> 'Cancelled'`,
  },
  'channel-mix': {
    name: 'Booking Channel & Loyalty Tier Revenue Mix',
    canvas: `
SELECT
  b.BookingChannel, g.LoyaltyTier,
  COUNT(b.BookingID) AS Bookings,
  SUM(b.RoomRevenue) AS RoomRevenue,
  AVG(b.NightlyRate) AS AvgADR
FROM Bookings b
INNER JOIN Guests g ON b.GuestID = g.GuestID
INNER JOIN Properties p ON b.PropertyID = p.PropertyID
WHERE b.BookingStatus <> 'Cancelled'
GROUP BY b.BookingChannel, g.LoyaltyTier
ORDER BY RoomRevenue DESC`,
  },
  'monthly-adr': {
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
  },
  'global-footprint': {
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
  },
  'monthly-kpis': {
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
  },
})
