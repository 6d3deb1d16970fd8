import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { PROP_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(PROP_SLUG).query

export const CRESTLINE_QUERIES = {
  maintDecomp: makeSavedQuery({
    id: id('maint-decomp'),
    name: 'Maintenance Spend Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-maint', name: 'MaintenanceRequests', alias: 'm' },
        { id: 't-prop', name: 'Properties', alias: 'p' },
      ],
      joins: [{ source: 'm.PropertyID', target: 'p.PropertyID' }],
      columns: [
        'p.PropertyType',
        'p.Metro',
        'p.PropertyName',
        'm.Category',
        'm.Priority',
        'm.VendorName',
        'm.RepairCost',
        'm.ResolutionDays',
      ],
    }),
  }),
  metroRent: makeSavedQuery({
    id: id('metro-rent'),
    name: 'Rent Roll by Metro & Property Type',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-lease', name: 'Leases', alias: 'l' },
        { id: 't-unit', name: 'Units', alias: 'u' },
        { id: 't-prop', name: 'Properties', alias: 'p' },
      ],
      joins: [
        { source: 'l.UnitID', target: 'u.UnitID' },
        { source: 'u.PropertyID', target: 'p.PropertyID' },
      ],
      columns: [
        { field: 'p.Metro', aggregate: 'GROUP_BY' },
        { field: 'p.PropertyType', aggregate: 'GROUP_BY' },
        { field: 'l.MonthlyRent', aggregate: 'SUM', alias: 'MonthlyRentRoll', sort: 'DESC', sortOrder: 0 },
        { field: 'l.CollectedRent', aggregate: 'SUM', alias: 'CollectedRent' },
        { field: 'l.LeaseID', aggregate: 'COUNT', alias: 'ActiveLeases' },
        { field: 'l.Status', aggregate: 'WHERE', criteria: "IN ('Active', 'Renewed')", show: false },
      ],
    }),
  }),
  monthlyRent: makeSavedQuery({
    id: id('monthly-rent'),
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
  }),
  portfolioMap: makeSavedQuery({
    id: id('portfolio-map'),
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
  }),
}
