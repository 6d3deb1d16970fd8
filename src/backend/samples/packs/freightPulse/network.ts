/*
 * Builds the fixed reference data of the freight network with no random draws: hubs, carriers and
 * lanes. The first 24 geo entries become hubs, and each of the 90 lanes then takes a hub as origin
 * and a geo entry as destination. WAREHOUSES must exist before ROUTES, which reads hub
 * coordinates, state and region from it.
 */
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { pickInTurn } from '@/backend/samples/kit/prng'
import { makeRows, tableOf } from '@/backend/samples/kit/rows'

/**
 * Ids start at 1 in geo order. DockCount steps through five sizes by id: hub 4 gets 14 + 6 * 4 =
 * 38 docks, and hub 5 drops back to 14. The padded id keeps codes unique when a state repeats.
 */
export const WAREHOUSES = US_STATES_GEO.slice(0, 24).map(({ city, state, region, lat, lon }, index) => {
  const id = index + 1
  return {
    WarehouseID: id,
    WarehouseCode: `HUB-${state}-${String(id).padStart(2, '0')}`,
    WarehouseName: `${city} Distribution Hub`,
    City: city,
    State: state,
    Region: region,
    Latitude: lat,
    Longitude: lon,
    DockCount: 14 + 6 * (id % 5),
  }
})

/**
 * delayRisk has no column in the Carriers table, unlike the other five fields.
 */
export const LOG_CARRIERS = tableOf(
  ['CarrierID', 'CarrierName', 'Mode', 'ContractTier', 'BaseRatePerMile', 'delayRisk'],
  [
    [1, 'Ironroad Freight Lines', 'FTL Truck', 'Strategic', 2.35, 0.92],
    [2, 'Prairie Star Trucking', 'FTL Truck', 'Preferred', 2.48, 1.48],
    [3, 'Redline Spot Haulage', 'FTL Truck', 'Spot', 2.65, 1.72],
    [4, 'Bluegrass Motor Freight', 'FTL Truck', 'Strategic', 2.28, 0.85],
    [5, 'Crossdock Partial Loads', 'LTL Truck', 'Preferred', 1.92, 1.55],
    [6, 'Tumbleweed Freightways', 'LTL Truck', 'Spot', 2.08, 1.82],
    [7, 'Tristate Pallet Network', 'LTL Truck', 'Strategic', 1.84, 1.05],
    [8, 'Lakeshore Consolidated', 'LTL Truck', 'Preferred', 1.96, 1.24],
    [9, 'Skybridge Air Cargo', 'Air Freight', 'Strategic', 4.85, 0.72],
    [10, 'Kestrel Airfreight', 'Air Freight', 'Preferred', 5.15, 0.88],
    [11, 'Nightwing Charter Cargo', 'Air Freight', 'Spot', 5.45, 1.18],
    [12, 'Great Basin Rail', 'Rail Intermodal', 'Strategic', 1.32, 1.42],
    [13, 'Timberline Intermodal', 'Rail Intermodal', 'Preferred', 1.38, 1.62],
    [14, 'Delta Crossing Rail', 'Rail Intermodal', 'Preferred', 1.44, 1.35],
    [15, 'Swiftbox Parcel', 'Expedited Parcel', 'Strategic', 3.15, 0.78],
    [16, 'Doorstep Express Parcel', 'Expedited Parcel', 'Preferred', 3.35, 0.96],
    [17, 'Canyon Ridge Transport', 'FTL Truck', 'Preferred', 2.52, 1.18],
    [18, 'Frostline Cold Carriers', 'FTL Truck', 'Strategic', 2.95, 0.9],
  ],
)

/** A degree is about 69 miles from north to south and 54 across; roads are longer than the straight line. */
const roadMiles = (north: number, east: number) =>
  Math.round(Math.sqrt(69 * north * (69 * north) + 54 * east * (54 * east)) * 1.18)

export const ROUTES = makeRows(90, (id) => {
  const origin = pickInTurn(WAREHOUSES, id - 1)
  // Up to the length of the geo list, a lane's destination has the same index as its id; later
  // lanes look seven places further on, so repeated origins meet new destinations.
  const { city, state, region, lat, lon } = pickInTurn(
    US_STATES_GEO,
    id <= US_STATES_GEO.length ? id - 1 : id + 6,
  )
  const direct = roadMiles(lat - origin.Latitude, lon - origin.Longitude)
  // Distances under 165 miles, including 0 when both ends are the same city, are replaced by a
  // made-up length of 190 to 870 miles: lane 1 gets 190 + 85 = 275. Longer ones stop at 2,850, so
  // DistanceMiles is never 0 and the target stays between 1 and 6 days.
  const miles = direct < 165 ? 190 + 85 * (id % 9) : Math.min(2850, direct)
  return {
    RouteID: id,
    OriginWarehouseID: origin.WarehouseID,
    RouteCode: `${origin.State}-${state}-${String(id).padStart(3, '0')}`,
    DestCity: city,
    DestState: state,
    DestRegion: region,
    DistanceMiles: miles,
    TargetTransitDays: Math.ceil(miles / 480),
    regionRisk: origin.Region === 'Midwest' ? 1.24 : 0.92,
  }
})
