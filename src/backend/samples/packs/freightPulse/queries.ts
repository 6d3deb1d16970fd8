/*
 * Defines the SQL datasets of the freight pack, keyed by short names under the pack's slug. Some
 * are given as canvas text and the rest as plain sql. They all read the tables in the schema
 * directly, not its views, so a renamed column must be changed here too.
 */
import { queriesOf } from '@/backend/samples/kit/queries'
import { LOG_SLUG } from '@/backend/samples/packs/slugs'

/**
 * The hub query counts events in a subquery because joining them outside would repeat a shipment,
 * and its cost, once per event. CostPerMile by state divides sums: $500 over 200 miles and $900
 * over 1,000 give 1400 / 1200 = 1.17, not the mean of the two ratios. Hub utilization uses the
 * two-argument MIN as a per-row cap of 98: 11,500 lb from a 20-dock hub gives 56 + 10 + 8.4 =
 * 74.4. The delay filter keeps the lowest EventID of each shipment, so later events drop out with
 * their hours and penalties.
 */
export const queries = queriesOf(LOG_SLUG, {
  'delay-decomp': {
    name: 'Freight & Delay Root-Cause Dataset',
    canvas: `
SELECT
  c.CarrierName, c.Mode,
  w.Region AS OriginRegion,
  e.DelayReason, s.PriorityTier, e.DelayHours, e.PenaltyCost, s.FreightCost
FROM DeliveryEvents e
INNER JOIN Shipments s ON e.ShipmentID = s.ShipmentID
INNER JOIN Carriers c ON s.CarrierID = c.CarrierID
INNER JOIN Warehouses w ON s.WarehouseID = w.WarehouseID`,
    // A shipment's cost counts once, with its first event.
    extraWhereClauses: ['e.EventID IN (SELECT MIN(EventID) FROM DeliveryEvents GROUP BY ShipmentID)'],
  },
  'distance-cost': {
    name: 'Distance vs. Freight Cost by Carrier',
    canvas: `
SELECT
  c.CarrierName, c.Mode, r.RouteCode, r.DestState, r.DistanceMiles, s.WeightLbs, s.FreightCost,
  s.TransitDays, s.OnTimePct
FROM Shipments s
INNER JOIN Routes r ON s.RouteID = r.RouteID
INNER JOIN Carriers c ON s.CarrierID = c.CarrierID
LIMIT 600`,
  },
  'state-freight': {
    name: 'Freight Spend by Destination State',
    sql: `
SELECT
  r.DestState AS State,
  COUNT(s.ShipmentID) AS Shipments,
  ROUND(SUM(s.FreightCost), 2) AS FreightSpend,
  ROUND(AVG(s.OnTimePct), 1) AS OnTimeRatePct,
  ROUND(SUM(s.FreightCost) / NULLIF(SUM(r.DistanceMiles), 0), 2) AS CostPerMile
FROM Shipments s
INNER JOIN Routes r ON r.RouteID = s.RouteID
GROUP BY r.DestState
ORDER BY FreightSpend DESC;`,
  },
  'hub-map': {
    name: 'US Warehouse Hub Volume & Delays',
    sql: `
SELECT
  w.WarehouseName,
  w.City,
  w.State,
  w.Region,
  w.Latitude,
  w.Longitude,
  COUNT(s.ShipmentID) AS Shipments,
  ROUND(SUM(s.FreightCost), 2) AS FreightSpend,
  ROUND(AVG(s.OnTimePct), 1) AS OnTimeRatePct,
  COALESCE((
    SELECT COUNT(e.EventID)
    FROM DeliveryEvents e
    INNER JOIN Shipments s2 ON s2.ShipmentID = e.ShipmentID
    WHERE s2.WarehouseID = w.WarehouseID
  ), 0) AS DelayEvents
FROM Warehouses w
INNER JOIN Shipments s ON s.WarehouseID = w.WarehouseID
GROUP BY w.WarehouseID, w.WarehouseName, w.City, w.State, w.Region, w.Latitude, w.Longitude
ORDER BY Shipments DESC;`,
  },
  'lane-economics': {
    name: 'Shipment Lane Cost & Hub Utilization',
    sql: `
SELECT
  s.ShipmentID,
  s.DispatchDate,
  w.Region AS OriginRegion,
  r.DistanceMiles,
  s.WeightLbs,
  s.FreightCost,
  s.TransitDays,
  s.OnTimePct,
  ROUND(s.FreightCost / NULLIF(r.DistanceMiles, 0), 2) AS CostPerMile,
  ROUND(MIN(98.0, 56.0 + (s.WeightLbs * 1.0 / 1150.0) + (w.DockCount * 0.42)), 1) AS HubLoadUtilizationPct
FROM Shipments s
INNER JOIN Routes r ON r.RouteID = s.RouteID
INNER JOIN Warehouses w ON w.WarehouseID = s.WarehouseID
ORDER BY s.DispatchDate ASC;`,
  },
})
