import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import { resolveCity } from '@/shared/insights/gazetteer/resolveCity'
import { isKnownCountry } from '@/shared/insights/gazetteer/resolveCountry'
import { FIRST_ZIP, LAST_ZIP } from '@/shared/insights/gazetteer/resolvePostalCode'
import { isKnownState } from '@/shared/insights/gazetteer/resolveState'

const POSTAL_VALUE_RE = /^(?=.*\d)[a-z\d][a-z\d -]{2,9}$/i

const looksLikePostalValue = (value: unknown): boolean => {
  if (typeof value === 'number') return Number.isInteger(value) && value >= FIRST_ZIP && value <= LAST_ZIP
  return typeof value === 'string' && POSTAL_VALUE_RE.test(value.trim())
}

/** Whose state or city it is. The state of an order is no place. */
const OWNERS = 'billing|shipping|customer|store|office|hq|home|mail|mailing|address|geo|ship|bill'
const STATE_RE = new RegExp(
  `^(?:(?:us|${OWNERS})_?)?state(?:_?(?:code|name))?$|^(?:state_?)?province(?:_?(?:code|name))?$`,
  'i',
)
const CITY_RE = new RegExp(`^(?:(?:${OWNERS})_?)?city(?:_?name)?$|^(?:town|municipality|metro_?area)$`, 'i')
const COUNTRY_RE = /^(?:country(?:_?(?:name|code))?|nation|iso_?country)$/i
const NO_PLACE_RE =
  /status|workflow|(?:order|account|ticket|payment|task|job|run|sync|lifecycle)_?state|fulfillment/i

type Test = (value: unknown) => boolean

const share = (samples: unknown[], test: Test): number => samples.filter(test).length / samples.length

const isWithin =
  (limit: number): Test =>
  (value) =>
    Math.abs(toFiniteNumber(value) ?? Number.NaN) <= limit

const isWord: Test = (value) => typeof value === 'string' && toFiniteNumber(value) === null

/** A role that a column's name suggests, and its values must bear out. */
interface NamedRole {
  role: GeoRole
  pattern: RegExp
  holds: (samples: unknown[], name: string) => boolean
}

const NAMED_ROLES: NamedRole[] = [
  {
    role: 'latitude',
    pattern: /^(?:lat|latitude|geolat|y_?coord|lat_?deg)$|_lat(?:itude)?$/i,
    holds: (samples) => share(samples, isWithin(90)) >= 0.9,
  },
  {
    role: 'longitude',
    pattern: /^(?:lon|lng|long|longitude|geolon|geolng|x_?coord|lon_?deg)$|_(?:lon|lng|longitude)$/i,
    holds: (samples) => share(samples, isWithin(180)) >= 0.9,
  },
  {
    role: 'postal_code',
    pattern: /^(?:zip|postal|zcta)$|(?:^|_)(?:zip|postal|post)_?code$/i,
    holds: (samples) => share(samples, looksLikePostalValue) >= 0.8,
  },
  {
    role: 'state',
    pattern: STATE_RE,
    holds: (samples) => share(samples, isKnownState) >= 0.7,
  },
  {
    role: 'country',
    pattern: /^(?:nation|iso_?country)$|(?:^|_)country(?:_?(?:name|code))?$/i,
    holds: (samples, name) =>
      share(samples, isKnownCountry) >= 0.5 || (COUNTRY_RE.test(name) && share(samples, isWord) >= 0.9),
  },
  {
    role: 'city',
    pattern: CITY_RE,
    // A map without most of its places tells less than bars.
    holds: (samples) => share(samples, (value) => isWord(value) && resolveCity(value) !== null) >= 0.5,
  },
]

/** Longer than a code: "IT", "PR" and "ML" are departments and units too. */
const isCountryName: Test = (value) =>
  typeof value === 'string' && value.trim().length > 3 && isKnownCountry(value)

/** Longer texts name no country, and take long to compare. */
const LONGEST_NAME = 100

/** Judges by the values alone: most are countries, and not only by their codes. */
const holdsCountries = (samples: unknown[], distinctCount: number): boolean => {
  if (samples.length < 2 || distinctCount > 250) return false
  const mayBeName: Test = (value) =>
    isWord(value) && String(value).length <= LONGEST_NAME && String(value).trim() !== ''
  if (!samples.every(mayBeName)) return false
  return share(samples, isKnownCountry) >= 0.75 && share(samples, isCountryName) >= 0.5
}

export const detectGeoRole = (colName: string, samples: unknown[], distinctCount: number): GeoRole => {
  const name = colName.trim()
  const named = NAMED_ROLES.find(
    ({ pattern, holds }) => pattern.test(name) && (samples.length === 0 || holds(samples, name)),
  )
  if (named) return named.role
  return !NO_PLACE_RE.test(name) && holdsCountries(samples, distinctCount) ? 'country' : 'none'
}
