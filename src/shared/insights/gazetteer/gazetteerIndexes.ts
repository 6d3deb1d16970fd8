/*
 * Builds the maps that lead from a normalized name or code to its gazetteer record, so a lookup
 * has to normalize its text the same way. Countries and states give a key to one record, the first
 * in table order, while cities of the same name stay together in a list.
 */
import { groupBy } from '@/shared/groupBy'
import { once } from '@/shared/once'
import { countryAliasesRaw, usStatesRaw, worldCitiesRaw } from './gazetteerData'
import type { GazetteerCity, GazetteerCountry, GazetteerState } from './gazetteerRecords'
import { normalizeGeoKey } from './normalizeGeoKey'

/** The record that claims a key first keeps it. */
const claim = <T>(index: Map<string, T>, key: string, record: T): void => {
  if (key && !index.has(key)) index.set(key, record)
}

export const withoutSpaces = (key: string): string => key.replaceAll(' ', '')

const buildCountryIndex = (): Map<string, GazetteerCountry> => {
  const index = new Map<string, GazetteerCountry>()
  for (const country of countryAliasesRaw) {
    for (const name of [country.name, country.iso2, country.iso3, ...country.aliases]) {
      const key = normalizeGeoKey(name)
      claim(index, key, country)
      // "U.K." is also written "UK".
      const compact = withoutSpaces(key)
      // Longer names get no spaceless key: "south korea" is not also stored as "southkorea".
      if (compact.length >= 2 && compact.length <= 4) claim(index, compact, country)
    }
  }
  return index
}

interface StateIndices {
  byText: Map<string, GazetteerState>
  /** With and without the leading zero. */
  byFips: Map<string, GazetteerState>
}

const buildStateIndices = (): StateIndices => {
  const byText = new Map<string, GazetteerState>()
  const byFips = new Map<string, GazetteerState>()
  for (const state of usStatesRaw) {
    for (const name of [state.name, state.code, ...state.aliases]) claim(byText, normalizeGeoKey(name), state)
    // Provinces of Canada have an empty code here, and Number('') is 0, so without this check they
    // would claim the key "0".
    if (!state.fips) continue
    byFips.set(state.fips, state)
    // "06" is also stored as "6"; for "11" both forms are the same and the claim changes nothing.
    claim(byFips, String(Number(state.fips)), state)
  }
  return { byText, byFips }
}

const buildCityIndex = (): Map<string, GazetteerCity[]> =>
  groupBy(worldCitiesRaw, ([name]) => normalizeGeoKey(name))

export const getCountryIndex = once(buildCountryIndex)
export const getStateIndices = once(buildStateIndices)
export const getCityIndex = once(buildCityIndex)
