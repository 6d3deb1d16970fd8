import type { GeoRole, LocationRole } from '@/shared/insights/fieldOverride'
import type { MapConfig, MapMode, MapPlacing } from '@/shared/insights/mapConfig'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'

const LOCATION_ROLES: LocationRole[] = ['state', 'country', 'city', 'postal_code']

const countSharedLetters = (name: string, other: string): number => {
  const end = [...name].findIndex((letter, place) => letter !== other[place])
  return end < 0 ? name.length : end
}

/** Of several columns in that role, the one named alike: the country of "ShipCity" is "ShipCountry". */
const findBeside = (place: string | undefined, role: GeoRole, fields: ClassifiedField[]) =>
  fields
    .filter(({ geoRole }) => geoRole === role)
    .map(({ name }) => ({ name, likeness: countSharedLetters(name, place ?? '') }))
    .toSorted((a, b) => b.likeness - a.likeness)[0]?.name

/** Everything that decides where rows are placed. Columns that the settings lack are found by their role. */
export const resolvePlacing = (config: MapConfig, fields: ClassifiedField[]): MapPlacing => {
  const fieldOf = (role: GeoRole) => fields.find(({ geoRole }) => geoRole === role)?.name
  const foundRole = LOCATION_ROLES.find(fieldOf)
  const locationField = config.locationField ?? (foundRole && fieldOf(foundRole))
  const ownRole = fields.find(({ name }) => name === config.locationField)?.geoRole
  return {
    scope: config.scope,
    mode: config.mode,
    latField: config.latField ?? fieldOf('latitude'),
    lonField: config.lonField ?? fieldOf('longitude'),
    locationField,
    locationRole: config.locationRole ?? LOCATION_ROLES.find((role) => role === ownRole) ?? foundRole,
    // Users can't choose these two, and the stored ones may belong to an earlier place column.
    disambiguateStateField: findBeside(locationField, 'state', fields) ?? config.disambiguateStateField,
    disambiguateCountryField: findBeside(locationField, 'country', fields) ?? config.disambiguateCountryField,
    disambiguateCityField: findBeside(locationField, 'city', fields),
    pinOverlay: config.pinOverlay,
  }
}

export const hasLatLon = ({ latField, lonField }: MapConfig): boolean => Boolean(latField && lonField)

export const hasRegion = ({ locationField, locationRole }: MapConfig): boolean =>
  Boolean(locationField && locationRole)

/** The toolbar's coarser choice among the modes. */
export type Segment = 'pins' | 'heatmap' | 'regions' | 'combined'

export const SEGMENT_OF: Record<MapMode, Segment> = {
  points: 'pins',
  clusters: 'pins',
  heatmap: 'heatmap',
  choropleth: 'regions',
  bubbles: 'regions',
  choropleth_with_pins: 'combined',
}

/** Leaving "Combined" also removes the pins that it laid over the regions: nothing else does. */
export const selectMode = (mode: MapMode, { pinOverlay }: MapConfig = {}): MapConfig =>
  mode !== 'choropleth_with_pins' && pinOverlay?.enabled
    ? { mode, pinOverlay: { ...pinOverlay, enabled: false } }
    : { mode }

const MAX_LOOSE_PINS = 150

export const selectSegment = (segment: Segment, placing: MapConfig, rowCount: number): MapConfig => {
  const { latField, lonField, locationRole } = placing
  switch (segment) {
    case 'pins':
      return selectMode(rowCount > MAX_LOOSE_PINS ? 'clusters' : 'points', placing)
    case 'heatmap':
      return selectMode('heatmap', placing)
    case 'regions':
      return selectMode(
        locationRole === 'country' || locationRole === 'state' ? 'choropleth' : 'bubbles',
        placing,
      )
    case 'combined':
      return {
        mode: 'choropleth_with_pins',
        pinOverlay: { enabled: true, latField, lonField, cluster: true },
      }
  }
}
