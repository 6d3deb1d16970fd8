/*
 * Shows the points on a street map, with a legend, a loading notice and the credits for the map
 * data. React owns only the container element; the map inside it is created by an effect and kept
 * in a ref. Most changes reach the live map through its update method, while a change in the build
 * key disposes of it and creates another. Zooming, fitting and capturing are offered to the parent
 * through the ref handle.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { ENTRANCE_CURVE, useEntrance } from '@/frontend/insights/motion/entrance'
import type { BasemapProps } from '@/frontend/insights/visuals/map/basemap'
import { Truncate } from '@/frontend/ui/Truncate'
import { isRecord } from '@/shared/isRecord'
import { trimmed } from '@/shared/storedValues'
import { createStreetMap, type StreetMap } from './createStreetMap'
import { isClustered } from './streetLayers'
import 'maplibre-gl/dist/maplibre-gl.css'
import './streetPopup.css'

const LEGEND_ITEMS = 12

/**
 * Of 15 groups, 12 are listed, followed by "+3 more". The list ignores the pointer, so the map
 * beneath it can still be dragged.
 */
const Legend = ({ groupColors }: { groupColors: Map<string, string> }) => (
  <ul
    aria-label="Legend"
    className="pointer-events-none absolute top-3 left-3.5 flex max-w-[calc(100%-70px)] flex-wrap gap-x-2.5 gap-y-0.5 rounded-xl border border-hairline bg-surface/94 px-2.5 py-1.5 text-xs"
  >
    {[...groupColors].slice(0, LEGEND_ITEMS).map(([group, background]) => (
      <li key={group} className="flex items-center gap-1.5">
        <span className="size-2 rounded-full" style={{ background }} />
        <Truncate className="max-w-30">{group}</Truncate>
      </li>
    ))}
    {groupColors.size > LEGEND_ITEMS && (
      <li className="text-muted">+{groupColors.size - LEGEND_ITEMS} more</li>
    )}
  </ul>
)

/** The renderer's messages for a failed request and for missing WebGL are meant for developers. */
const describeFailure = (error: unknown): string => {
  const { status, message } = isRecord(error) ? error : {}
  if (typeof status === 'number' && status > 0) return `the tile service answered with error ${status}`
  // The message is used only if the error has no status at all. A status of 0 therefore leads to
  // the sentence about being offline.
  const text = status === undefined ? trimmed(message) : ''
  if (/webgl/i.test(text)) return 'WebGL is not available'
  return text || 'Unable to load online street tiles (offline or blocked).'
}

/** The points of a map on streets that come from the network. */
export const StreetBasemapView = (props: BasemapProps & { onLoadError: (message: string) => void }) => {
  const { geoData, look, motion, ref } = props
  const container = useRef<HTMLDivElement>(null)
  const map = useRef<StreetMap>(null)
  const [isLoaded, setLoaded] = useState(false)

  // The map keeps these callbacks for as long as it lives. As effect events they still reach the
  // newest props, without a rebuild when a parent passes new functions.
  const onViewportChange = useEffectEvent(props.onViewportChange)
  const onError = useEffectEvent((error: unknown) => props.onLoadError(describeFailure(error)))
  const create = useEffectEvent((element: HTMLElement) =>
    createStreetMap(element, { ...props, onViewportChange, onLoad: () => setLoaded(true), onError }),
  )
  // Joined into one string because effects compare dependencies by identity, and a fresh array
  // would rebuild the map on every render.
  const build = [
    look.theme.resolvedMode,
    look.mode === 'heatmap',
    isClustered(look),
    look.clusterRadius,
  ].join()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new map only for what a live one can't change
  useEffect(() => {
    try {
      map.current = container.current && create(container.current)
    } catch (error) {
      // The ref stays null after a failed start, so the optional calls below do nothing.
      onError(error)
    }
    return () => {
      map.current?.dispose()
      map.current = null
      // Brings the loading notice back while the next map is on its way.
      setLoaded(false)
    }
  }, [build])
  // Must stay below the effect that creates the map: effects run in order, so a newly built map is
  // in the ref by now.
  useEffect(() => map.current?.update({ geoData, look }), [geoData, look])
  // The handle looks up the ref at each call, so it also works on a map that was rebuilt since.
  useImperativeHandle(ref, () => ({
    zoomIn: () => map.current?.zoomIn(),
    zoomOut: () => map.current?.zoomOut(),
    fitToData: () => map.current?.fitToData(),
    capturePng: () => map.current?.capturePng() ?? null,
  }))

  const { delayMs, epoch } = useEntrance(motion) ?? {}
  const revealReady = motion?.revealReady
  useLayoutEffect(() => {
    // Without an entrance to play, the map is simply visible.
    if (epoch === undefined) return
    // The backwards fill keeps the map transparent during the delay; without it the map would
    // flash up before fading in.
    const fade = container.current?.animate(
      { opacity: [0, 1] },
      { duration: 320, delay: delayMs, easing: ENTRANCE_CURVE, fill: 'backwards' },
    )
    // Paused at its start, the fade keeps the map hidden. When revealReady turns true, the effect
    // cancels this one and plays a new one.
    if (!revealReady) fade?.pause()
    return () => fade?.cancel()
  }, [delayMs, epoch, revealReady])

  return (
    <>
      <div ref={container} className="size-full" />
      {!isLoaded && (
        <div className="absolute inset-0">
          <ViewLoading text="Loading Street Basemap…" />
        </div>
      )}
      {look.showLegend && look.mode !== 'heatmap' && look.groupColors.size > 0 && (
        <Legend groupColors={look.groupColors} />
      )}
      <p className="pointer-events-none absolute bottom-1.5 left-1.5 mr-1.5 rounded-sm bg-surface/80 px-1.5 text-2xs text-secondary">
        OpenFreeMap · © OpenMapTiles · © OpenStreetMap contributors
      </p>
    </>
  )
}
