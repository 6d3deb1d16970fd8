/** Longitude first, in decimal degrees. */
type GazetteerPoint = [longitude: number, latitude: number]

export interface GazetteerCountry {
  /** As the world map's outline has it. */
  name: string
  /** Empty, like `iso3`, for two that have no code. */
  iso2: string
  iso3: string
  centroid: GazetteerPoint
  aliases: string[]
}

export type CountryRow = [
  name: string,
  iso2: string,
  iso3: string,
  longitude: number,
  latitude: number,
  ...aliases: string[],
]

export const readCountry = ([name, iso2, iso3, lon, lat, ...aliases]: CountryRow): GazetteerCountry => ({
  name,
  iso2,
  iso3,
  centroid: [lon, lat],
  aliases,
})

/** A state of the US or a province of Canada. */
export interface GazetteerState {
  /** As the US map's outline has it. */
  name: string
  code: string
  /** Two digits; empty in Canada. */
  fips: string
  country: 'US' | 'CA'
  centroid: GazetteerPoint
  aliases: string[]
}

export type StateRow = [
  name: string,
  code: string,
  fips: string,
  country: 'US' | 'CA',
  longitude: number,
  latitude: number,
  ...aliases: string[],
]

export const readState = ([name, code, fips, country, lon, lat, ...aliases]: StateRow): GazetteerState => ({
  name,
  code,
  fips,
  country,
  centroid: [lon, lat],
  aliases,
})

export type GazetteerZip = [longitude: number, latitude: number, state: string, city: string]

/** The area of all ZIP codes that begin with the same three digits. */
export type GazetteerZipPrefix = [longitude: number, latitude: number, state: string]

/** `admin1` is the region's short code or, where it has none of letters, its name. */
export type GazetteerCity = [
  name: string,
  admin1: string,
  country: string,
  longitude: number,
  latitude: number,
]
