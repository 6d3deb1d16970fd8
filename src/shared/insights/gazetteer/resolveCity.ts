import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { getCityIndex } from './gazetteerIndexes'
import type { GazetteerCity } from './gazetteerRecords'
import type { LocationMatch } from './locationMatch'
import { normalizeGeoKey } from './normalizeGeoKey'
import { resolveCountry } from './resolveCountry'
import { resolveState } from './resolveState'

/** Cells that tell cities of the same name apart. An empty text counts as an answer. */
export interface LocationHint {
  state?: unknown
  country?: unknown
  /** Where the whole list lies, for names that tell nothing of their own. */
  listCountry?: string
}

/** The countries that have a well-known city of this name. */
export const findCityCountries = (name: unknown): Set<string> =>
  new Set(
    getCityIndex()
      .get(toKey(name))
      ?.map(([, , country]) => country),
  )

/** The country of a list in which every name that only one country knows lies in the same. */
export const findListCountry = (names: Iterable<unknown>): string | undefined => {
  const alone = [...new Set(names)].map(findCityCountries).filter(({ size }) => size === 1)
  const found = new Set(alone.flatMap((countries) => [...countries]))
  return found.size === 1 ? [...found][0] : undefined
}

/** "Springfield, IL, USA" brings its own hint. */
const readCity = (text: string): { name: string; inline: LocationHint } => {
  const [name = '', second, third] = text
    .split(',')
    .map((part) => part.trim())
    .filter((part) => part !== '')
  if (second === undefined) return { name: text, inline: {} }
  if (resolveState(second, false)) return { name, inline: { state: second, country: third } }
  return { name, inline: { country: resolveCountry(second) ? second : third } }
}

const toKey = (value: unknown): string =>
  value === undefined || value === null ? '' : normalizeGeoKey(plainCellText(value))

const chooseNamesake = (
  cities: GazetteerCity[],
  { state, country, listCountry }: LocationHint,
): GazetteerCity | undefined => {
  const stateMatch = resolveState(state, false)
  const stateKey = stateMatch?.code?.toLowerCase() ?? toKey(state)
  const countryKey =
    resolveCountry(country)?.countryIso2?.toLowerCase() ??
    stateMatch?.countryIso2?.toLowerCase() ??
    toKey(country)
  const inState = stateKey ? cities.filter(([, admin1]) => normalizeGeoKey(admin1) === stateKey) : []
  const inCountry = countryKey ? cities.filter(([, , iso2]) => iso2.toLowerCase() === countryKey) : []
  return (
    inState.find((city) => inCountry.includes(city)) ??
    inState[0] ??
    inCountry[0] ??
    cities.find(([, , iso2]) => iso2 === listCountry) ??
    cities[0]
  )
}

/** A well-known city. A hint chooses between cities of the same name, but never rejects a name. */
export const resolveCity = (value: unknown, hint: LocationHint = {}): LocationMatch | null => {
  if (isBlank(value)) return null
  const { name, inline } = readCity(plainCellText(value).trim())
  const city = chooseNamesake(getCityIndex().get(normalizeGeoKey(name)) ?? [], {
    state: hint.state ?? inline.state,
    country: hint.country ?? inline.country,
    listCountry: hint.listCountry,
  })
  if (!city) return null
  const [cityName, admin1, country, lon, lat] = city
  return {
    canonicalName: `${cityName}, ${admin1}`,
    displayName: `${cityName}, ${country === 'US' || country === 'CA' ? admin1 : country}`,
    coord: { lon, lat },
    isUs: country === 'US',
    code: admin1,
    countryIso2: country,
  }
}
