/*
 * Creates the map library's map in a container, lays the points over its style and returns the
 * handle that drives it. Nothing can be drawn before the style arrives, so the source and layers
 * are added on style.load, and update only stores its content until then. The handlers share the
 * current geoData and look, which update replaces, so popups and fits use the newest. After
 * dispose, a flag silences handlers and promises that finish late.
 */
import { type GeoJSONSource, type MapLayerMouseEvent, Popup, setWorkerUrl, Map as TileMap } from 'maplibre-gl'
import workerUrl from 'maplibre-gl/dist/maplibre-gl-worker.mjs?url'
import { isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { BasemapHandle, BasemapProps } from '@/frontend/insights/visuals/map/basemap'
import { pointTooltip } from '@/frontend/insights/visuals/map/mapTooltips'
import { isPair, roundTo } from '@/frontend/insights/visuals/map/outline/outlineView'
import { pageZoom } from '@/frontend/ui/pageZoom'
import { getActivePoints } from '@/shared/insights/engine/geo/geoData'
import { toGeoJsonCoord } from '@/shared/insights/gazetteer/geoCoordinate'
import { STYLE_URL_DARK, STYLE_URL_LIGHT } from '@/shared/insights/streetTiles'
import { OPENING_VIEWS, planCameraFit } from './streetCamera'
import {
  buildDataLayers,
  CLUSTERS,
  findStyleFont,
  isClustered,
  POINTS,
  SOURCE_ID,
  toPointCollection,
} from './streetLayers'

// Has to happen before the first map is created, since that starts the workers.
setWorkerUrl(workerUrl)

type StreetContent = Pick<BasemapProps, 'geoData' | 'look'>

interface StreetMapSetup extends StreetContent, Pick<BasemapProps, 'viewport' | 'onViewportChange'> {
  /** The style has come, and the points are on it. */
  onLoad: () => void
  onError: (error: unknown) => void
}

export interface StreetMap extends BasemapHandle {
  /** Changes points or colours. Another style or clustering needs a new map. */
  update: (content: StreetContent) => void
  dispose: () => void
}

/** Only the style and its tiles come from the network; the points never leave the page. Throws without WebGL. */
export const createStreetMap = (container: HTMLElement, setup: StreetMapSetup): StreetMap => {
  let { geoData, look } = setup
  const { streetZoom: zoom, streetCenter: center } = setup.viewport
  // A saved zoom counts only together with a valid centre. Without both, the map opens on the
  // scope's view and is fitted to the points once they are on it.
  const savedView = Number.isFinite(zoom) && isPair(center) ? { zoom, center } : undefined
  let style = isDarkTheme(look.theme) ? STYLE_URL_DARK : STYLE_URL_LIGHT
  let isDisposed = false
  let font: string[] | undefined

  // The drawing buffer is preserved because capturePng reads the canvas after the frame is done,
  // when it could otherwise be blank.
  const map = new TileMap({
    container,
    style,
    ...(savedView ?? OPENING_VIEWS[geoData.resolvedScope]),
    attributionControl: false,
    pixelRatio: window.devicePixelRatio * pageZoom(),
    canvasContextAttributes: { preserveDrawingBuffer: true },
  })
  const popup = new Popup({ closeButton: false, closeOnClick: false, offset: 12, maxWidth: 'none' })
  const getSource = () => map.getSource<GeoJSONSource>(SOURCE_ID)

  const fitMapToPoints = () => {
    const move = planCameraFit(look.scope, geoData.resolvedScope, getActivePoints(geoData))
    if (move.kind === 'fit') map.fitBounds(move.bounds, { ...move, duration: 300 })
    else map.flyTo({ ...move, duration: 300 })
  }
  const drawLayers = () => {
    for (const layer of buildDataLayers(look, geoData.maxValue, font)) {
      // The library refuses a second layer with the same id. Adding each one anew on top also
      // keeps the order of buildDataLayers.
      if (map.getLayer(layer.id)) map.removeLayer(layer.id)
      map.addLayer(layer)
    }
  }
  // Runs for every style that loads, including the light one after a failure: a new style arrives
  // without our source and layers, and may have other fonts.
  const addDataLayers = () => {
    font = findStyleFont(map.getStyle().layers)
    map.addSource(SOURCE_ID, {
      type: 'geojson',
      data: toPointCollection(getActivePoints(geoData)),
      cluster: isClustered(look),
      clusterMaxZoom: 14,
      clusterRadius: look.clusterRadius,
    })
    drawLayers()
    if (!savedView) fitMapToPoints()
    setup.onLoad()
  }
  const zoomIntoCluster = async ({ features: [cluster] = [] }: MapLayerMouseEvent) => {
    if (cluster?.geometry.type !== 'Point') return
    const center = cluster.geometry.coordinates
    // New points may have dissolved the cluster meanwhile.
    const zoom = await getSource()
      ?.getClusterExpansionZoom(cluster.properties.cluster_id)
      .catch(() => undefined)
    // The answer may come after the map is gone. Stopping half a level past the zoom at which the
    // cluster splits, such as 7.5 for 7, sets its parts further apart.
    if (zoom !== undefined && isPair(center) && !isDisposed)
      map.easeTo({ center, zoom: Math.min(16, zoom + 0.5) })
  }
  const showPopup = ({ features }: MapLayerMouseEvent) => {
    // The index counts within the active points, so this list must have the order of the one last
    // given to the source.
    const point = getActivePoints(geoData)[features?.[0]?.properties.index]
    if (!point) return
    const markup = pointTooltip(point, geoData, look.groupColors.get(point.colorGroup ?? ''))
    popup.setLngLat(toGeoJsonCoord(point.coord)).setHTML(markup)
    // This runs at every move of the mouse; adding an open popup again would take it down and
    // rebuild it.
    if (!popup.isOpen()) popup.addTo(map)
  }
  const setCursor = (cursor: string) => () => {
    map.getCanvas().style.cursor = cursor
  }

  map.on('style.load', addDataLayers)
  // The first error under the dark style switches to the light one. An error under the light
  // style, whether chosen or fallen back to, is reported.
  map.on('error', ({ error }) => {
    if (isDisposed) return
    if (style === STYLE_URL_LIGHT) return setup.onError(error)
    style = STYLE_URL_LIGHT
    // Without diffing, the style is loaded from scratch, so style.load fires and the points are
    // added again.
    map.setStyle(style, { diff: false })
  })
  map.on('moveend', () => {
    // Moves before the points are there aren't reported. Later ones are, whether made by the user
    // or by a fit.
    if (isDisposed || !getSource()) return
    const { lng, lat } = map.getCenter()
    setup.onViewportChange({
      streetZoom: roundTo(map.getZoom(), 2),
      streetCenter: [roundTo(lng, 5), roundTo(lat, 5)],
    })
  })
  map.on('click', CLUSTERS, zoomIntoCluster)
  map.on('mousemove', POINTS, showPopup)
  map.on('mouseleave', POINTS, () => popup.remove())
  map.on('mouseenter', [CLUSTERS, POINTS], setCursor('pointer'))
  map.on('mouseleave', [CLUSTERS, POINTS], setCursor(''))

  return {
    fitToData: fitMapToPoints,
    zoomIn: () => map.zoomIn({ duration: 220 }),
    zoomOut: () => map.zoomOut({ duration: 220 }),
    // Null while the source is absent, tiles are loading or the camera moves, so no half-drawn
    // picture is captured.
    capturePng: () =>
      getSource() && map.loaded() && !map.isMoving() ? map.getCanvas().toDataURL('image/png') : null,
    update: (content) => {
      const before = { geoData, look }
      ;({ geoData, look } = content)
      const source = getSource()
      if (!source) return
      // Compared by identity: changed points must come in a new geoData object, or the source
      // keeps the old ones.
      if (geoData !== before.geoData) source.setData(toPointCollection(getActivePoints(geoData)))
      drawLayers()
      // Only another scope moves the camera; new points or colours leave it where the user put it.
      if (look.scope !== before.look.scope) fitMapToPoints()
    },
    dispose: () => {
      // Set first, so that events fired during removal already find it.
      isDisposed = true
      popup.remove()
      map.remove()
    },
  }
}
