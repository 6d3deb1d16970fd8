/*
 * Checks the map and heat aggregation through their two entry functions, with the real place
 * lookup behind them, so expected names rest on its place data. `mapOf` supplies a default measure
 * and no filters, which leaves each test to vary rows, placing and encoding. The tables of cases
 * pin down how neighbouring columns, the rest of the list and the scope change the outcome.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { MapPlacing } from '@/shared/insights/mapConfig'
import { aggregateGeoData } from './aggregateGeoData'
import { aggregateHeatmapCells } from './aggregateHeatmapCells'

const PINS: MapPlacing = { mode: 'points', latField: 'lat', lonField: 'lon' }
const STATES: MapPlacing = { mode: 'choropleth', locationField: 'at', locationRole: 'state' }
const CITIES: MapPlacing = { mode: 'bubbles', locationField: 'at', locationRole: 'city' }

/**
 * Sums `n` unless the encoding brings its own `y`; rows without an `n` get a place but no value.
 */
const mapOf = (rows: RowValues[], config: MapPlacing, encoding: Partial<InsightEncoding> = {}) =>
  aggregateGeoData(rows, { y: [{ field: 'n' }], ...encoding }, [], config)

test('all spellings of a place are one region, and what names none is listed', () => {
  const rows: RowValues[] = [
    { at: 'Ohio', n: 'none' },
    { at: 'Atlantis', n: 1 },
    { at: 'Texas', n: 1, kind: 'A' },
    { at: 'TX', n: 2, kind: 'B' },
    { at: 'tx', n: 3, kind: 'B' },
    { at: 'TX', n: 4, kind: 'A' },
    { at: '', n: 1 },
    { at: null, n: 1 },
  ]
  // Texas sums 1 + 2 + 3 + 4 = 10. A and B tie at two rows each, and A was met first. Ohio's null
  // stays out of the range, so both ends are 10. The empty and the null cell share one entry, and
  // 5 matched plus 3 unmatched make up the eight rows.
  expect(mapOf(rows, STATES, { color: { field: 'kind' } })).toMatchObject({
    regions: [
      { canonicalName: 'Texas', value: 10, count: 4, colorGroup: 'A' },
      { canonicalName: 'Ohio', value: null, count: 1 },
    ],
    points: [{ id: 'geo-Texas' }, { id: 'geo-Ohio' }],
    unmatched: [
      { rawValue: '(Blank)', count: 2, reason: 'Unrecognized state' },
      { rawValue: 'Atlantis', count: 1 },
    ],
    matchedRowCount: 5,
    unmatchedRowCount: 3,
    minValue: 10,
    maxValue: 10,
    valueLabel: 'SUM(n)',
  })
})

test('cities of one name are told apart row by row', () => {
  const rows = ['OR', 'ME', 'OR'].map((state) => ({ at: 'Portland', state }))
  // The place cell is the same in each row, so this fails if the lookup remembers by that cell
  // alone. The empty `y` turns the values into row counts.
  const { regions, valueLabel } = mapOf(rows, { ...CITIES, disambiguateStateField: 'state' }, { y: [] })
  expect([valueLabel, ...regions.map(({ displayName, value }) => [displayName, value])]).toEqual([
    'Count',
    ['Portland, OR', 2],
    ['Portland, ME', 1],
  ])
})

