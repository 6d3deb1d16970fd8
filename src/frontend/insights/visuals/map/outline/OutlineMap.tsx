/*
 * Draws the offline map and keeps track of where the user has moved it. The outer component waits
 * for the outline and a measured size, then the inner one turns data, look and view into a chart
 * option. Dragging reports back through `roamed` and is stored after a rest, while buttons, keys
 * and clicks set a new `view` and mostly store it at once. Clusters follow the zoom with a short
 * delay of their own.
 */
import type { ECElementEvent } from 'echarts/core'
import { CircleAlert } from 'lucide-react'
import {
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { ChartCanvas } from '@/frontend/insights/charts/ChartCanvas'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { useEntrance } from '@/frontend/insights/motion/entrance'
import type { BasemapProps } from '@/frontend/insights/visuals/map/basemap'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { useSize } from '@/frontend/ui/useSize'
import type { GeoPoint } from '@/shared/insights/gazetteer/resolveCoordinatePoints'
import type { MapViewport } from '@/shared/insights/mapConfig'
import type { Outline, Pair } from '@/shared/insights/outlines/outline'
import { buildGeoMapOption, measureDegree } from './buildGeoMapOption'
import { GeoClusterEngine, mapZoomToClusterZoom, screenAt } from './clusters'
import { CLUSTERS_ID } from './markSeries'
import {
  getGeoRegionFocus,
  getScopeDefaultViewport,
  isPair,
  type OutlineView,
  panned,
  restoreView,
  toViewport,
  zoomedIn,
  zoomedOnCluster,
  zoomedOut,
} from './outlineView'
import { useOutline } from './useOutline'

const RECLUSTER_AFTER_MS = 160
const STORE_AFTER_MS = 300
/**
 * Compared with the lesser of the width and twice the height: 1000 by 300 counts as 600 and is
 * small, 1000 by 320 counts as 640 and is not.
 */
const SMALL_MAP_PX = 640

const ARROWS: Record<string, Pair> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
}

/**
 * Split into two memos because building the index is the costly part: a new zoom or map size only
 * queries the existing engine again. Without points there is no engine and the result is
 * undefined.
 */
const useClusters = (
  points: GeoPoint[] | undefined,
  outline: Outline,
  radius: number,
  clusterZoom: number,
  degreePx: number,
) => {
  const engine = useMemo(
    () => (points?.length ? new GeoClusterEngine(points, outline, radius) : undefined),
    [points, outline, radius],
  )
  return useMemo(() => engine?.getClusters(clusterZoom, degreePx), [engine, clusterZoom, degreePx])
}

