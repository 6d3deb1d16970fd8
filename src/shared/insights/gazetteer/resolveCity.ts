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
  { state, country }: LocationHint,
): GazetteerCity | undefined => {
  const stateMatch = resolveState(state, false)
  const stateKey = stateMatch?.code?.toLowerCase() ?? toKey(state)
  const countryKey =
    resolveCountry(country)?.countryIso2?.toLowerCase() ??
    stateMatch?.countryIso2?.toLowerCase() ??
    toKey(country)
  const inState = stateKey ? cities.filter(([, admin1]) => normalizeGeoKey(admin1) === stateKey) : []
  const inCountry = countryKey ? cities.filter(([, , iso2]) => iso2.toLowerCase() === countryKey) : []
  return inState.find((city) => inCountry.includes(city)) ?? inState[0] ?? inCountry[0] ?? cities[0]
}

/** A well-known city. A hint chooses between cities of the same name, but never rejects a name. */
export const resolveCity = (value: unknown, hint: LocationHint = {}): LocationMatch | null => {
  if (isBlank(value)) return null
  const { name, inline } = readCity(plainCellText(value).trim())
  const city = chooseNamesake(getCityIndex().get(normalizeGeoKey(name)) ?? [], {
    state: hint.state ?? inline.state,
    country: hint.country ?? inline.country,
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
