/*
 * Builds the fixed list of hotels, one for each world city, that the room types, bookings and
 * Properties table are based on. Style and name suffix follow from the city's position, while
 * price, size, occupancy and stars are drawn from a separate seeded stream.
 */
import { WORLD_CITIES_GEO } from '@/backend/samples/kit/hubs'
import { namesOf } from '@/backend/samples/kit/names'
import { createPrng, pickInTurn, round2 } from '@/backend/samples/kit/prng'
import { tableOf } from '@/backend/samples/kit/rows'

const HOSP_PROPERTY_SUFFIXES =
  namesOf(`Grand Harbor, Harbor House, Bayview Boutique, Marina Suites, Waterfront Hotel, Pier Residences,
  Conservatory, Plaza Suites, Coastal Resort, Belvedere, Atrium Hotel, Terrace Resort,
  Quay Boutique, Crown Suites, Pavilion, Promenade, Gallery Hotel, Harbor Club, Vistas Resort,
  Station Suites, Sands Hotel, Skyline Boutique, Cove Suites, Meridian House, Central Hotel`)

const HOSP_STYLES = tableOf(
  ['style', 'rate', 'rooms', 'demand'],
  [
    ['Urban Boutique', 1.05, [70, 145], 1],
    ['Conference', 0.94, [160, 240], 1],
    ['Waterfront', 1.14, [70, 145], 1.15],
    ['Resort', 1.25, [110, 190], 1.25],
  ],
)

/**
 * The workbook also uses these keys as the region rows of its forecast, so a new region here adds
 * a row there.
 */
export const RATE_BY_REGION: Record<string, number> = {
  'North America': 1.24,
  EMEA: 1.15,
  APAC: 1.04,
  LATAM: 0.84,
}

const buildHarborProperties = () => {
  // A seed of its own keeps the hotels the same when draws for guests or bookings change.
  const rng = createPrng('harborstay-properties-v1')
  return WORLD_CITIES_GEO.map(({ city, state, country, region, lat, lon, weight }, index) => {
    // Styles repeat every four cities, so indexes 0, 4 and 8 are all Urban Boutique.
    const { style, rate, rooms, demand } = pickInTurn(HOSP_STYLES, index)
    // The random fields are drawn in the order they are written, so moving one changes the others.
    // A draw of 250 for a Waterfront hotel in North America gives a BaseAdr of 250 * 1.24 * 1.14 =
    // 353.4.
    return {
      PropertyID: index + 1,
      PropertyCode: `HS-${101 + index}`,
      PropertyName: `HarborStay ${city} ${pickInTurn(HOSP_PROPERTY_SUFFIXES, index)}`,
      PropertyStyle: style,
      City: city,
      State: state,
      Country: country,
      Region: region,
      Latitude: lat,
      Longitude: lon,
      BaseAdr: round2(rng.int(185, 330) * (RATE_BY_REGION[region] ?? 1) * rate),
      RoomCount: rng.int(rooms[0], rooms[1]),
      TargetOccupancyPct: rng.float(0.7, 0.86, 2),
      StarRating: rng.float(4.1, 4.9, 1),
      demandWeight: weight * demand,
    }
  })
}

export const HARBOR_PROPERTIES = buildHarborProperties()
