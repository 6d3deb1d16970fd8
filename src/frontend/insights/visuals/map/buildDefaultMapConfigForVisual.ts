/*
 * Builds the settings that a map starts with. Choices from an earlier map win where they still
 * fit; gaps are filled from columns recognised by their geographic role, then by fixed defaults.
 * Point maps and region maps share a common base and differ in the modes they accept and in the
 * extras they carry.
 */
import { getBasemap } from '@/frontend/insights/visuals/visualPatch'
import type { GeoRole, LocationRole } from '@/shared/insights/fieldOverride'
import { DEFAULT_CLUSTER_RADIUS_PX, type MapConfig, type MapMode } from '@/shared/insights/mapConfig'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import type { MapVisualType } from '@/shared/insights/visualType'
import { withoutAbsent } from '@/shared/storedValues'

/**
 * The order is the preference: with both a country and a city column, the country is taken.
 */
const LOCATION_ROLES: LocationRole[] = ['country', 'state', 'city', 'postal_code']
/**
 * Undefined is part of the element type so that includes accepts an existing mode that isn't set.
 */
const POINT_MODES: (MapMode | undefined)[] = ['points', 'clusters']
const REGION_MODES: (MapMode | undefined)[] = ['choropleth', 'bubbles', 'choropleth_with_pins']

/** A map's first settings: the useful ones of an earlier map, and the columns that name places. */
export const buildDefaultMapConfigForVisual = (
  visualType: MapVisualType,
  classifiedFields: ClassifiedField[],
  existing: MapConfig = {},
  isStreetBasemapEnabled = false,
): MapConfig => {
  // The first column with the role wins; undefined if there is none.
  const fieldOf = (role: GeoRole) => classifiedFields.find(({ geoRole }) => geoRole === role)?.name
  const foundRole = LOCATION_ROLES.find(fieldOf)
  const latField = existing.latField ?? fieldOf('latitude')
  const lonField = existing.lonField ?? fieldOf('longitude')
  const locationRole = existing.locationRole ?? foundRole
  // Members may be undefined here; withoutAbsent takes care of them on return.
  const common: MapConfig = {
    scope: existing.scope ?? 'auto',
    basemap: getBasemap(isStreetBasemapEnabled),
    latField,
    lonField,
    locationField: existing.locationField ?? (foundRole && fieldOf(foundRole)),
    locationRole,
    disambiguateStateField: fieldOf('state'),
    disambiguateCountryField: fieldOf('country'),
    clusterRadiusPx: existing.clusterRadiusPx ?? DEFAULT_CLUSTER_RADIUS_PX,
    showRegionLabels: existing.showRegionLabels ?? false,
    colorConfig: existing.colorConfig,
  }
  // A mode from another kind of map isn't carried over: 'heatmap' becomes 'clusters'.
  if (visualType === 'geo_points') {
    return withoutAbsent({
      ...common,
      mode: POINT_MODES.includes(existing.mode) ? existing.mode : 'clusters',
    })
  }
  // Countries and states start as filled areas, cities and postal codes as bubbles, unless an
  // earlier region mode is kept.
  const fillsRegions = locationRole === 'country' || locationRole === 'state'
  // Only a city takes the state and country columns found just now. Other roles keep what the
  // earlier map had, possibly nothing.
  const { disambiguateStateField, disambiguateCountryField } = locationRole === 'city' ? common : existing
  // With both coordinates known an overlay is prepared but left disabled, so no pins appear until
  // it is switched on.
  return withoutAbsent({
    ...common,
    mode: REGION_MODES.includes(existing.mode) ? existing.mode : fillsRegions ? 'choropleth' : 'bubbles',
    disambiguateStateField,
    disambiguateCountryField,
    pinOverlay:
      existing.pinOverlay ??
      (latField && lonField ? { enabled: false, latField, lonField, cluster: true } : undefined),
  })
}
