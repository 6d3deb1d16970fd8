/*
 * Holds the SQL behind the insights, keyed by the names they look up. Column aliases are part of
 * the contract: MonthlyRentRoll, CollectedRent, Month and OccupancyPct are referred to as strings
 * in insights.ts.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { PROP_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The map query computes rent and occupancy in subqueries, so that a property stays one row
 * however many units and leases it has. COALESCE turns the NULL of a property without running
 * leases into 0, and 100.0 forces a decimal division: 17 of 18 units give 94.4, not 94.
 */
export const queries = queriesOf(PROP_SLUG, {
  'maint-decomp': {
    name: 'Maintenance Spend Root-Cause Dataset',
    canvas: `
SELECT
  p.PropertyType, p.Metro, p.PropertyName, m.Category, m.Priority, m.VendorName, m.RepairCost,
  m.ResolutionDays
FROM MaintenanceRequests m
INNER JOIN Properties p ON m.PropertyID = p.PropertyID`,
  },
  'metro-rent': {
    name: 'Rent Roll by Metro & Property Type',
    canvas: `
SELECT
  p.Metro, p.PropertyType,
  SUM(l.MonthlyRent) AS MonthlyRentRoll,
  SUM(l.CollectedRent) AS CollectedRent,
  COUNT(l.LeaseID) AS ActiveLeases
FROM Leases l
INNER JOIN Units u ON l.UnitID = u.UnitID
INNER JOIN Properties p ON u.PropertyID = p.PropertyID
WHERE l.Status IN ('Active', 'Renewed')
GROUP BY p.Metro, p.PropertyType
ORDER BY MonthlyRentRoll DESC`,
  },
  'monthly-rent': {
    name: 'Rent of New Leases by Month',
    sql: `
SELECT
  SUBSTR(l.StartDate, 1, 7) AS Month,
  COUNT(l.LeaseID) AS LeasesSigned,
  ROUND(SUM(l.MonthlyRent), 2) AS BilledRent,
  ROUND(SUM(l.CollectedRent), 2) AS CollectedRent
FROM Leases l
GROUP BY SUBSTR(l.StartDate, 1, 7)
ORDER BY Month ASC;`,
  },
  'portfolio-map': {
    name: 'US Property Portfolio Locations',
    sql: `
SELECT
  p.PropertyName,
  p.PropertyType,
  p.City,
  p.State,
  p.Metro,
  p.Latitude,
  p.Longitude,
  p.TotalUnits,
  ROUND(COALESCE((
    SELECT SUM(l.MonthlyRent)
    FROM Leases l
    INNER JOIN Units u ON u.UnitID = l.UnitID
    WHERE u.PropertyID = p.PropertyID AND l.Status IN ('Active', 'Renewed')
  ), 0), 2) AS MonthlyRentRoll,
  ROUND(COALESCE((
    SELECT 100.0 * SUM(CASE WHEN u.OccupancyStatus = 'Occupied' THEN 1 ELSE 0 END) / COUNT(*)
    FROM Units u
    WHERE u.PropertyID = p.PropertyID
  ), 0), 1) AS OccupancyPct
FROM Properties p
ORDER BY MonthlyRentRoll DESC;`,
  },
})
