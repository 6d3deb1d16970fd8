/*
 * Generates the 48 properties when the module loads, mostly by arithmetic on the property's
 * number. Only the coordinates use the random generator, latitude before longitude, so a changed
 * order or number of draws moves the map pins. The type table also feeds the workbook, whose
 * summary matches properties by these names.
 */
import { US_STATES_GEO } from '@/backend/samples/kit/hubs'
import { createPrng, jitterCoord, pickInTurn } from '@/backend/samples/kit/prng'
import { makeRows } from '@/backend/samples/kit/rows'
import { wordsOf } from '@/shared/wordsOf'

const PROP_PREFIXES =
  wordsOf(`Crestline Parkview Harbor Summit Oakridge Meridian Highland Riverfront Clearwater Belvedere Westgate Alder
  Stonebridge Sterling Vanguard Keystone`)

/** Units and rents follow from a property's number; `sqFt` are the bounds of a unit's size. */
export const PROP_TYPES = [
  {
    name: 'Multifamily',
    suffixes: ['Residences', 'Lofts', 'Commons'],
    unitsOf: (id: number) => 16 + 2 * (id % 5),
    rentOf: (id: number) => 2150 + 185 * (id % 6),
    sqFt: [680, 1450],
  },
  {
    name: 'Industrial',
    suffixes: ['Logistics Park', 'Commerce Center', 'Distribution Depot'],
    unitsOf: (id: number) => 10 + 2 * (id % 3),
    // Gives rents from 4,100 to 5,600 in steps of 300.
    rentOf: (id: number) => 4100 + 300 * (id % 6),
    sqFt: [2400, 6200],
  },
  {
    name: 'Mixed-Use',
    suffixes: ['Plaza', 'Square', 'Exchange'],
    unitsOf: (id: number) => 12 + 2 * (id % 4),
    rentOf: () => 3510,
    sqFt: [680, 1450],
  },
  {
    name: 'Retail Strip',
    suffixes: ['Promenade', 'Market Center', 'Crossings'],
    unitsOf: (id: number) => 10 + 2 * (id % 3),
    rentOf: () => 4440,
    sqFt: [1100, 2600],
  },
  {
    name: 'Class-A Office',
    suffixes: ['Tower', 'Corporate Center', 'One Plaza'],
    unitsOf: (id: number) => 10 + 2 * (id % 4),
    rentOf: () => 4600,
    sqFt: [1400, 3800],
  },
] as const

/** Old buildings in a cold climate need the most care. */
const maintRiskOf = (yearBuilt: number, region: string) =>
  (yearBuilt < 1995 ? 1.52 : yearBuilt < 2010 ? 1.12 : 0.78) *
  (region === 'Midwest' || region === 'Northeast' ? 1.28 : 0.94)

const rng = createPrng('tessarel:real-estate-property:properties:v1')

export const CRESTLINE_PROPERTIES = makeRows(48, (id) => {
  const { city, state, region, lat, lon } = pickInTurn(US_STATES_GEO, id - 1)
  const { name, suffixes, unitsOf, rentOf, sqFt } = pickInTurn(PROP_TYPES, id - 1)
  // Moves to the next suffix after each round of 16 prefixes, so a repeated prefix gets another
  // ending: number 1 is a Crestline 'Residences', number 17 a Crestline 'Commerce Center'.
  const suffix = pickInTurn<string>(suffixes, Math.floor((id - 1) / PROP_PREFIXES.length))
  // Spreads the years over 1978 to 2022. As 7 and 45 share no factor, a year returns only after 45
  // properties; number 1 gets 1985 and number 7 gets 1982.
  const yearBuilt = 1978 + ((7 * id) % 45)
  // Number 1 has 18 units at 2,335, or 504,360 a year, which gives a price of 5,206,297. The three
  // fields in lower case at the end have no column in the Properties table.
  return {
    PropertyID: id,
    PropertyCode: `CP-${state}-${String(id).padStart(3, '0')}`,
    PropertyName: `${pickInTurn(PROP_PREFIXES, id - 1)} ${city} ${suffix}`,
    PropertyType: name,
    City: city,
    State: state,
    Metro: `${city} Metro`,
    Region: region,
    Latitude: jitterCoord(rng, lat, 0.08),
    Longitude: jitterCoord(rng, lon, 0.1),
    YearBuilt: yearBuilt,
    TotalUnits: unitsOf(id),
    AvgMarketRent: rentOf(id),
    // Bought at a cap rate of 6.2 %, with 64 % of the rent left after expenses.
    PurchasePrice: Math.round((unitsOf(id) * rentOf(id) * 12 * 0.64) / 0.062),
    maintRisk: maintRiskOf(yearBuilt, region),
    minSqFt: sqFt[0],
    maxSqFt: sqFt[1],
  }
})
