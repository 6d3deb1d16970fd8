import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import { getCityIndex } from './gazetteerIndexes'
import type { LocationMatch } from './locationMatch'
import { normalizeGeoKey } from './normalizeGeoKey'
import type { LocationHint } from './resolveCity'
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

/** The codes of states and postal areas mean other places in other countries, so theirs has to be known. */
const agreesWithCountry = (place: LocationMatch, role: LocationRole, country: unknown): boolean => {
  if (isBlank(country)) return true
  const known = resolveCountry(country) ?? resolveState(country, false)
  return known ? wholeOf(known) === wholeOf(place) : role === 'city'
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
  if (isBlank(city) || !isBlank(state) || !isBlank(country)) return true
  const namesakes = getCityIndex().get(normalizeGeoKey(plainCellText(city)))
  return !namesakes || namesakes.some(([, , itsCountry]) => itsCountry === countryIso2)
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
      (agreesWithCountry(place, role, beside.country) &&
        agreesWithState(place, beside) &&
        (role !== 'postal_code' || agreesWithCity(place, beside))))
  if (isRight) return place
  return place && role === 'postal_code'
    ? 'Only US ZIP codes can be placed'
    : `Unrecognized ${role.replace('_', ' ')}`
}
