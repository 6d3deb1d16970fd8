/*
 * Holds the cities that samples place their records around, and stretches such a list to any
 * length. The weights decide how often a city comes back once each has been used.
 * expandWeightedHubs does the work for any list with weights, and buildUsGeoPool applies it to the
 * US cities by default.
 */
import { pickInTurn } from './prng'
import { tableOf } from './rows'

/** A city that a sample places stores, customers or plants around. */
export interface Hub {
  city: string
  state: string
  /**
   * Text, because a number would lose the leading zero of codes such as 02110.
   */
  postalCode: string
  region: string
  lat: number
  /**
   * Degrees, negative to the west, as `lat` is negative to the south.
   */
  lon: number
  /**
   * Matters only in relation to the other hubs and to `weightPerCopy`.
   */
  weight: number
}

/** The order is fixed, because samples refer to these by their position. */
export const US_STATES_GEO: readonly Hub[] = tableOf(
  ['city', 'state', 'postalCode', 'region', 'lat', 'lon', 'weight'],
  [
    ['Seattle', 'WA', '98101', 'West', 47.6062, -122.3321, 8],
    ['San Francisco', 'CA', '94105', 'West', 37.7749, -122.4194, 10],
    ['Los Angeles', 'CA', '90012', 'West', 34.0522, -118.2437, 9],
    ['Portland', 'OR', '97204', 'West', 45.5152, -122.6784, 5],
    ['Denver', 'CO', '80202', 'West', 39.7392, -104.9903, 7],
    ['Phoenix', 'AZ', '85004', 'West', 33.4484, -112.074, 6],
    ['Salt Lake City', 'UT', '84101', 'West', 40.7608, -111.891, 5],
    ['Las Vegas', 'NV', '89101', 'West', 36.1699, -115.1398, 4],
    ['Boise', 'ID', '83702', 'West', 43.615, -116.2023, 3],
    ['Austin', 'TX', '78701', 'South', 30.2672, -97.7431, 9],
    ['Dallas', 'TX', '75201', 'South', 32.7767, -96.797, 7],
    ['Houston', 'TX', '77002', 'South', 29.7604, -95.3698, 7],
    ['Miami', 'FL', '33131', 'South', 25.7617, -80.1918, 7],
    ['Tampa', 'FL', '33602', 'South', 27.9506, -82.4572, 5],
    ['Atlanta', 'GA', '30303', 'South', 33.749, -84.388, 7],
    ['Charlotte', 'NC', '28202', 'South', 35.2271, -80.8431, 6],
    ['Nashville', 'TN', '37219', 'South', 36.1627, -86.7816, 5],
    ['Richmond', 'VA', '23219', 'South', 37.5407, -77.436, 5],
    ['New Orleans', 'LA', '70112', 'South', 29.9511, -90.0715, 3],
    ['Charleston', 'SC', '29401', 'South', 32.7765, -79.9311, 3],
    ['Chicago', 'IL', '60601', 'Midwest', 41.8781, -87.6298, 9],
    ['Columbus', 'OH', '43215', 'Midwest', 39.9612, -82.9988, 6],
    ['Detroit', 'MI', '48226', 'Midwest', 42.3314, -83.0458, 5],
    ['Minneapolis', 'MN', '55401', 'Midwest', 44.9778, -93.265, 5],
    ['Indianapolis', 'IN', '46204', 'Midwest', 39.7684, -86.1581, 4],
    ['Kansas City', 'MO', '64106', 'Midwest', 39.0997, -94.5786, 4],
    ['Milwaukee', 'WI', '53202', 'Midwest', 43.0389, -87.9065, 4],
    ['New York', 'NY', '10001', 'Northeast', 40.7128, -74.006, 11],
    ['Boston', 'MA', '02110', 'Northeast', 42.3601, -71.0589, 7],
    ['Philadelphia', 'PA', '19102', 'Northeast', 39.9526, -75.1652, 6],
    ['Newark', 'NJ', '07102', 'Northeast', 40.7357, -74.1724, 4],
    ['Baltimore', 'MD', '21201', 'Northeast', 39.2904, -76.6122, 4],
    ['Hartford', 'CT', '06103', 'Northeast', 41.7658, -72.6734, 3],
  ],
)

