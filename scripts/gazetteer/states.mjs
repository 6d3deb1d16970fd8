/*
 * Makes one flat row for each Canadian province and each US state or territory. The provinces come
 * from the fixed table here, while US names, ids and middles are read from the atlas outlines and
 * joined to postal codes by name. Both get the same fields before `makeStates` flattens them.
 */
import { stateAliases } from './aliases.mjs'
import { readOutlines } from './outlines.mjs'

/**
 * @import { Sources } from './sources.mjs'
 * @import { Point } from './representativePoint.mjs'
 */

/** @type {{ name: string, code: string, centroid: Point }[]} */
const PROVINCES = [
  { name: 'Alberta', code: 'AB', centroid: [-114.5, 54.5] },
  { name: 'British Columbia', code: 'BC', centroid: [-124.8, 54.7] },
  { name: 'Manitoba', code: 'MB', centroid: [-97.4, 54.9] },
  { name: 'New Brunswick', code: 'NB', centroid: [-66.4, 46.6] },
  { name: 'Newfoundland and Labrador', code: 'NL', centroid: [-57.6, 53.1] },
  { name: 'Northwest Territories', code: 'NT', centroid: [-119.2, 65.2] },
  { name: 'Nova Scotia', code: 'NS', centroid: [-63.3, 45.2] },
  { name: 'Nunavut', code: 'NU', centroid: [-92.7, 65.6] },
  { name: 'Ontario', code: 'ON', centroid: [-86.1, 50.0] },
  { name: 'Prince Edward Island', code: 'PE', centroid: [-63.3, 46.4] },
  { name: 'Quebec', code: 'QC', centroid: [-71.8, 53.4] },
  { name: 'Saskatchewan', code: 'SK', centroid: [-105.9, 54.4] },
  { name: 'Yukon', code: 'YT', centroid: [-135.5, 63.6] },
]

/** Not among the states of the postal data. */
const TERRITORIES = new Map([
  ['American Samoa', 'AS'],
  ['Commonwealth of the Northern Mariana Islands', 'MP'],
  ['Guam', 'GU'],
  ['Puerto Rico', 'PR'],
  ['United States Virgin Islands', 'VI'],
])

/** @param {Sources} sources */
export const makeStates = ({ stateCodes }) => {
  const states = readOutlines('us-atlas/states-10m.json', 'states')
    .map(({ id, name, centroid }) => {
      // Names must match exactly. One that neither map knows throws below, and so does an empty
      // postal code, which `??` doesn't replace.
      const code = stateCodes.get(name) ?? TERRITORIES.get(name)
      if (!code) throw new Error(`${name} has no postal code.`)
      return { name, code, fips: id, country: 'US', centroid }
    })
    .sort((a, b) => a.name.localeCompare(b.name, 'en'))
  const provinces = PROVINCES.map((province) => ({ ...province, fips: '', country: 'CA' }))
  // Aliases follow the six fixed columns, so rows differ in length: Alberta gives its name, AB, an
  // empty id, CA, -114.5, 54.5, then any aliases.
  return [...provinces, ...states].map(({ name, code, fips, country, centroid }) => [
    name,
    code,
    fips,
    country,
    ...centroid,
    ...(stateAliases.get(code) ?? []),
  ])
}
