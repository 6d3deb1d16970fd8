/*
 * Picks the online street basemap when the flag is set, otherwise the offline vector one.
 */
import type { MapConfig } from '@/shared/insights/mapConfig'

export const getBasemap = (isStreetBasemapEnabled: boolean): MapConfig['basemap'] =>
  isStreetBasemapEnabled ? 'online_street' : 'offline_vector'
