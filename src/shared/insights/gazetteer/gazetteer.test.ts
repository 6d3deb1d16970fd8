/*
 * Runs the place lookups against the real tables and map outlines, with nothing mocked, so a
 * changed record can fail a test as well as changed code. The first tests check the tables as a
 * whole: coverage of the maps, key counts, coordinates and the order of namesakes. The later ones
 * feed single cells to the resolvers, where an expected undefined stands for no match, and the
 * last turns rows into points and a tally.
 */
import states from 'us-atlas/states-10m.json'
import { expect, test } from 'vitest'
import countries from 'world-atlas/countries-110m.json'
import { countryAliasesRaw, usStatesRaw, usZipsRaw, worldCitiesRaw } from './gazetteerData'
import { getCityIndex, getCountryIndex, getStateIndices } from './gazetteerIndexes'
import { isCoordinateInUs, isValidCoordinate } from './geoCoordinate'
import { resolveCity } from './resolveCity'
import { resolveCoordinatePoints, type UnmatchedTally } from './resolveCoordinatePoints'
import { resolveCountry } from './resolveCountry'
import { resolveNamedLocation } from './resolveNamedLocation'
import { resolvePostalCode } from './resolvePostalCode'
import { isKnownState, resolveState } from './resolveState'

test('every region that the maps draw is found by its name there', () => {
  const namesOf = (geometries: { properties: { name: string } }[]) =>
    geometries.map(({ properties }) => properties.name)
  const drawnCountries = namesOf(countries.objects.countries.geometries)
  // A region that isn't found leaves undefined at its place in the list, so a failure shows which
  // one it was. Being found by an alias isn't enough: canonicalName has to equal the outline's
  // name to the letter.
  expect(drawnCountries.map((name) => resolveCountry(name)?.canonicalName)).toEqual(drawnCountries)
  const drawnStates = namesOf(states.objects.states.geometries)
  expect(drawnStates.map((name) => resolveState(name)?.canonicalName)).toEqual(drawnStates)
})

test('the tables are complete, and no two places claim the same key', () => {
  // The index drops a later claim to a taken key without an error, so only the count hints at it:
  // a new alias that another country already holds leaves 712 as it was.
  expect([countryAliasesRaw.length, getCountryIndex().size]).toEqual([198, 712])
  expect([usStatesRaw.length, getStateIndices().byText.size]).toEqual([69, 157])
  expect(usZipsRaw.prefixes.size).toBe(949)
  const areas = [...countryAliasesRaw, ...usStatesRaw].map(({ centroid }) => centroid)
  const cities = worldCitiesRaw.map(([, , , lon, lat]) => [lon, lat])
  const places = [...areas, ...cities, ...usZipsRaw.zips.values(), ...usZipsRaw.prefixes.values()]
  // The tables put longitude first, but isValidCoordinate takes latitude first.
  expect(places.filter(([lon, lat]) => !isValidCoordinate(lat, lon))).toEqual([])
})

test('the best-known place of a shared name comes first', () => {
  const shared = [...getCityIndex()].flatMap(([name, cities]) =>
    cities.length < 2
      ? []
      : [
          `${name} ${cities.map(([, admin1, country]) => (/US|CA/.test(country) ? admin1 : country)).join(' ')}`,
        ],
  )
  // Sorting settles the order of the names only. The codes within a line keep the order of the
  // table, which matters because resolveCity takes the first namesake when no hint decides:
  // "portland OR ME" sends a bare Portland to Oregon.
  expect(shared.toSorted()).toEqual([
    'alexandria EG VA',
    'arlington TX VA',
    'athens GR GA',
    'augusta GA ME',
    'aurora CO IL',
    'bellevue WA NE',
    'birmingham GB AL',
    'bloomington IN MN',
    'cambridge GB MA',
    'charleston SC WV',
    'columbia SC MO',
    'columbus OH GA',
    'fayetteville NC AR',
    'florence IT SC',
    'glendale AZ CA',
    'hamilton ON NZ OH',
    'jackson MS WY TN',
    'jacksonville FL NC',
    'kansas city MO KS',
    'london GB ON',
    'madison WI AL',
    'manchester GB NH',
    'melbourne AU FL',
    'naples IT FL',
    'newcastle GB AU',
    'paris FR TX',
    'pasadena TX CA',
    'peoria AZ IL',
    'portland OR ME',
    'richmond VA CA',
    'rochester NY MN',
    'rome IT GA',
    'san jose CR CA',
    'springfield MO MA IL OR OH',
    'st petersburg RU FL',
    'vancouver BC WA',
    'venice IT FL',
    'wilmington NC DE',
  ])
})

