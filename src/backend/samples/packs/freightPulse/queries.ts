import { itemIdsOf } from '@/backend/samples/generatedPack'
import { makeSavedQuery, makeWizardIr } from '@/backend/samples/kit/queries'
import { LOG_SLUG } from '@/backend/samples/packs/slugs'

const id = itemIdsOf(LOG_SLUG).query

export const FREIGHTPULSE_QUERIES = {
  delayDecomp: makeSavedQuery({
    id: id('delay-decomp'),
    name: 'Freight & Delay Root-Cause Dataset',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-ev', name: 'DeliveryEvents', alias: 'e' },
        { id: 't-ship', name: 'Shipments', alias: 's' },
        { id: 't-car', name: 'Carriers', alias: 'c' },
        { id: 't-wh', name: 'Warehouses', alias: 'w' },
      ],
      joins: [
        { source: 'e.ShipmentID', target: 's.ShipmentID' },
        { source: 's.CarrierID', target: 'c.CarrierID' },
        { source: 's.WarehouseID', target: 'w.WarehouseID' },
      ],
      columns: [
        'c.CarrierName',
        'c.Mode',
        { field: 'w.Region', alias: 'OriginRegion' },
        'e.DelayReason',
        's.PriorityTier',
        'e.DelayHours',
        'e.PenaltyCost',
        's.FreightCost',
      ],
      // A shipment's cost counts once, with its first event.
      extraWhereClauses: ['e.EventID IN (SELECT MIN(EventID) FROM DeliveryEvents GROUP BY ShipmentID)'],
    }),
  }),
  distanceCost: makeSavedQuery({
    id: id('distance-cost'),
    name: 'Distance vs. Freight Cost by Carrier',
    queryGraphIr: makeWizardIr({
      tables: [
        { id: 't-ship', name: 'Shipments', alias: 's' },
        { id: 't-rt', name: 'Routes', alias: 'r' },
        { id: 't-car', name: 'Carriers', alias: 'c' },
      ],
      joins: [
        { source: 's.RouteID', target: 'r.RouteID' },
        { source: 's.CarrierID', target: 'c.CarrierID' },
      ],
      columns: [
        'c.CarrierName',
        'c.Mode',
        'r.RouteCode',
        'r.DestState',
        'r.DistanceMiles',
        's.WeightLbs',
        's.FreightCost',
        's.TransitDays',
        's.OnTimePct',
      ],
      limit: 600,
    }),
  }),
  stateFreight: makeSavedQuery({
    id: id('state-freight'),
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
  }),
  hubMap: makeSavedQuery({
    id: id('hub-map'),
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
  }),
  laneEconomics: makeSavedQuery({
    id: id('lane-economics'),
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
  }),
}
