import { countryAliases } from './aliases.mjs'
import { readOutlines } from './outlines.mjs'

/**
 * @import { Sources } from './sources.mjs'
 * @import { Point } from './representativePoint.mjs'
 */

/** Countries too small for the map's outlines, by the names that they have there where those are spelt out. */
const SMALL_COUNTRIES = new Map([
  ['AD', 'Andorra'],
  ['AG', 'Antigua and Barbuda'],
  ['AW', 'Aruba'],
  ['BH', 'Bahrain'],
  ['BB', 'Barbados'],
  ['BM', 'Bermuda'],
  ['CV', 'Cabo Verde'],
  ['KY', 'Cayman Islands'],
  ['CW', 'Curacao'],
  ['GD', 'Grenada'],
  ['HK', 'Hong Kong'],
  ['LI', 'Liechtenstein'],
  ['MO', 'Macao'],
  ['MV', 'Maldives'],
  ['MT', 'Malta'],
  ['MU', 'Mauritius'],
  ['MC', 'Monaco'],
  ['LC', 'Saint Lucia'],
  ['SM', 'San Marino'],
  ['SC', 'Seychelles'],
  ['SG', 'Singapore'],
])

/** The outline goes around the pole, so that its middle is nowhere near it. */
const CENTROIDS = new Map([['Antarctica', /** @type {Point} */ ([0, -78])]])

/** The outlines have no number for Kosovo. */
const KOSOVO = ['XK', 'XKX']

/** @param {Sources} sources */
export const makeCountries = ({ isoCodes }) => {
  const drawn = readOutlines('world-atlas/countries-110m.json', 'countries')
  const small = readOutlines('world-atlas/countries-50m.json', 'countries').flatMap(({ id, centroid }) => {
    const [iso2 = ''] = isoCodes.find(([, , numeric]) => numeric === id) ?? []
    const name = SMALL_COUNTRIES.get(iso2)
    return name ? [{ id, name, centroid }] : []
  })
  return [...drawn, ...small]
    .map(({ id, name, centroid }) => {
      const [iso2 = '', iso3 = ''] = isoCodes.find(([, , numeric]) => numeric === id) ?? []
      const codes = name === 'Kosovo' ? KOSOVO : [iso2, iso3]
      return [name, ...codes, ...(CENTROIDS.get(name) ?? centroid), ...(countryAliases.get(name) ?? [])]
    })
    .sort(([a], [b]) => String(a).localeCompare(String(b), 'en'))
}