// The text ". ," normalizes to an empty key, which the index never stores. "UnitedStates" fails
// because spaceless forms are added only up to four letters.
test.each([
  ['U.S.A.', 'United States of America'],
  [' US ', 'United States of America'],
  ['u s', 'United States of America'],
  ['america', 'United States of America'],
  ['UnitedStates', undefined],
  ['Korea', 'South Korea'],
  ['Korea, North', 'North Korea'],
  ['Türkiye', 'Turkey'],
  ['Ivory Coast', "Côte d'Ivoire"],
  ['D.R.C.', 'Dem. Rep. Congo'],
  ['Georgia', 'Georgia'],
  ['CA', 'Canada'],
  [840, undefined],
  ['. ,', undefined],
  ['', undefined],
  [null, undefined],
])('the country %j is %s', (value, name) => {
  expect(resolveCountry(value)?.canonicalName).toBe(name)
})

test('a country without a code has none', () => {
  const match = resolveCountry('Somaliland')
  expect(match).toMatchObject({ canonicalName: 'Somaliland', isUs: false })
  // The key itself has to be absent; an empty text would fail here.
  expect(match).not.toHaveProperty('code')
})

// FIPS codes match as text, with or without their leading zero, so "006" and "6.0" fail although
// their number is 6. "P.E.I." normalizes to "p e i", which is another key than "pei".
test.each([
  [6, 'California'],
  [' 06 ', 'California'],
  ['CA', 'California'],
  [72, 'Puerto Rico'],
  ['B.C.', 'British Columbia'],
  ['PEI', 'Prince Edward Island'],
  ['P.E.I.', undefined],
  ['Washington', 'Washington'],
  ['Washington, D.C.', 'District of Columbia'],
  [11, 'District of Columbia'],
  [3, undefined],
  ['6.0', undefined],
  ['006', undefined],
])('the state %j is %s', (value, name) => {
  expect(resolveState(value)?.canonicalName).toBe(name)
})

test('a number alone is no known state', () => {
  expect([isKnownState(6), isKnownState('on')]).toEqual([false, true])
})

// Leading zeros that a number has lost are put back, so 2138 is 02138. Padding alone makes no
// valid code: 501 is found, but 500 isn't.
test.each([
  [2138, '02138 (Cambridge, MA)'],
  ['02138-4321', '02138 (Cambridge, MA)'],
  ['501', '00501 (NY)'],
  [99950, '99950 (AK)'],
  ['73301', '73301 (TX)'],
  ['75001', '75001 (Addison, TX)'],
  ['00901', '00901 (San Juan, PR)'],
  [500, undefined],
  [2138.5, undefined],
  ['2138.0', undefined],
  ['021381234', undefined],
  ['09001', undefined],
  ['M5V 3L9', undefined],
])('the postal code %j is %s', (value, name) => {
  expect(resolvePostalCode(value)?.displayName).toBe(name)
})

