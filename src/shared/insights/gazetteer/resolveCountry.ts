/*
 * Turns a cell into a country's place on the map by looking its normalized text up in one shared
 * index. Blank cells and unknown texts end as null, which is what the yes-or-no check at the end
 * rests on.
 */
import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { getCountryIndex, withoutSpaces } from './gazetteerIndexes'
import type { LocationMatch } from './locationMatch'
import { normalizeGeoKey } from './normalizeGeoKey'

/** By name, ISO code or another common name. */
export const resolveCountry = (value: unknown): LocationMatch | null => {
  if (isBlank(value)) return null
  const index = getCountryIndex()
  const key = normalizeGeoKey(plainCellText(value))
  // The key with its spaces goes first; the one without them is only a second try.
  const country = index.get(key) ?? index.get(withoutSpaces(key))
  if (!country) return null
  const { name, iso2, centroid } = country
  const [lon, lat] = centroid
  // A country without an ISO code gets neither `code` nor `countryIso2`, and `isUs` is false.
  return {
    canonicalName: name,
    displayName: name,
    coord: { lon, lat },
    isUs: iso2 === 'US',
    ...(iso2 && { code: iso2, countryIso2: iso2 }),
  }
}

export const isKnownCountry = (value: unknown): boolean => resolveCountry(value) !== null
