import { cityFinder } from './findCity.mjs'
import { readPlaces, usNamesakes, usPlaces, usSecondNames, worldPlaces } from './places.mjs'
import { regionReader } from './regions.mjs'
import { roundPoint } from './representativePoint.mjs'

/** @import { City, Sources } from './sources.mjs' */

/** @param {Sources} sources @returns {[name: string, admin1: string, country: string, longitude: number, latitude: number][]} */
export const makeCities = (sources) => {
  const find = cityFinder(sources.cities)
  const readRegion = regionReader(sources)
  /** @param {string} name @param {City} city @param {string} [region] */
  const toRow = (name, city, region = readRegion(city)) => {
    const [longitude, latitude] = roundPoint(city.loc.coordinates)
    const country = city.country === 'PR' ? 'US' : city.country
    return /** @type {[string, string, string, number, number]} */ ([
      name,
      region,
      country,
      longitude,
      latitude,
    ])
  }
  /** @param {string} list */
  const inStates = (list) =>
    readPlaces(list).flatMap(({ code, names, source }) => {
      const city = code === 'PR' ? find('PR', source) : find('US', source, code)
      return names.map((name) => ({ name, city, region: code }))
    })

  const world = readPlaces(worldPlaces).flatMap(({ code, names, source }) =>
    names.map((name) => toRow(name, find(code, source))),
  )
  const us = inStates(usPlaces).sort((a, b) => b.city.population - a.city.population)
  const others = [...us, ...inStates(usNamesakes), ...inStates(usSecondNames)]
  return [...world, ...others.map(({ name, city, region }) => toRow(name, city, region))]
}
