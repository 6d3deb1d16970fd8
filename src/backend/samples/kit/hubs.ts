import { pickInTurn } from './prng'

/** A city that a sample places stores, customers or plants around. */
export type Hub = ReturnType<typeof toHubs>[number]

type HubRow = [
  city: string,
  state: string,
  stateName: string,
  postalCode: string,
  country: string,
  region: string,
  lat: number,
  lon: number,
  weight: number,
]

const toHubs = (rows: HubRow[]) =>
  rows.map(([city, state, stateName, postalCode, country, region, lat, lon, weight]) => ({
    city,
    state,
    stateName,
    postalCode,
    country,
    region,
    lat,
    lon,
    weight,
  }))

/** The order is fixed, because samples refer to these by their position. */
export const US_STATES_GEO: readonly Hub[] = toHubs([
  ['Seattle', 'WA', 'Washington', '98101', 'United States', 'West', 47.6062, -122.3321, 8],
  ['San Francisco', 'CA', 'California', '94105', 'United States', 'West', 37.7749, -122.4194, 10],
  ['Los Angeles', 'CA', 'California', '90012', 'United States', 'West', 34.0522, -118.2437, 9],
  ['Portland', 'OR', 'Oregon', '97204', 'United States', 'West', 45.5152, -122.6784, 5],
  ['Denver', 'CO', 'Colorado', '80202', 'United States', 'West', 39.7392, -104.9903, 7],
  ['Phoenix', 'AZ', 'Arizona', '85004', 'United States', 'West', 33.4484, -112.074, 6],
  ['Salt Lake City', 'UT', 'Utah', '84101', 'United States', 'West', 40.7608, -111.891, 5],
  ['Las Vegas', 'NV', 'Nevada', '89101', 'United States', 'West', 36.1699, -115.1398, 4],
  ['Boise', 'ID', 'Idaho', '83702', 'United States', 'West', 43.615, -116.2023, 3],
  ['Austin', 'TX', 'Texas', '78701', 'United States', 'South', 30.2672, -97.7431, 9],
  ['Dallas', 'TX', 'Texas', '75201', 'United States', 'South', 32.7767, -96.797, 7],
  ['Houston', 'TX', 'Texas', '77002', 'United States', 'South', 29.7604, -95.3698, 7],
  ['Miami', 'FL', 'Florida', '33131', 'United States', 'South', 25.7617, -80.1918, 7],
  ['Tampa', 'FL', 'Florida', '33602', 'United States', 'South', 27.9506, -82.4572, 5],
  ['Atlanta', 'GA', 'Georgia', '30303', 'United States', 'South', 33.749, -84.388, 7],
  ['Charlotte', 'NC', 'North Carolina', '28202', 'United States', 'South', 35.2271, -80.8431, 6],
  ['Nashville', 'TN', 'Tennessee', '37219', 'United States', 'South', 36.1627, -86.7816, 5],
  ['Richmond', 'VA', 'Virginia', '23219', 'United States', 'South', 37.5407, -77.436, 5],
  ['New Orleans', 'LA', 'Louisiana', '70112', 'United States', 'South', 29.9511, -90.0715, 3],
  ['Charleston', 'SC', 'South Carolina', '29401', 'United States', 'South', 32.7765, -79.9311, 3],
  ['Chicago', 'IL', 'Illinois', '60601', 'United States', 'Midwest', 41.8781, -87.6298, 9],
  ['Columbus', 'OH', 'Ohio', '43215', 'United States', 'Midwest', 39.9612, -82.9988, 6],
  ['Detroit', 'MI', 'Michigan', '48226', 'United States', 'Midwest', 42.3314, -83.0458, 5],
  ['Minneapolis', 'MN', 'Minnesota', '55401', 'United States', 'Midwest', 44.9778, -93.265, 5],
  ['Indianapolis', 'IN', 'Indiana', '46204', 'United States', 'Midwest', 39.7684, -86.1581, 4],
  ['Kansas City', 'MO', 'Missouri', '64106', 'United States', 'Midwest', 39.0997, -94.5786, 4],
  ['Milwaukee', 'WI', 'Wisconsin', '53202', 'United States', 'Midwest', 43.0389, -87.9065, 4],
  ['New York', 'NY', 'New York', '10001', 'United States', 'Northeast', 40.7128, -74.006, 11],
  ['Boston', 'MA', 'Massachusetts', '02110', 'United States', 'Northeast', 42.3601, -71.0589, 7],
  ['Philadelphia', 'PA', 'Pennsylvania', '19102', 'United States', 'Northeast', 39.9526, -75.1652, 6],
  ['Newark', 'NJ', 'New Jersey', '07102', 'United States', 'Northeast', 40.7357, -74.1724, 4],
  ['Baltimore', 'MD', 'Maryland', '21201', 'United States', 'Northeast', 39.2904, -76.6122, 4],
  ['Hartford', 'CT', 'Connecticut', '06103', 'United States', 'Northeast', 41.7658, -72.6734, 3],
])