/**
 * These have a country but no postal code, so they aren't of type Hub. expandWeightedHubs takes
 * them all the same, because it asks only for a weight. The values in a row must follow the order
 * of the column names.
 */
export const WORLD_CITIES_GEO = tableOf(
  ['city', 'state', 'country', 'region', 'lat', 'lon', 'weight'],
  [
    ['New York', 'NY', 'United States', 'North America', 40.7128, -74.006, 10],
    ['Chicago', 'IL', 'United States', 'North America', 41.8781, -87.6298, 8],
    ['San Francisco', 'CA', 'United States', 'North America', 37.7749, -122.4194, 9],
    ['Austin', 'TX', 'United States', 'North America', 30.2672, -97.7431, 7],
    ['Toronto', 'ON', 'Canada', 'North America', 43.6532, -79.3832, 7],
    ['Vancouver', 'BC', 'Canada', 'North America', 49.2827, -123.1207, 5],
    ['Monterrey', 'NL', 'Mexico', 'LATAM', 25.6866, -100.3161, 5],
    ['Mexico City', 'CDMX', 'Mexico', 'LATAM', 19.4326, -99.1332, 6],
    ['Sao Paulo', 'SP', 'Brazil', 'LATAM', -23.5505, -46.6333, 7],
    ['Santiago', 'RM', 'Chile', 'LATAM', -33.4489, -70.6693, 4],
    ['London', 'ENG', 'United Kingdom', 'EMEA', 51.5074, -0.1278, 9],
    ['Munich', 'BY', 'Germany', 'EMEA', 48.1351, 11.582, 8],
    ['Berlin', 'BE', 'Germany', 'EMEA', 52.52, 13.405, 6],
    ['Paris', 'IDF', 'France', 'EMEA', 48.8566, 2.3522, 7],
    ['Amsterdam', 'NH', 'Netherlands', 'EMEA', 52.3676, 4.9041, 5],
    ['Madrid', 'MD', 'Spain', 'EMEA', 40.4168, -3.7038, 5],
    ['Milan', 'MI', 'Italy', 'EMEA', 45.4642, 9.19, 5],
    ['Stockholm', 'AB', 'Sweden', 'EMEA', 59.3293, 18.0686, 4],
    ['Dubai', 'DU', 'United Arab Emirates', 'EMEA', 25.2048, 55.2708, 5],
    ['Tokyo', 'TYO', 'Japan', 'APAC', 35.6762, 139.6503, 8],
    ['Osaka', 'OSK', 'Japan', 'APAC', 34.6937, 135.5023, 5],
    ['Singapore', 'SG', 'Singapore', 'APAC', 1.3521, 103.8198, 7],
    ['Sydney', 'NSW', 'Australia', 'APAC', -33.8688, 151.2093, 7],
    ['Seoul', 'SE', 'South Korea', 'APAC', 37.5665, 126.978, 6],
    ['Bengaluru', 'KA', 'India', 'APAC', 12.9716, 77.5946, 6],
  ],
)

/** Returns every hub once, then goes round them with a copy for each `weightPerCopy` of a hub's weight. */
export const expandWeightedHubs = <Place extends { weight: number }>(
  hubs: readonly Place[],
  count: number,
  weightPerCopy: number,
): Place[] => {
  // With 3 per copy, Seattle's weight of 8 gives 3 entries, Houston's 7 gives 2 and Boise's 3
  // gives 1. The minimum of 1 keeps a light hub in the round. The entries are the same object
  // repeated, so a change to one would show in all.
  const round = hubs.flatMap((hub) =>
    Array<Place>(Math.max(1, Math.round(hub.weight / weightPerCopy))).fill(hub),
  )
  // With the 33 US hubs, indexes 0 to 32 take each hub in its order, and index 33 starts the round
  // at 0. A count below the number of hubs gives just the first ones, whatever their weights.
  return Array.from({ length: count }, (_, index) => hubs[index] ?? pickInTurn(round, index - hubs.length))
}

/**
 * At 3 per copy, the weights of the US list, from 3 to 11, become one to four entries in each
 * round.
 */
export const buildUsGeoPool = (count: number, hubs = US_STATES_GEO): Hub[] =>
  expandWeightedHubs(hubs, count, 3)
