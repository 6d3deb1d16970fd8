import { plainCellText } from '@/shared/grid/rows/cellText'
import { isBlank } from '@/shared/insights/engine/values/cells'
import { usZipsRaw } from './gazetteerData'
import type { LocationMatch } from './locationMatch'

/** What the ZIP codes 00501 and 99950 are as numbers. */
export const FIRST_ZIP = 501
export const LAST_ZIP = 99950

const ZIP_RE = /^(\d{3,5})(?:-\d{4})?$/

/** Leading zeros get lost where codes are kept as numbers. */
const readZip = (value: unknown): string | null => {
  if (isBlank(value)) return null
  if (typeof value === 'number') {
    return Number.isInteger(value) && value >= FIRST_ZIP && value <= LAST_ZIP
      ? String(value).padStart(5, '0')
      : null
  }
  return ZIP_RE.exec(plainCellText(value).trim())?.[1]?.padStart(5, '0') ?? null
}

/** A ZIP code of the US; codes that aren't known one by one lie in the middle of their area. */
export const resolvePostalCode = (value: unknown): LocationMatch | null => {
  const zip = readZip(value)
  const place = zip && (usZipsRaw.zips.get(zip) ?? usZipsRaw.prefixes.get(zip.slice(0, 3)))
  if (!place) return null
  const [lon, lat, state, city] = place
  return {
    canonicalName: zip,
    displayName: `${zip} (${city === undefined ? state : `${city}, ${state}`})`,
    coord: { lon, lat },
    isUs: true,
    code: state,
    countryIso2: 'US',
  }
}
