import type { GeoRole } from '@/shared/insights/fieldOverride'
import type { LocationMatch } from './locationMatch'
import { type LocationHint, resolveCity } from './resolveCity'
import { resolveCountry } from './resolveCountry'
import { resolvePostalCode } from './resolvePostalCode'
import { resolveState } from './resolveState'

/** The place that a cell of a column in that role names; the hint is for cities. */
export const resolveNamedLocation = (
  value: unknown,
  role: GeoRole | undefined,
  hint?: LocationHint,
): LocationMatch | null => {
  switch (role) {
    case 'country':
      return resolveCountry(value)
    case 'state':
      return resolveState(value)
    case 'postal_code':
      return resolvePostalCode(value)
    case 'city':
      return resolveCity(value, hint)
    default:
      return null
  }
}