const DrawnOutline = (props: BasemapProps & { outline: Outline; degreePx: number; isSmall: boolean }) => {
  const { geoData, look, legend, outline, isSmall, degreePx, motion } = props
  const { viewport, onViewportChange, onReset, ref } = props
  const canvas = useRef<VisualExportHandle>(null)
  // `view` is part of the chart option. `roamed` isn't, so that dragging the map redraws nothing.
  const [view, setView] = useState(() => ({ ...restoreView(viewport, look.scope), id: 0 }))
  const [roamed, setRoamed] = useState<OutlineView>()
  // A whole number, so small zooms change nothing: on the world outline 4 and 4.3 both give 5, and
  // the clusters stay as they are.
  const [clusterZoom, setClusterZoom] = useState(mapZoomToClusterZoom(view.zoom, outline.name))
  // Where the map is now. Further moves must start from here, since `view` is out of date once the
  // user has dragged the map.
  const live = roamed ?? view

  // An effect event calls the latest `onViewportChange` without being a dependency, so a new
  // callback from the parent doesn't restart the timers.
  const store = useEffectEvent((rested: OutlineView) => onViewportChange(toViewport(rested, outline.name)))
  useEffect(() => {
    if (!roamed) return
    // Each move sets a new `roamed`, and the cleanup then drops both timers. So they fire only
    // after the map has rested, first for the clusters and later for the stored viewport.
    const timers = [
      setTimeout(() => setClusterZoom(mapZoomToClusterZoom(roamed.zoom, outline.name)), RECLUSTER_AFTER_MS),
      setTimeout(() => store(roamed), STORE_AFTER_MS),
    ]
    return () => timers.forEach(clearTimeout)
  }, [roamed, outline])

  const show = (next: OutlineView) => {
    // The new id is what makes the chart take over this view, even if its zoom and centre equal
    // those of the last one.
    setView({ ...next, id: view.id + 1 })
    // Makes `live` fall back to the new view and cancels the pending timers, which would otherwise
    // store the position from before.
    setRoamed(undefined)
    setClusterZoom(mapZoomToClusterZoom(next.zoom, outline.name))
  }
  // Stores at once, because `show` clears `roamed` and so no timer will do it. `more` comes last
  // and can add to the viewport, as a focused region does.
  const applyProgrammaticViewport = (next: OutlineView, more?: MapViewport) => {
    show(next)
    onViewportChange({ ...toViewport(next, outline.name), ...more })
  }
  // Without a dependency list the handle is renewed on every render, so its zooms start from the
  // current `live`.
  useImperativeHandle(ref, () => ({
    zoomIn: () => applyProgrammaticViewport(zoomedIn(live)),
    zoomOut: () => applyProgrammaticViewport(zoomedOut(live)),
    // Only shows the view: unlike the zooms, it doesn't call `onViewportChange`.
    fitToData: () => show(getScopeDefaultViewport(look.scope)),
    capturePng: () => canvas.current?.getDataURL?.(look.theme.workspaceBg) ?? null,
  }))

  const handleChartClick = ({ seriesId, seriesType, componentType, name, value }: ECElementEvent) => {
    // The id is matched by its ending, as more than one layer can have clusters.
    if (seriesId?.endsWith(` ${CLUSTERS_ID}`) && isPair(value)) {
      return applyProgrammaticViewport(zoomedOnCluster(live, value, outline.name))
    }
    // Regions can be focused on the world outline only, and a click on any other kind of mark ends
    // here.
    if (outline.name !== 'world' || (componentType !== 'geo' && seriesType !== 'map')) return
    // A second click on the focused region leaves it again.
    if (name === viewport.focusedRegion) return onReset()
    const focus = getGeoRegionFocus(outline, name)
    if (focus) applyProgrammaticViewport(focus, { focusedRegion: name })
  }
  const handleKey = (event: KeyboardEvent) => {
    const arrow = ARROWS[event.key]
    // Leaves shortcuts such as the browser's own zoom with Ctrl and plus alone.
    if (event.ctrlKey || event.metaKey || event.altKey) return
    if (arrow) applyProgrammaticViewport(panned(live, arrow, outline))
    else if (event.key === '+' || event.key === '=') applyProgrammaticViewport(zoomedIn(live))
    else if (event.key === '-') applyProgrammaticViewport(zoomedOut(live))
    else return
    // Reached only for keys that moved the map, so Tab and the rest keep their usual effect.
    event.preventDefault()
  }

  const { mode, clustersOverlay, clusterRadius } = look
  const points = mode === 'clusters' ? geoData.points : undefined
  const overlayPoints = clustersOverlay ? geoData.overlayPoints : undefined
  const clusteredPoints = useClusters(points, outline, clusterRadius, clusterZoom, degreePx)
  const clusteredOverlayPoints = useClusters(overlayPoints, outline, clusterRadius, clusterZoom, degreePx)
  // Depends on the settled cluster zoom instead of the live one, so the function, and with it the
  // option, stays the same during a drag.
  const toScreen = useMemo(
    () => screenAt(clusterZoom, outline.name, degreePx),
    [clusterZoom, outline, degreePx],
  )
  // Undefined means there is no entrance to play, which turns the animation off in the option and
  // on the canvas.
  const delayMs = useEntrance(motion)?.delayMs
  const option = useMemo(() => {
    const animationConfig = { enabled: delayMs !== undefined, delayMs }
    return buildGeoMapOption({
      geoData,
      look,
      outline,
      isSmall,
      clusteredPoints,
      clusteredOverlayPoints,
      toScreen,
      view,
      animationConfig,
    })
  }, [geoData, look, outline, isSmall, clusteredPoints, clusteredOverlayPoints, toScreen, view, delayMs])

  return (
    <div
      role="application"
      aria-label="Map: arrow keys move it, plus and minus zoom"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keys move the map
      tabIndex={0}
      onKeyDown={handleKey}
      className="relative h-full outline-none after:pointer-events-none after:absolute after:inset-0 focus-visible:after:inset-ring-2 focus-visible:after:inset-ring-accent"
    >
      <ChartCanvas
        ref={canvas}
        option={option}
        legend={legend}
        revealReady={motion?.revealReady}
        animationEpoch={motion?.epoch}
        suppressAnimation={delayMs === undefined}
        onChartClick={handleChartClick}
        onGeoRoam={(moved) => setRoamed({ ...live, ...moved })}
      />
    </div>
  )
}

/** The map that needs no network. For another scope or outline, mount it anew. */
export const OutlineMap = (props: BasemapProps) => {
  const { outline, error, retry } = useOutline(props.geoData.resolvedScope)
  // The width is 0 until measured, and a degree would then measure 0 pixels, so drawing waits for
  // it.
  const { ref, width, height } = useSize(8)
  return (
    <div ref={ref} className="h-full">
      {error !== undefined ? (
        <div role="alert" className="h-full">
          <EmptyState
            icon={CircleAlert}
            title="Failed to load offline map atlas."
            actions={<Button onClick={retry}>Retry</Button>}
          >
            {error}
          </EmptyState>
        </div>
      ) : outline && width > 0 ? (
        <DrawnOutline
          {...props}
          outline={outline}
          isSmall={Math.min(width, height * 2) < SMALL_MAP_PX}
          degreePx={measureDegree(outline.name, props.look.scope, width, height)}
        />
      ) : (
        <ViewLoading text="Preparing offline vector boundaries…" />
      )}
    </div>
  )
}
