import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import type { LocationMatch } from './locationMatch'
import { normalizeGeoKey } from './normalizeGeoKey'
import { findCityCountries, type LocationHint } from './resolveCity'
import { resolveCountry } from './resolveCountry'
import { resolveNamedLocation } from './resolveNamedLocation'
import { resolveState } from './resolveState'

/** The other cells of a row that say where it belongs. */
interface PlaceBeside extends LocationHint {
  /** Beside a postal code. */
  city?: unknown
}

/** Some tables list these under the country, others as countries of their own. */
const PART_OF: Record<string, string> = { PR: 'US', HK: 'CN', MO: 'CN', TW: 'CN' }

const wholeOf = ({ countryIso2 = '' }: LocationMatch): string => PART_OF[countryIso2] ?? countryIso2

/**
 * The codes of states and postal areas mean other places in other countries, so theirs has to be known. A city's has to
 * where others share its name, unless its state or the cities around it tell.
 */
const agreesWithCountry = (
  place: LocationMatch,
  value: unknown,
  role: LocationRole,
  { country, state, listCountry }: PlaceBeside,
): boolean => {
  if (isBlank(country)) return true
  const known = resolveCountry(country) ?? resolveState(country, false)
  if (known) return wholeOf(known) === wholeOf(place)
  const isCertain = !isBlank(state) || place.countryIso2 === listCountry || findCityCountries(value).size < 2
  return role === 'city' && isCertain
}

/** "WA" is a state of Australia too, so a state is read as an American one only where the country allows it. */
const agreesWithState = (place: LocationMatch, { state, country }: PlaceBeside): boolean => {
  if (!isBlank(state) && normalizeGeoKey(plainCellText(state)) === normalizeGeoKey(place.code ?? ''))
    return true
  const known = resolveState(state, false)
  const itsCountry = resolveCountry(country)
  if (!known || (itsCountry && wholeOf(itsCountry) !== wholeOf(known))) return true
  return known.countryIso2 === place.countryIso2 && known.code === place.code
}

/** Without a state or a country beside it, a well-known city abroad shows that a code is no ZIP code. */
const agreesWithCity = ({ countryIso2 }: LocationMatch, { city, state, country }: PlaceBeside): boolean => {
  if (!isBlank(state) || !isBlank(country)) return true
  const countries = findCityCountries(city)
  return countries.size === 0 || countries.has(countryIso2 ?? '')
}

/** The place that a cell names, if all that its row says agrees; else why there is none. */
export const findPlaceOfRow = (
  value: unknown,
  role: LocationRole,
  beside: PlaceBeside,
): LocationMatch | string => {
  const place = resolveNamedLocation(value, role, beside)
  const isRight =
    place &&
    (role === 'country' ||
      (agreesWithCountry(place, value, role, beside) &&
        agreesWithState(place, beside) &&
        (role !== 'postal_code' || agreesWithCity(place, beside))))
  if (isRight) return place
  return place && role === 'postal_code'
    ? 'Only US ZIP codes can be placed'
    : `Unrecognized ${role.replace('_', ' ')}`
}
