/*
 * Works out which part of an outline is in sight: on opening, from a stored viewport, after a
 * click on zoom or a cluster, on one country, or after panning. The functions return a new view
 * and leave the given one as it was. Centres are in view coordinates, which differ by outline, so
 * degrees must pass through toViewCoordinates or projectWorldCenter before they are used as a
 * centre. What toViewport rounds for storing, restoreView later reads back.
 */
import type { Continent, MapScope, MapViewport, OutlineName } from '@/shared/insights/mapConfig'
import { boxAround, middleOf, type Outline, type Pair } from '@/shared/insights/outlines/outline'
import { computeFeatureFocus, projectWorldCenter } from '@/shared/insights/outlines/worldOutline'

/** The part of an outline that is shown. */
export interface OutlineView {
  zoom: number
  /** Projected on the world, degrees on the United States. Absent: the outline's middle. */
  center?: Pair
}

/** The width of a drawn degree as a share of its height. */
export const US_ASPECT = 0.75

export const MIN_ZOOM = 0.85
export const MAX_ZOOM = 14
/** Clicks can't zoom in further, but the wheel can. */
const MAX_CLICKED_ZOOM = 12
const ZOOM_STEP = 1.45

/**
 * Centres are in degrees here and are projected when read.
 */
const CONTINENTS: Record<Continent, [zoom: number, lon: number, lat: number]> = {
  north_america: [2.2, -100, 46],
  south_america: [2.4, -60, -20],
  europe: [3.8, 14, 53],
  africa: [2.3, 19, 2],
  asia: [2.1, 94, 32],
  oceania: [3.2, 140, -26],
}

export const isContinent = (scope: MapScope): scope is Continent => Object.hasOwn(CONTINENTS, scope)

/**
 * Going back through Number drops trailing zeros: 1.50 becomes 1.5.
 */
export const roundTo = (value: number, decimals: number): number => Number(value.toFixed(decimals))

/**
 * Guards values from storage: NaN, infinities, numeric strings and lists of another length are
 * refused.
 */
export const isPair = (value: unknown): value is Pair =>
  Array.isArray(value) && value.length === 2 && value.every(Number.isFinite)

export const getScopeDefaultViewport = (scope: MapScope): OutlineView => {
  if (!isContinent(scope)) return { zoom: 1 }
  const [zoom, ...center] = CONTINENTS[scope]
  return { zoom, center: projectWorldCenter(center) }
}

/**
 * Zoom and centre are restored independently, so a broken centre doesn't cost the user a valid
 * zoom.
 */
export const restoreView = ({ zoom, center }: MapViewport, scope: MapScope): OutlineView => {
  const usual = getScopeDefaultViewport(scope)
  return {
    zoom: zoom !== undefined && Number.isFinite(zoom) ? zoom : usual.zoom,
    center: isPair(center) ? center : usual.center,
  }
}

export const toViewport = ({ zoom, center }: OutlineView, outline: OutlineName): MapViewport => ({
  zoom: roundTo(zoom, 3),
  center: center && [roundTo(center[0], 4), roundTo(center[1], 4)],
  outline,
})

export const toViewCoordinates = (position: number[], outline: OutlineName): Pair => {
  const [lon = 0, lat = 0] = position
  return outline === 'world' ? projectWorldCenter(position) : [lon, lat]
}

/**
 * Multiplies up to the limit for clicks, so 10 × 1.45 gives 12. The outer maximum keeps a view
 * that is already closer where it is.
 */
const closer = (zoom: number, factor: number) =>
  Math.max(zoom, Math.min(MAX_CLICKED_ZOOM, roundTo(zoom * factor, 2)))

export const zoomedIn = (view: OutlineView): OutlineView => ({ ...view, zoom: closer(view.zoom, ZOOM_STEP) })

export const zoomedOut = (view: OutlineView): OutlineView => ({
  ...view,
  zoom: Math.max(MIN_ZOOM, roundTo(view.zoom / ZOOM_STEP, 2)),
})

export const zoomedOnCluster = (
  { zoom }: OutlineView,
  position: Pair,
  outline: OutlineName,
): OutlineView => ({
  zoom: closer(zoom, 2),
  center: toViewCoordinates(position, outline),
})

/**
 * Undefined when no shape has exactly this name or no focus can be computed for it.
 */
export const getGeoRegionFocus = ({ shapes }: Outline, country: string): OutlineView | undefined => {
  const shape = shapes.find(({ properties }) => properties.name === country)
  const focus = shape && computeFeatureFocus(shape)
  return focus && { zoom: focus.zoom, center: projectWorldCenter(focus.center) }
}

/** Moves the view by a tenth of its width for each step. */
export const panned = (view: OutlineView, [east, north]: Pair, { name, shapes }: Outline): OutlineView => {
  // Measured in view coordinates, so that the step has the same unit as the centre it is added to.
  const box = boxAround(
    shapes.flatMap(({ geometry }) => geometry.coordinates.flat(2)).map((at) => toViewCoordinates(at, name)),
  )
  const [x, y] = view.center ?? middleOf(box)
  // An outline 360 wide at zoom 4 shows 90 of it, so a step is 9.
  const step = (box.east - box.west) / view.zoom / 10
  // Projected positions grow downwards and degrees of latitude upwards, hence the opposite signs
  // for north.
  return { ...view, center: [x + east * step, y + (name === 'world' ? -north : north) * step] }
}