// The cases work in contrasts: 10115 is in New York beside USA or an empty country, but has no
// place beside Germany or the town of Berlin. In the last one the state and country are ignored,
// as the role is 'country'.
test.each<[RowValues, MapPlacing['locationRole'], string]>([
  [{ at: '10115', country: 'Germany' }, 'postal_code', 'Only US ZIP codes can be placed'],
  [{ at: '10115', country: 'Narnia' }, 'postal_code', 'Only US ZIP codes can be placed'],
  [{ at: '10115', country: 'USA' }, 'postal_code', '10115 (NY)'],
  [{ at: '10115', country: null }, 'postal_code', '10115 (NY)'],
  [{ at: '10115', town: 'Berlin' }, 'postal_code', 'Only US ZIP codes can be placed'],
  [{ at: '75001', town: 'Addison' }, 'postal_code', '75001 (Addison, TX)'],
  [{ at: '75001', state: 'CA' }, 'postal_code', 'Only US ZIP codes can be placed'],
  [{ at: '00901', country: 'Puerto Rico' }, 'postal_code', '00901 (San Juan, PR)'],
  [{ at: 'WA', country: 'Australia' }, 'state', 'Unrecognized state'],
  [{ at: 'WA', country: 'Australien' }, 'state', 'Unrecognized state'],
  [{ at: 'Perth', state: 'WA', country: 'Australia' }, 'city', 'Perth, AU'],
  [{ at: 'Dublin', state: 'OH' }, 'city', 'Unrecognized city'],
  [{ at: 'Rome', state: 'Lazio', country: 'Italien' }, 'city', 'Rome, IT'],
  [{ at: 'Cambridge', country: 'Vereinigte Staaten' }, 'city', 'Unrecognized city'],
  [{ at: 'Berlin', country: 'Deutschland' }, 'city', 'Berlin, DE'],
  [{ at: 'Paris', state: 'TX', country: 'USA' }, 'city', 'Paris, TX'],
  [{ at: 'Berlin', state: 'WI', country: 'USA' }, 'city', 'Unrecognized city'],
  [{ at: 'Portland', state: 'TX', country: null }, 'city', 'Unrecognized city'],
  [{ at: 'Hong Kong', state: null, country: 'China' }, 'city', 'Hong Kong, HK'],
  [{ at: 'Germany', state: 'CA', country: 'USA' }, 'country', 'Germany'],
])('%j is, as a %s, "%s"', (row, locationRole, found) => {
  // All three neighbour fields are set even where a row lacks the column, so an absent cell must
  // not spoil the lookup.
  const { regions, unmatched } = mapOf([row], {
    locationField: 'at',
    locationRole,
    disambiguateStateField: 'state',
    disambiguateCountryField: 'country',
    disambiguateCityField: 'town',
  })
  // Joining names and reasons into one list also catches a row that is both placed and unmatched,
  // or neither.
  expect([
    ...regions.map(({ displayName }) => displayName),
    ...unmatched.map(({ reason }) => reason),
  ]).toEqual([found])
})

// Adding Munich to the list moves San Jose from California to Costa Rica and Birmingham from
// Alabama to Great Britain, while Houston stays.
test.each([
  [
    ['San Jose', 'Birmingham', 'Houston'],
    ['San Jose, CA', 'Birmingham, AL', 'Houston, TX'],
  ],
  [
    ['San Jose', 'Birmingham', 'Houston', 'Munich'],
    ['San Jose, CR', 'Birmingham, GB', 'Houston, TX', 'Munich, DE'],
  ],
])('in the list %j, cities of a shared name follow the others if these share a country', (names, found) => {
  const { regions } = mapOf(
    names.map((at) => ({ at })),
    CITIES,
  )
  expect(regions.map(({ displayName }) => displayName)).toEqual(found)
})

test('in a country that the map knows by another name, its other cities tell where a shared name lies', () => {
  // Two groups of two: Boston settles Cambridge and Toronto settles London, each within its own
  // country.
  const rows = ['Cambridge', 'Boston', 'London', 'Toronto'].map((at, index) => ({
    at,
    country: index < 2 ? 'Vereinigte Staaten' : 'Kanada',
  }))
  const { regions } = mapOf(rows, { ...CITIES, disambiguateCountryField: 'country' })
  expect(regions.map(({ displayName }) => displayName)).toEqual([
    'Cambridge, MA',
    'Boston, MA',
    'London, ON',
    'Toronto, ON',
  ])
})

test('the ZIP codes of a town are one point with their total, and stay apart in the table', () => {
  const rows = ['77001', '77003', '10001'].map((at) => ({ at, n: 1000 }))
  const { regions, points } = mapOf(rows, { locationField: 'at', locationRole: 'postal_code' })
  // Joining affects the points only. 77001 and 77003 share a spot and make 1000 + 1000 = 2000 from
  // two rows, while 10001 keeps its own point.
  expect(regions).toHaveLength(3)
  expect(points).toMatchObject([{ label: '77001 (TX) and 1 more', value: 2000, count: 2 }, { value: 1000 }])
})

test('an average of no values is none, and a pin without one is no dollar', () => {
  const average: Partial<InsightEncoding> = { y: [{ field: 'n', aggregation: 'AVG' }] }
  // `toBeNull` fails on undefined, so both checks also prove that something was placed.
  expect(mapOf([{ at: 'TX', n: null }], STATES, average).regions[0]?.value).toBeNull()
  expect(mapOf([{ lat: 30, lon: -97, n: null }], PINS).points[0]?.value).toBeNull()
})

