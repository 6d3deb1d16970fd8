/*
 * Decides which kind of place a column holds, if any, from its name, samples of its values and its
 * number of different values. The name is tried against a table of roles, and a fitting role
 * counts only if enough of the samples bear it out. If none does, the values alone can still show
 * a column of countries; the other roles are never found without a fitting name.
 */
import { toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { GeoRole } from '@/shared/insights/fieldOverride'
import { isKnownCountry, resolveCountry } from '@/shared/insights/gazetteer/resolveCountry'
import { FIRST_ZIP, LAST_ZIP } from '@/shared/insights/gazetteer/resolvePostalCode'
import { isKnownState } from '@/shared/insights/gazetteer/resolveState'

/**
 * Three digits are enough, since a ZIP code that was once a number has lost its leading zeros:
 * 02134 becomes 2134.
 */
const US_ZIP_RE = /^\d{3,5}(?:-\d{4})?$/
/**
 * The lookahead demands a digit somewhere: "SW1A 1AA" fits, "London" doesn't.
 */
const GENERAL_POSTAL_RE = /^(?=.*\d)[a-z\d][a-z\d -]{2,9}$/i

const looksLikePostalValue = (value: unknown): boolean => {
  if (typeof value === 'number') return Number.isInteger(value) && value >= FIRST_ZIP && value <= LAST_ZIP
  if (typeof value !== 'string') return false
  const text = value.trim()
  return US_ZIP_RE.test(text) || GENERAL_POSTAL_RE.test(text)
}

const LAT_NAME_RE = /^(?:lat|latitude|geo_?lat|y_?coord|lat_?deg)$/i
const LAT_SUFFIX_RE = /_lat(?:itude)?$/i
const LON_NAME_RE = /^(?:lon|lng|long|longitude|geo_?lon|geo_?lng|x_?coord|lon_?deg)$/i
const LON_SUFFIX_RE = /_(?:lon|lng|longitude)$/i
const POSTAL_NAME_RE = /^(?:zip|zip_?code|postal|postal_?code|post_?code|zcta)$/i
const POSTAL_SUFFIX_RE = /_(?:zip|postal|post)_?code$/i
const COUNTRY_NAME_RE = /^(?:country|country_?name|country_?code|nation|iso_?country)$/i
const COUNTRY_SUFFIX_RE = /_country(?:_?(?:name|code))?$/i
/** States that things are in, not places. */
const NON_GEO_STATE_NAME_RE =
  /status|workflow|(?:order|account|ticket|payment|task|job|run|sync|lifecycle)_?state|fulfillment/i
const STATE_NAME_RE =
  /^(?:state|state_?code|state_?name|us_?state|province|state_?province|province_?code|province_?name)$/i
const STATE_SUFFIX_RE =
  /^(?:billing|shipping|customer|store|office|hq|home|mail|mailing|address|geo|ship|bill)_?state(?:_?(?:code|name))?$/i
const CITY_NAME_RE = /^(?:city|city_?name|town|municipality|metro_?area)$/i
const CITY_SUFFIX_RE =
  /^(?:billing|shipping|customer|store|office|hq|home|mail|mailing|address|geo|ship|bill)_?city(?:_?name)?$/i

type Test = (value: unknown) => boolean

/**
 * Without samples this is 0 / 0, so NaN, and no comparison with it holds. That is why
 * detectGeoRole asks for the number of samples before it calls holds.
 */
const share = (samples: unknown[], test: Test): number => samples.filter(test).length / samples.length

/**
 * What is no number becomes NaN and fails the comparison, so it counts against the role instead of
 * passing as 0.
 */
const isWithin =
  (limit: number): Test =>
  (value) =>
    Math.abs(toFiniteNumber(value) ?? Number.NaN) <= limit

const isWord: Test = (value) => typeof value === 'string' && toFiniteNumber(value) === null

/** A role that a column's name suggests, and its values must bear out. */
interface NamedRole {
  role: GeoRole
  fits: (name: string) => boolean
  holds: (samples: unknown[], name: string) => boolean
}

const NAMED_ROLES: NamedRole[] = [
  {
    role: 'latitude',
    fits: (name) => LAT_NAME_RE.test(name) || LAT_SUFFIX_RE.test(name),
    holds: (samples) => share(samples, isWithin(90)) >= 0.9,
  },
  {
    role: 'longitude',
    fits: (name) => LON_NAME_RE.test(name) || LON_SUFFIX_RE.test(name),
    holds: (samples) => share(samples, isWithin(180)) >= 0.9,
  },
  {
    role: 'postal_code',
    fits: (name) => POSTAL_NAME_RE.test(name) || POSTAL_SUFFIX_RE.test(name),
    holds: (samples) => share(samples, looksLikePostalValue) >= 0.8,
  },
  {
    role: 'state',
    fits: (name) =>
      !NON_GEO_STATE_NAME_RE.test(name) && (STATE_NAME_RE.test(name) || STATE_SUFFIX_RE.test(name)),
    holds: (samples) => share(samples, isKnownState) >= 0.7,
  },
  {
    role: 'country',
    fits: (name) => COUNTRY_NAME_RE.test(name) || COUNTRY_SUFFIX_RE.test(name),
    // Under a full name such as "country", nine words in ten are enough, even if the gazetteer
    // knows few of them. Under an ending, as in "ship_country", half of the samples must be known
    // countries.
    holds: (samples, name) =>
      share(samples, isKnownCountry) >= 0.5 || (COUNTRY_NAME_RE.test(name) && share(samples, isWord) >= 0.9),
  },
  {
    role: 'city',
    fits: (name) => CITY_NAME_RE.test(name) || CITY_SUFFIX_RE.test(name),
    // Towns aren't looked up here: 17 texts of 20 are enough, whatever they say.
    holds: (samples) => share(samples, isWord) >= 0.85,
  },
]

/** Longer than a code: "IT", "PR" and "ML" are departments and units too. */
const isCountryName: Test = (value) =>
  typeof value === 'string' && value.trim().length > 3 && isKnownCountry(value)

/** Longer texts name no country, and take long to compare. */
const LONGEST_NAME = 100

/** Judges by the values alone: most are countries, more than one, and not only by their codes. */
const holdsCountries = (samples: unknown[], distinctCount: number): boolean => {
  if (distinctCount > 250) return false
  const mayBeName: Test = (value) =>
    isWord(value) && String(value).length <= LONGEST_NAME && String(value).trim() !== ''
  // One sample that can't be a name, a null too, settles it before any is looked up.
  if (!samples.every(mayBeName)) return false
  // Unknown values drop out, but repeated countries stay, so the length counts samples and the set
  // counts countries. France, France, Spain and one unknown text give 3 of 4, just the 0.75
  // needed, and two countries.
  const countries = samples.flatMap((value) => resolveCountry(value)?.canonicalName ?? [])
  const isSeveral = new Set(countries).size > 1
  return isSeveral && countries.length / samples.length >= 0.75 && share(samples, isCountryName) >= 0.5
}

export const detectGeoRole = (colName: string, samples: unknown[], distinctCount: number): GeoRole => {
  const name = colName.trim()
  const named = NAMED_ROLES.find(
    ({ fits, holds }) => fits(name) && (samples.length === 0 || holds(samples, name)),
  )
  if (named) return named.role
  // The name can still forbid it: the texts of an "order_state" aren't searched for countries.
  return !NON_GEO_STATE_NAME_RE.test(name) && holdsCountries(samples, distinctCount) ? 'country' : 'none'
}
