/*
 * Holds the cities that the sample's customers are spread over, one list for the United States and
 * one for the rest of the world. Both are written as compact tables, a row of column names
 * followed by rows of values, and turned into objects. The customer generator repeats the hubs by
 * weight, mixes the two lists and shifts the coordinates a little for each customer. A changed
 * row, weight or order therefore changes the generated customers and the figures that the tests
 * expect.
 */
import { tableOf } from '@/backend/samples/kit/rows'

/** A city where customers sit. The higher its weight, the more customers. */
export interface LocationHub {
  /**
   * Not unique by itself: Portland appears once in OR and once in ME.
   */
  city: string
  /**
   * Outside the United States this is a short code for a province, region or city, so it says
   * little without the country. The view of sales by state filters on the country for that reason.
   */
  state: string
  /**
   * Text, because some codes start with a zero, such as 02110, and others contain letters or
   * spaces.
   */
  postalCode: string
  country: string
  /**
   * Copied to the customer and from there to each of the customer's orders, where revenue is
   * grouped by it.
   */
  region: string
  /**
   * In degrees, negative south of the equator. Customers are placed up to 0.09 degrees away from
   * it.
   */
  latitude: number
  /**
   * In degrees, negative west of Greenwich. Customers are placed up to 0.11 degrees away from it.
   */
  longitude: number
  /**
   * As placeCustomers.ts counts it, a round holds half the weight in copies, rounded, but at least
   * one: 8 gives 4, 3 gives 2 and 2 gives 1.
   */
  weight: number
}

/**
 * The order matters as well as the weight. In placeCustomers.ts the 45 hubs come once each, a
 * round of 128 copies makes 173, and the next round is cut off at 210, so only hubs near the top
 * gain from it. Country and region are the same for all rows and are added at the end.
 */
export const US_LOCATION_HUBS: readonly LocationHub[] = tableOf(
  ['city', 'state', 'postalCode', 'latitude', 'longitude', 'weight'],
  [
    ['Seattle', 'WA', '98101', 47.6062, -122.3321, 8],
    ['Bellevue', 'WA', '98004', 47.6101, -122.2015, 4],
    ['San Francisco', 'CA', '94105', 37.7749, -122.4194, 10],
    ['Los Angeles', 'CA', '90012', 34.0522, -118.2437, 9],
    ['San Diego', 'CA', '92101', 32.7157, -117.1611, 5],
    ['Austin', 'TX', '78701', 30.2672, -97.7431, 9],
    ['Dallas', 'TX', '75201', 32.7767, -96.797, 7],
    ['Houston', 'TX', '77002', 29.7604, -95.3698, 7],
    ['New York', 'NY', '10001', 40.7128, -74.006, 11],
    ['Buffalo', 'NY', '14202', 42.8864, -78.8784, 3],
    ['Miami', 'FL', '33131', 25.7617, -80.1918, 7],
    ['Tampa', 'FL', '33602', 27.9506, -82.4572, 5],
    ['Chicago', 'IL', '60601', 41.8781, -87.6298, 9],
    ['Boston', 'MA', '02110', 42.3601, -71.0589, 7],
    ['Denver', 'CO', '80202', 39.7392, -104.9903, 7],
    ['Atlanta', 'GA', '30303', 33.749, -84.388, 7],
    ['Phoenix', 'AZ', '85004', 33.4484, -112.074, 6],
    ['Philadelphia', 'PA', '19102', 39.9526, -75.1652, 6],
    ['Charlotte', 'NC', '28202', 35.2271, -80.8431, 6],
    ['Columbus', 'OH', '43215', 39.9612, -82.9988, 5],
    ['Detroit', 'MI', '48226', 42.3314, -83.0458, 5],
    ['Minneapolis', 'MN', '55401', 44.9778, -93.265, 5],
    ['Nashville', 'TN', '37219', 36.1627, -86.7816, 5],
    ['Portland', 'OR', '97204', 45.5152, -122.6784, 5],
    ['Salt Lake City', 'UT', '84101', 40.7608, -111.891, 5],
    ['Richmond', 'VA', '23219', 37.5407, -77.436, 5],
    ['Las Vegas', 'NV', '89101', 36.1699, -115.1398, 4],
    ['Kansas City', 'MO', '64106', 39.0997, -94.5786, 4],
    ['Indianapolis', 'IN', '46204', 39.7684, -86.1581, 4],
    ['Milwaukee', 'WI', '53202', 43.0389, -87.9065, 4],
    ['Baltimore', 'MD', '21201', 39.2904, -76.6122, 4],
    ['Newark', 'NJ', '07102', 40.7357, -74.1724, 4],
    ['Hartford', 'CT', '06103', 41.7658, -72.6734, 3],
    ['Charleston', 'SC', '29401', 32.7765, -79.9311, 3],
    ['Birmingham', 'AL', '35203', 33.5186, -86.8104, 3],
    ['New Orleans', 'LA', '70112', 29.9511, -90.0715, 3],
    ['Louisville', 'KY', '40202', 38.2527, -85.7585, 3],
    ['Oklahoma City', 'OK', '73102', 35.4676, -97.5164, 3],
    ['Des Moines', 'IA', '50309', 41.5868, -93.625, 3],
    ['Wichita', 'KS', '67202', 37.6872, -97.3301, 2],
    ['Omaha', 'NE', '68102', 41.2565, -95.9345, 3],
    ['Boise', 'ID', '83702', 43.615, -116.2023, 3],
    ['Albuquerque', 'NM', '87102', 35.0844, -106.6504, 2],
    ['Bozeman', 'MT', '59715', 45.677, -111.0429, 2],
    ['Portland', 'ME', '04101', 43.6591, -70.2568, 2],
  ],
).map((hub) => ({ ...hub, country: 'United States', region: 'North America' }))

/**
 * The columns start with country and region here, unlike in the list above, and the values of a
 * row must follow that order.
 */
export const INTERNATIONAL_HUBS: readonly LocationHub[] = tableOf(
  ['country', 'region', 'city', 'state', 'postalCode', 'latitude', 'longitude', 'weight'],
  [
    ['Canada', 'North America', 'Toronto', 'ON', 'M5H 2N2', 43.6532, -79.3832, 5],
    ['Canada', 'North America', 'Vancouver', 'BC', 'V6B 1A1', 49.2827, -123.1207, 3],
    ['Mexico', 'North America', 'Mexico City', 'CDMX', '06600', 19.4326, -99.1332, 3],
    ['United Kingdom', 'EMEA', 'London', 'ENG', 'EC2N 4AY', 51.5074, -0.1278, 7],
    ['Germany', 'EMEA', 'Berlin', 'BE', '10117', 52.52, 13.405, 5],
    ['France', 'EMEA', 'Paris', 'IDF', '75001', 48.8566, 2.3522, 4],
    ['Netherlands', 'EMEA', 'Amsterdam', 'NH', '1012 JS', 52.3676, 4.9041, 3],
    ['Sweden', 'EMEA', 'Stockholm', 'AB', '111 22', 59.3293, 18.0686, 3],
    ['Japan', 'APAC', 'Tokyo', 'TYO', '100-0005', 35.6762, 139.6503, 5],
    ['Australia', 'APAC', 'Sydney', 'NSW', '2000', -33.8688, 151.2093, 4],
    ['Singapore', 'APAC', 'Singapore', 'SG', '048619', 1.3521, 103.8198, 4],
    ['Brazil', 'LATAM', 'Sao Paulo', 'SP', '01310-100', -23.5505, -46.6333, 4],
  ],
)