test('what lies outside the chosen map is named, not counted as shown', () => {
  const provinces = ['Texas', 'Ontario', 'Ontario'].map((at) => ({ at }))
  // No scope is set: the one US state is enough to choose the US outline, and the two rows of
  // Ontario become one entry with count 2.
  expect(mapOf(provinces, STATES)).toMatchObject({
    resolvedScope: 'us',
    matchedRowCount: 1,
    unmatched: [{ rawValue: 'Ontario', count: 2, reason: 'Not in the United States' }],
  })
  const paris = { lat: 48.85, lon: 2.35, at: 'Paris' }
  // Here the scope is fixed, and the coordinate itself is valid but lies outside it.
  expect(mapOf([paris], { ...PINS, scope: 'us' })).toMatchObject({ points: [], unmatchedRowCount: 1 })
})

/**
 * A latitude can't exceed 90, so the first row has no usable coordinate, though both rows name a
 * state that can be found.
 */
const located = [
  { lat: 91, lon: 0, at: 'TX', n: 5 },
  { lat: 30, lon: -97, at: 'TX', n: 7001 },
]

test('a bad coordinate is unmatched on a pin map, and only lacks its pin above regions', () => {
  expect(mapOf(located, PINS)).toMatchObject({ points: [{ id: 'pt-1', value: 7001 }], unmatchedRowCount: 1 })
  // `STATES` brings a mode of its own, so the mode has to come after both spreads. The coordinate
  // fields of `PINS` remain and feed the overlay.
  expect(mapOf(located, { ...PINS, ...STATES, mode: 'choropleth_with_pins' })).toMatchObject({
    overlayPoints: [{ id: 'pt-1' }],
    matchedRowCount: 2,
    unmatched: [],
  })
})

test('a counted pin is worth one, not the number in the counted column', () => {
  // The only valid pin holds 7001 in the counted column, which would show up here if it were read.
  expect(mapOf(located, PINS, { y: [{ field: 'n', aggregation: 'COUNT' }] }).points[0]?.value).toBe(1)
})

/**
 * The first `inUs` of ten rows are in Chicago, the rest in Tokyo.
 */
const cities = (inUs: number) =>
  Array.from({ length: 10 }, (_, index) => ({ at: index < inUs ? 'Chicago' : 'Tokyo' }))

// One row in Tokyo is enough to turn cities to the world. Without rows the role decides: cities
// give the world, ZIP codes the US. A fixed 'us' holds even if no row lies there.
test.each<[RowValues[], MapPlacing, string]>([
  [cities(10), CITIES, 'us'],
  [cities(9), CITIES, 'world'],
  [[], CITIES, 'world'],
  [[], { ...CITIES, locationRole: 'postal_code' }, 'us'],
  [[{ at: 'USA' }], { ...CITIES, locationRole: 'country' }, 'world'],
  [cities(10), { ...CITIES, scope: 'europe' }, 'world'],
  [cities(0), { ...CITIES, scope: 'us' }, 'us'],
])('the outline follows the scope, the role and then the rows (%#)', (rows, config, outline) => {
  expect(mapOf(rows, config).resolvedScope).toBe(outline)
})

/**
 * Points differ by longitude only, which makes the cells easy to work out by hand.
 */
const pointAt = (lon: number, value: number, count = 1) => ({
  id: '',
  label: '',
  coord: { lon, lat: 0 },
  value,
  count,
})

test('heat gathers at the weighted middle, and a point without a positive value weighs its rows', () => {
  // Both points round into one cell of 0.05 degrees. The value -4 isn't positive, so that point
  // weighs its 3 rows: (0 × 1 + 0.02 × 3) / 4 = 0.015.
  expect(aggregateHeatmapCells([pointAt(0, 1), pointAt(0.02, -4, 3)], 'us').cells).toEqual([
    { coord: { lon: 0.015, lat: 0 }, weight: 4, count: 4 },
  ])
})

test.each([
  [0, 1],
  [1, 2],
  [20, 20],
  [40, 39],
  [100, 96],
])('the heat scale of %i cells ends at %i', (length, end) => {
  // Points a whole degree apart each get a cell, with weights from `length` down to 1. Of 100
  // sorted weights, index 95 holds 96; of 40, index 38 holds 39; of 20, index 19 is the last. With
  // one cell or none, the scale is lifted to 1 above the minimum.
  const points = Array.from({ length }, (_, index) => pointAt(index, length - index))
  expect(aggregateHeatmapCells(points, 'world').p95Weight).toBe(end)
})
