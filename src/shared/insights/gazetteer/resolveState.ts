import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { getStateIndices } from './gazetteerIndexes'
import type { LocationMatch } from './locationMatch'
import { normalizeGeoKey } from './normalizeGeoKey'

/** A state of the US or a province of Canada by name or postal code, or a state by its FIPS number. */
export const resolveState = (value: unknown, allowFips = true): LocationMatch | null => {
  if (isBlank(value)) return null
  const text = plainCellText(value).trim()
  const { byText, byFips } = getStateIndices()
  const state = byText.get(normalizeGeoKey(text)) ?? (allowFips ? byFips.get(text) : undefined)
  if (!state) return null
  const { name, code, country, centroid } = state
  const [lon, lat] = centroid
  return {
    canonicalName: name,
    displayName: name,
    coord: { lon, lat },
    isUs: country === 'US',
    code,
    countryIso2: country,
  }
}

/** Numbers don't count: most of them are no states. */
export const isKnownState = (value: unknown): boolean => resolveState(value, false) !== null
