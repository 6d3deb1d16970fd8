/** The user's correction of what was detected about a column. An absent member leaves it to detection. */
export interface FieldOverride {
  kind?: FieldKind
  geoRole?: GeoRole
}

export type FieldKind = 'dimension' | 'measure' | 'date' | 'geo'

export type GeoRole = 'none' | 'latitude' | 'longitude' | LocationRole

/** What a column of place names or codes holds. */
export type LocationRole = 'country' | 'state' | 'postal_code' | 'city'