// A state is tried before a country, so "London, CA" asks for California; no London lies there or
// in the US, and the first namesake wins. For "Portland, ME", a null hint gives way to the text's
// own ME, while an empty one counts as an answer, hides ME and leaves the first Portland.
test.each<[string, Parameters<typeof resolveCity>[1], string | undefined]>([
  ['Paris', undefined, 'Paris, IDF'],
  ['Paris,', undefined, 'Paris, IDF'],
  ['Paris, TX', undefined, 'Paris, TX'],
  ['Paris, France', undefined, 'Paris, IDF'],
  ['São  Paulo', undefined, 'Sao Paulo, SP'],
  ['San Jose, CA', undefined, 'San Jose, CA'],
  ['Athens, Georgia', undefined, 'Athens, GA'],
  ['Athens', { country: 'US' }, 'Athens, GA'],
  ['London, Ontario', undefined, 'London, ON'],
  ['London, CA', undefined, 'London, ENG'],
  ['London', { state: 'ENG' }, 'London, ENG'],
  ['Springfield', undefined, 'Springfield, MO'],
  ['Springfield', { state: 'Illinois' }, 'Springfield, IL'],
  ['Springfield, IL, USA', undefined, 'Springfield, IL'],
  ['Portland, ME', { state: null }, 'Portland, ME'],
  ['Portland, ME', { state: '' }, 'Portland, OR'],
  ['Atlantis', { country: 'GR' }, undefined],
])('the city %j with the hint %j is %s', (value, hint, name) => {
  expect(resolveCity(value, hint)?.canonicalName).toBe(name)
})

test('cities show their state in North America, and their country elsewhere', () => {
  const shown = ['Paris', 'Paris, TX', 'Toronto'].map(
    (name) => resolveNamedLocation(name, 'city')?.displayName,
  )
  expect(shown).toEqual(['Paris, FR', 'Paris, TX', 'Toronto, ON'])
  expect(resolveNamedLocation('Paris', 'latitude')).toBeNull()
})

// The limits themselves are valid, and numbers written as text are read.
test.each([
  [90, 180, { lat: 90, lon: 180 }],
  ['40.7', '-74', { lat: 40.7, lon: -74 }],
  [90.0001, 0, null],
  [true, 0, null],
  ['1,234', 0, null],
])('latitude %j, longitude %j', (latitude, longitude, coordinate) => {
  expect(isValidCoordinate(latitude, longitude)).toEqual(coordinate)
})

test('rows become points, and those without a place are counted', () => {
  // The first row keeps its point although "n/a" is no figure, with a null value. The last has no
  // shop, so its coordinate becomes the label and it gets no colorGroup. Ids come from the row's
  // index, hence pt-3 for the second point.
  const rows = [
    { lat: 40.7, lon: -74, sold: 'n/a', shop: 'Soho' },
    { lat: null, lon: 'abc', sold: 1, shop: 'Nowhere' },
    { lat: '', lon: 10, sold: 1, shop: 'Nowhere' },
    { lat: 48.85, lon: 2.35, sold: 1200, shop: null },
  ]
  const tally: UnmatchedTally = new Map()
  const encoding = {
    x: { field: 'shop' },
    y: [{ field: 'sold' }],
    color: { field: 'shop' },
    tooltip: [{ field: 'sold', alias: 'Sold' }],
  }
  expect(resolveCoordinatePoints(rows, 'lat', 'lon', encoding, tally)).toEqual({
    points: [
      {
        id: 'pt-0',
        label: 'Soho',
        coord: { lat: 40.7, lon: -74 },
        value: null,
        count: 1,
        colorGroup: 'Soho',
        tooltipValues: { Sold: 'n/a' },
      },
      {
        id: 'pt-3',
        label: '48.8500, 2.3500',
        coord: { lat: 48.85, lon: 2.35 },
        value: 1200,
        count: 1,
        tooltipValues: { Sold: 1200 },
      },
    ],
    usCount: 1,
    matchedRowCount: 2,
  })
  expect([...tally.keys()]).toEqual(['(null, abc)', '(, 10)'])
  // Just north of the first box, which ends at 49.5, and south of the one that starts at 51.
  expect(isCoordinateInUs({ lat: 49.51, lon: -100 })).toBe(false)
})
