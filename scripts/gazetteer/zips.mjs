import { cityFinder } from './findCity.mjs'
import { readPlaces, usPlaces } from './places.mjs'
import { roundPoint } from './representativePoint.mjs'

/**
 * @import { Sources, Zip } from './sources.mjs'
 * @import { Point } from './representativePoint.mjs'
 */

/** Business districts and suburbs that data often name, besides the centre of each city. */
const HUBS = `
10001 10004 10005 10010 10011 10012 10013 10016 10017 10018 10019 10020 10021 10022 10036 11201 11354 10451
02110 02116 02138 02139 02142 06901 07302 08540 19103 20001 20005 20036 20190 22202 27709 30303 33131 33139
60601 60606 60611 75001 75201 77002 80202 89109 90028 90210 90401 91101 94025 94040 94103 94104 94105 94107
94111 94301 94704 95014 98052 98101 98109`.match(/\d+/g)

/** Prefixes outside the states, and those of the forces abroad, whose mail goes through these places. */
const ELSEWHERE = [
  { from: 6, to: 9, state: 'PR', country: 'PR', city: 'San Juan' },
  { from: 340, to: 340, state: 'FL', country: 'US', city: 'Miami' },
  { from: 962, to: 966, state: 'CA', country: 'US', city: 'San Francisco' },
  { from: 969, to: 969, state: 'GU', country: 'GU', city: 'Hagatna' },
]

/** Prefixes that no post goes to. */
const UNUSED = new Set(
  `090 091 092 093 094 095 096 097 098 099 269 343 428 429 529 568 578 579 589 659 694 695 696 697 698 699 715
  732 817 818 819 839 848 849 854 866 867 868 869 886 887 888 892 899 929 987`.match(/\d+/g),
)

/** @param {Point} a @param {Point} b */
const distance = ([x1, y1], [x2, y2]) => Math.hypot((x1 - x2) * Math.cos((y1 * Math.PI) / 180), y1 - y2)

/** @param {Zip[]} zips @param {Point} point */
const findNearest = (zips, point) =>
  zips.reduce(
    (/** @type {Zip | undefined} */ nearest, zip) =>
      nearest && distance(nearest.point, point) <= distance(zip.point, point) ? nearest : zip,
    undefined,
  )

/** @param {string} place */
const toKey = (place) =>
  place
    .toLowerCase()
    .replace(/^st\.? /, 'saint ')
    .replace(/[^a-z]/g, '')

/** @param {string} place */
const toShortForm = (place) =>
  place.replace(/^Saint /, 'St. ').replace(/^Mc([a-z])/, (_, letter) => `Mc${letter.toUpperCase()}`)

/**
 * The ZIP code in the middle of each city, and the hubs.
 * @param {Sources} sources
 * @returns {Map<string, readonly [longitude: number, latitude: number, state: string, city: string]>}
 */
const makeCentralZips = ({ zips, cities }) => {
  const find = cityFinder(cities)
  const ofCities = readPlaces(usPlaces).flatMap(({ code, source }) => {
    if (code === 'PR') return []
    const city = find('US', source, code)
    const key = toKey(source.replace(/ City$/, ''))
    const own = zips.filter(
      ({ state, place }) => state === code && toKey(place.replace(/ City$/, '')) === key,
    )
    return findNearest(own, city.loc.coordinates) ?? []
  })
  const chosen = new Set([...ofCities, ...zips.filter(({ zip }) => HUBS?.includes(zip))])
  const [longitude, latitude] = roundPoint(find('PR', 'San Juan').loc.coordinates)
  return new Map([
    ['00901', [longitude, latitude, 'PR', 'San Juan']],
    ...[...chosen]
      .sort((a, b) => Number(a.zip) - Number(b.zip))
      .map(
        ({ zip, place, state, point }) =>
          /** @type {const} */ ([zip, [...roundPoint(point), state, toShortForm(place)]]),
      ),
  ])
}

/** @param {Zip[]} zips */
const findMiddle = (zips) => {
  let [x, y] = [0, 0]
  for (const { point } of zips) {
    x += point[0] / zips.length
    y += point[1] / zips.length
  }
  return findNearest(zips, [x, y])
}

/**
 * A place in the middle of each three-digit area; an area without places of its own has the one before.
 * @param {Sources} sources
 * @returns {Map<string, [longitude: number, latitude: number, state: string]>}
 */
const makePrefixes = ({ zips, cities }) => {
  const find = cityFinder(cities)
  /** @type {Map<string, Zip[]>} */
  const areas = new Map()
  for (const zip of zips) {
    const prefix = zip.zip.slice(0, 3)
    if (zip.state) areas.set(prefix, [...(areas.get(prefix) ?? []), zip])
  }
  const prefixes = new Map()
  for (let number = 5; number < 1000; number++) {
    const prefix = String(number).padStart(3, '0')
    if (UNUSED.has(prefix)) continue
    const middle = findMiddle(areas.get(prefix) ?? [])
    const elsewhere = ELSEWHERE.find(({ from, to }) => from <= number && number <= to)
    const before = [...prefixes.values()].at(-1)
    if (elsewhere) {
      const { loc } = find(elsewhere.country, elsewhere.city)
      prefixes.set(prefix, [...roundPoint(loc.coordinates), elsewhere.state])
    } else prefixes.set(prefix, middle ? [...roundPoint(middle.point), middle.state] : before)
  }
  return prefixes
}

/** @param {Sources} sources */
export const makeZips = (sources) => ({ zips: makeCentralZips(sources), prefixes: makePrefixes(sources) })