export const WORLD_CITIES_GEO: readonly Hub[] = toHubs([
  ['New York', 'NY', 'New York', '10001', 'United States', 'North America', 40.7128, -74.006, 10],
  ['Chicago', 'IL', 'Illinois', '60601', 'United States', 'North America', 41.8781, -87.6298, 8],
  ['San Francisco', 'CA', 'California', '94105', 'United States', 'North America', 37.7749, -122.4194, 9],
  ['Austin', 'TX', 'Texas', '78701', 'United States', 'North America', 30.2672, -97.7431, 7],
  ['Toronto', 'ON', 'Ontario', 'M5H 2N2', 'Canada', 'North America', 43.6532, -79.3832, 7],
  ['Vancouver', 'BC', 'British Columbia', 'V6B 1A1', 'Canada', 'North America', 49.2827, -123.1207, 5],
  ['Monterrey', 'NL', 'Nuevo Leon', '64000', 'Mexico', 'LATAM', 25.6866, -100.3161, 5],
  ['Mexico City', 'CDMX', 'Mexico City', '06600', 'Mexico', 'LATAM', 19.4326, -99.1332, 6],
  ['Sao Paulo', 'SP', 'Sao Paulo', '01310-100', 'Brazil', 'LATAM', -23.5505, -46.6333, 7],
  ['Santiago', 'RM', 'Santiago', '8320000', 'Chile', 'LATAM', -33.4489, -70.6693, 4],
  ['London', 'ENG', 'England', 'EC2N 4AY', 'United Kingdom', 'EMEA', 51.5074, -0.1278, 9],
  ['Munich', 'BY', 'Bavaria', '80331', 'Germany', 'EMEA', 48.1351, 11.582, 8],
  ['Berlin', 'BE', 'Berlin', '10117', 'Germany', 'EMEA', 52.52, 13.405, 6],
  ['Paris', 'IDF', 'Ile-de-France', '75001', 'France', 'EMEA', 48.8566, 2.3522, 7],
  ['Amsterdam', 'NH', 'North Holland', '1012 JS', 'Netherlands', 'EMEA', 52.3676, 4.9041, 5],
  ['Madrid', 'MD', 'Madrid', '28001', 'Spain', 'EMEA', 40.4168, -3.7038, 5],
  ['Milan', 'MI', 'Lombardy', '20121', 'Italy', 'EMEA', 45.4642, 9.19, 5],
  ['Stockholm', 'AB', 'Stockholm', '111 22', 'Sweden', 'EMEA', 59.3293, 18.0686, 4],
  ['Dubai', 'DU', 'Dubai', '00000', 'United Arab Emirates', 'EMEA', 25.2048, 55.2708, 5],
  ['Tokyo', 'TYO', 'Tokyo', '100-0005', 'Japan', 'APAC', 35.6762, 139.6503, 8],
  ['Osaka', 'OSK', 'Osaka', '530-0001', 'Japan', 'APAC', 34.6937, 135.5023, 5],
  ['Singapore', 'SG', 'Singapore', '048619', 'Singapore', 'APAC', 1.3521, 103.8198, 7],
  ['Sydney', 'NSW', 'New South Wales', '2000', 'Australia', 'APAC', -33.8688, 151.2093, 7],
  ['Seoul', 'SE', 'Seoul', '04524', 'South Korea', 'APAC', 37.5665, 126.978, 6],
  ['Bengaluru', 'KA', 'Karnataka', '560001', 'India', 'APAC', 12.9716, 77.5946, 6],
])

/** Returns every hub once, then goes round them with a copy for each `weightPerCopy` of a hub's weight. */
export const expandWeightedHubs = <Place extends { weight: number }>(
  hubs: readonly Place[],
  count: number,
  weightPerCopy: number,
): Place[] => {
  const round = hubs.flatMap((hub) =>
    Array<Place>(Math.max(1, Math.round(hub.weight / weightPerCopy))).fill(hub),
  )
  return Array.from({ length: count }, (_, index) => hubs[index] ?? pickInTurn(round, index - hubs.length))
}

export const buildUsGeoPool = (count: number, hubs = US_STATES_GEO): Hub[] =>
  expandWeightedHubs(hubs, count, 3)
