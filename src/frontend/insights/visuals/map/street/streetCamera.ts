/*
 * Plans one camera move for a street map and leaves making it to the caller. A scope with a box of
 * its own wins, then the whole world, and only then do the points decide: none, one or several of
 * them each lead to another move.
 */
import { toGeoJsonCoord } from '@/shared/insights/gazetteer/geoCoordinate'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { MapScope, OutlineName } from '@/shared/insights/mapConfig'
import { boxAround, type Pair } from '@/shared/insights/outlines/outline'

type Bounds = [west: number, south: number, east: number, north: number]

type CameraMove =
  | { kind: 'fit'; bounds: Bounds; padding: number; maxZoom?: number }
  | { kind: 'fly'; center: Pair; zoom: number }

const US_BOUNDS: Bounds = [-125, 24, -66, 50]

/**
 * Partial because a scope without a box is meant to fall through to the later checks in
 * `planCameraFit`.
 */
const SCOPE_BOUNDS: Partial<Record<MapScope, Bounds>> = {
  us: US_BOUNDS,
  north_america: [-168, 7, -52, 72],
  south_america: [-83, -56, -34, 13],
  europe: [-12, 35, 42, 71],
  africa: [-20, -36, 53, 38],
  asia: [26, -10, 150, 72],
  oceania: [110, -48, 180, 0],
}

const WHOLE_WORLD: CameraMove = { kind: 'fly', center: [0, 20], zoom: 1.5 }

/** Where a map stands until its style is there. */
export const OPENING_VIEWS: Record<OutlineName, { center: Pair; zoom: number }> = {
  us: { center: [-96.5, 38.5], zoom: 3.2 },
  world: { center: [0, 22], zoom: 1.4 },
}

/** Moves the camera to the chosen scope, or else to the points. */
export const planCameraFit = (
  scope: MapScope,
  resolvedScope: OutlineName,
  points: GeoPoint[],
): CameraMove => {
  const bounds = SCOPE_BOUNDS[scope]
  if (bounds) return { kind: 'fit', bounds, padding: 32 }
  if (scope === 'world') return WHOLE_WORLD
  const positions = points.map(({ coord }) => toGeoJsonCoord(coord))
  const [first] = positions
  // With no points there is nothing to frame, so the outline decides.
  if (!first) return resolvedScope === 'us' ? { kind: 'fit', bounds: US_BOUNDS, padding: 36 } : WHOLE_WORLD
  if (positions.length === 1) return { kind: 'fly', center: first, zoom: 11 }
  const { west, south, east, north } = boxAround(positions)
  // Points that lie close together make a tiny box, and `maxZoom` stops the fit at 13 instead of
  // going as near as the map allows.
  return { kind: 'fit', bounds: [west, south, east, north], padding: 48, maxZoom: 13 }
}
