/*
 * Defines the datasets behind the GridNova insights, from single generation records to quarterly
 * and monthly totals. Two SQL pieces come from the schema module, so the monthly trend query is
 * the same text as the view there.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { GRIDNOVA_SLUG } from '@/backend/samples/packs/slugs'
import { MONTHLY_RENEWABLE_SQL, RENEWABLE_SHARE_SQL } from './schema'

/**
 * The scorecard query appends '-01' to the month, so 2025-07 becomes the date 2025-07-01. Outages
 * are read in subqueries per month, because joining them to generation would multiply the MWh.
 * COALESCE turns the empty average of a month without outages into 0, and a month without
 * generation has no row at all. The shared share fragment needs the aliases dg and pp, so they
 * can't be renamed here alone. plant-map joins generation with an inner join, which relies on
 * every plant having at least one record.
 */
export const queries = queriesOf(GRIDNOVA_SLUG, {
  'gen-decomp': {
    name: 'Generation MWh Root-Cause Dataset',
    canvas: `
SELECT
  dg.GenID, dg.GenDate, dg.Quarter, pp.EnergySource, gz.GridZoneName, pp.PlantName, dg.DispatchStatus,
  pp.IsRenewable, dg.OutputMWh, dg.GenerationRevenue
FROM DailyGeneration dg
INNER JOIN PowerPlants pp ON dg.PlantID = pp.PlantID
INNER JOIN GridZones gz ON pp.GridZoneID = gz.GridZoneID`,
  },
  'source-quarter': {
    name: 'Generation Mix by Source & Quarter',
    canvas: `
SELECT
  dg.Quarter, pp.EnergySource,
  SUM(dg.OutputMWh) AS TotalMWh,
  AVG(dg.CapacityFactorPct) AS AvgCapacityFactorPct
FROM DailyGeneration dg
INNER JOIN PowerPlants pp ON dg.PlantID = pp.PlantID
GROUP BY dg.Quarter, pp.EnergySource
ORDER BY dg.Quarter ASC`,
  },
  'plant-map': {
    name: 'Power Plant Fleet Locations & Output',
    sql: `
SELECT
  pp.PlantName,
  pp.EnergySource,
  gz.GridZoneName,
  pp.City,
  pp.State,
  pp.Latitude,
  pp.Longitude,
  pp.NameplateMW,
  pp.PlantStatus,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh
FROM PowerPlants pp
INNER JOIN GridZones gz ON gz.GridZoneID = pp.GridZoneID
INNER JOIN DailyGeneration dg ON dg.PlantID = pp.PlantID
GROUP BY pp.PlantID, pp.PlantName, pp.EnergySource, gz.GridZoneName, pp.City, pp.State,
  pp.Latitude, pp.Longitude, pp.NameplateMW, pp.PlantStatus
ORDER BY TotalMWh DESC;`,
  },
  'monthly-renewable': {
    name: 'Monthly Renewable Generation Trend',
    sql: MONTHLY_RENEWABLE_SQL,
  },
  'grid-scorecard': {
    name: 'Grid Operations & Reliability Monthly KPIs',
    sql: `
SELECT
  dg.Month || '-01' AS MonthDate,
  ROUND(SUM(dg.OutputMWh), 1) AS TotalMWh,
  ${RENEWABLE_SHARE_SQL},
  ROUND(AVG(dg.CapacityFactorPct), 1) AS AvgCapacityFactorPct,
  ROUND(SUM(dg.GenerationRevenue), 2) AS TotalRevenue,
  COALESCE((
    SELECT COUNT(o.OutageID) FROM OutageEvents o WHERE SUBSTR(o.OutageDate, 1, 7) = dg.Month
  ), 0) AS OutageIncidents,
  COALESCE((
    SELECT ROUND(AVG(o.DurationMinutes), 1) FROM OutageEvents o WHERE SUBSTR(o.OutageDate, 1, 7) = dg.Month
  ), 0) AS AvgOutageMinutes
FROM DailyGeneration dg
INNER JOIN PowerPlants pp ON pp.PlantID = dg.PlantID
GROUP BY dg.Month
ORDER BY MonthDate ASC;`,
  },
})
