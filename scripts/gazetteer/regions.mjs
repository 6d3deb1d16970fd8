import { toAscii } from './findCity.mjs'

/** @import { City, Sources } from './sources.mjs' */

/** The usual codes of regions that the data only number. */
const CODES = new Map([
  ['CA.01', 'AB'],
  ['CA.02', 'BC'],
  ['CA.03', 'MB'],
  ['CA.04', 'NB'],
  ['CA.05', 'NL'],
  ['CA.07', 'NS'],
  ['CA.08', 'ON'],
  ['CA.09', 'PE'],
  ['CA.10', 'QC'],
  ['CA.11', 'SK'],
  ['CA.12', 'YT'],
  ['CA.13', 'NT'],
  ['CA.14', 'NU'],
  ['FR.11', 'IDF'],
  ['FR.32', 'HDF'],
  ['FR.44', 'GES'],
  ['FR.52', 'PDL'],
  ['FR.75', 'NAQ'],
  ['FR.76', 'OCC'],
  ['FR.84', 'ARA'],
  ['FR.93', 'PAC'],
])

const KINDS_RE =
  /^(?:State of|Free and Hanseatic City of|Free Hanseatic City of) | (?:Province|Region|Department|District|County|State|City|Governorate|Division|F\.D\.|D\.C\.)$/g

/**
 * A region's short code where it is made of letters, else its name.
 * @param {Sources} sources
 * @returns {(city: City) => string}
 */
export const regionReader =
  ({ regionNames, regionsOf }) =>
  ({ name, country, adminCode }) => {
    if (country === 'US') return adminCode
    const key = `${country}.${adminCode}`
    const region = toAscii(regionNames.get(key) ?? name).replace(KINDS_RE, '')
    const isoCode = Object.entries(regionsOf(country)).find(([, { name }]) => toAscii(name) === region)?.[0]
    const [, letters] = /-([A-Z]{2,3})$/.exec(isoCode ?? '') ?? []
    return CODES.get(key) ?? letters ?? region
  }
