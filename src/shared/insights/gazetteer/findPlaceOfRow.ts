import { isBlank } from '@/shared/insights/engine/values/cells'
import type { LocationRole } from '@/shared/insights/fieldOverride'
import type { LocationMatch } from './locationMatch'
import type { LocationHint } from './resolveCity'
import { resolveCountry } from './resolveCountry'
import { resolveNamedLocation } from './resolveNamedLocation'
import { resolveState } from './resolveState'

/** Some tables list these under the country, others as countries of their own. */
const PART_OF: Record<string, string> = { PR: 'US', HK: 'CN', MO: 'CN', TW: 'CN' }

const wholeOf = ({ countryIso2 = '' }: LocationMatch): string => PART_OF[countryIso2] ?? countryIso2

const contradicts = (place: LocationMatch, { state, country }: LocationHint): boolean => {
  const itsCountry = resolveCountry(country)
  if (itsCountry && wholeOf(itsCountry) !== wholeOf(place)) return true
  const itsState = resolveState(state, false)
  return itsState !== null && itsState.countryIso2 === place.countryIso2 && itsState.code !== place.code
}

const hasZipCodes = (country: unknown): boolean => {
  const known = resolveCountry(country)
  return known ? wholeOf(known) === 'US' : resolveState(country, false)?.isUs === true
}

/** The place that a cell names, given the state and the country in its row; else why there is none. */
export const findPlaceOfRow = (
  value: unknown,
  role: LocationRole,
  beside: LocationHint,
): LocationMatch | string => {
  if (role === 'postal_code' && !isBlank(beside.country) && !hasZipCodes(beside.country))
    return 'Only US ZIP codes can be placed'
  const place = resolveNamedLocation(value, role, beside)
  return place && !contradicts(place, beside) ? place : `Unrecognized ${role.replace('_', ' ')}`
}
