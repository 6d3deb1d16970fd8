/*
 * Turns points and a look into what MapLibre draws: a GeoJSON collection for the source and the
 * layers that read from it. The layers find their data by `SOURCE_ID` and by the properties that
 * `toPointCollection` writes, so those names must stay the same on both sides. A heatmap gets a
 * density layer with circles that fade in close up; other modes get circles, with cluster layers
 * below them where `isClustered` says so.
 */
import type { FeatureCollection, Point } from 'geojson'
import type { ExpressionSpecification, LayerSpecification } from 'maplibre-gl'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import type { MapLook } from '@/frontend/insights/visuals/map/mapLook'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import { toGeoJsonCoord } from '@/shared/insights/gazetteer/geoCoordinate'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'

export const SOURCE_ID = 'ombrith-local-points'
export const CLUSTERS = 'clusters'
export const POINTS = 'unclustered-point'

export const isClustered = ({ mode }: Pick<MapLook, 'mode'>): boolean =>
  mode !== 'points' && mode !== 'heatmap'

/** `index` leads back to the point, for its popup. */
export const toPointCollection = (points: GeoPoint[]): FeatureCollection<Point> => ({
  type: 'FeatureCollection',
  features: points.map(({ coord, value, colorGroup = '' }, index) => ({
    type: 'Feature',
    geometry: { type: 'Point', coordinates: toGeoJsonCoord(coord) },
    properties: { index, value, colorGroup },
  })),
})

/**
 * Takes zoom and value in turn, with the zooms rising. Between two stops the value is linear, and
 * beyond the ends it stays put: `byZoom(7, 0.9, 15, 0.72)` gives 0.81 at zoom 11.
 */
const byZoom = (...stops: number[]): ExpressionSpecification => [
  'interpolate',
  ['linear'],
  ['zoom'],
  ...stops,
]

/**
 * `to-color` takes the first argument that makes a color. A group that isn't in `groupColors`
 * yields null, so the color of the mode steps in.
 */
const pointColor = ({ mode, bubbleColor, pinColor, groupColors }: MapLook): ExpressionSpecification => [
  'to-color',
  ['get', ['get', 'colorGroup'], ['literal', Object.fromEntries(groupColors)]],
  mode === 'bubbles' ? bubbleColor : pinColor,
]

const heatLayers = (look: MapLook, maxValue: number): LayerSpecification[] => {
  const { heatRadius, heatmapStops, theme } = look
  // Each missing stop repeats the one before it, so the ramp has five colors however short the
  // list is: two stops a and b become a, b, b, b, b.
  const [s0 = theme.skyFg, s1 = s0, s2 = s1, s3 = s2, s4 = s3] = heatmapStops
  // Density 0 has to be transparent, or the heatmap would tint the whole map where there are no
  // points. The lower colors let the streets show through, and the top two are used as they come.
  const ramp = [
    [0, 'rgba(0, 0, 0, 0)'],
    [0.2, colorWithAlpha(s0, 0.52)],
    [0.45, colorWithAlpha(s1, 0.74)],
    [0.7, colorWithAlpha(s2, 0.88)],
    [0.88, s3],
    [1, s4],
  ]
  // `Math.max(1, maxValue)` keeps the weight stops rising, as `interpolate` demands, even if the
  // largest value is 0. With a maximum of 200, a value of 100 weighs 0.575. A `heatRadius` of 40
  // becomes 22 at zoom 0, 40 at 9 and 56 at 14. The circles begin at zoom 11 fully transparent and
  // reach their full opacity at 13, so they don't pop up over the heat.
  return [
    {
      id: 'concentration-heatmap',
      type: 'heatmap',
      source: SOURCE_ID,
      paint: {
        'heatmap-weight': ['interpolate', ['linear'], ['get', 'value'], 0, 0.15, Math.max(1, maxValue), 1],
        'heatmap-intensity': byZoom(0, 1, 9, 2.8),
        'heatmap-color': ['interpolate', ['linear'], ['heatmap-density'], ...ramp.flat()],
        'heatmap-radius': byZoom(
          0,
          Math.max(8, Math.round(heatRadius * 0.55)),
          9,
          heatRadius,
          14,
          Math.round(heatRadius * 1.4),
        ),
        'heatmap-opacity': byZoom(7, 0.9, 15, 0.72),
      },
    },
    {
      id: POINTS,
      type: 'circle',
      source: SOURCE_ID,
      minzoom: 11,
      paint: {
        'circle-color': pointColor(look),
        'circle-radius': byZoom(11, 3, 15, 6.5),
        'circle-opacity': byZoom(11, 0, 13, 0.85),
        'circle-stroke-width': 1.5,
        'circle-stroke-color': theme.workspaceBg,
        'circle-stroke-opacity': byZoom(11, 0, 13, 0.9),
      },
    },
  ]
}

/**
 * Only clusters carry `point_count`, so the filter keeps single points out of both layers. The
 * radius goes in steps: 16 below 25 points, 20 from 25 to 99, and 26 from 100 on. The count may
 * overlap other labels, as it would otherwise be hidden in crowded places and leave a bare circle.
 */
const clusterLayers = (
  { clusterColor, theme }: MapLook,
  font: string[] | undefined,
): LayerSpecification[] => [
  {
    id: CLUSTERS,
    type: 'circle',
    source: SOURCE_ID,
    filter: ['has', 'point_count'],
    paint: {
      'circle-color': clusterColor,
      'circle-radius': ['step', ['get', 'point_count'], 16, 25, 20, 100, 26],
      'circle-stroke-width': 2.5,
      'circle-stroke-color': theme.workspaceBg,
    },
  },
  {
    id: 'cluster-count',
    type: 'symbol',
    source: SOURCE_ID,
    filter: ['has', 'point_count'],
    layout: {
      'text-field': ['get', 'point_count_abbreviated'],
      'text-size': 11,
      'text-allow-overlap': true,
      ...(font && { 'text-font': font }),
    },
    paint: { 'text-color': getContrastingTextColor(clusterColor) },
  },
]

/** A font of the style's own labels, upright if there is one: the service lacks the renderer's default. */
export const findStyleFont = (layers: LayerSpecification[]): string[] | undefined => {
  // Other layer types yield false here, and a font given as a `literal` expression holds a nested
  // array; both are passed over, so what remains are plain lists of names.
  const fonts = layers.flatMap((layer) => {
    const font: unknown = layer.type === 'symbol' && layer.layout?.['text-font']
    return Array.isArray(font) && font.every((name) => typeof name === 'string') ? [font] : []
  })
  // One italic name rules out the whole list. If all are italic the first one serves, and without
  // any the result is undefined, which makes `clusterLayers` leave `text-font` out.
  return fonts.find((font) => !/italic/i.test(font.join())) ?? fonts[0]
}

/** What lies above the streets, from the bottom up. */
export const buildDataLayers = (
  look: MapLook,
  maxValue: number,
  font: string[] | undefined,
): LayerSpecification[] =>
  look.mode === 'heatmap'
    ? heatLayers(look, maxValue)
    : [
        ...(isClustered(look) ? clusterLayers(look, font) : []),
        {
          id: POINTS,
          type: 'circle',
          source: SOURCE_ID,
          filter: ['!', ['has', 'point_count']],
          paint: {
            'circle-color': pointColor(look),
            'circle-radius': 6.5,
            'circle-stroke-width': 2,
            'circle-stroke-color': look.theme.workspaceBg,
          },
        },
      ]
