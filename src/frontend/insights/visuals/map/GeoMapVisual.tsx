/*
 * Draws an insight's rows as a map, either on an offline outline or on street tiles, and puts a
 * toolbar, zoom controls and counts around it. Rows and settings first become a placing,
 * aggregated geoData and a look; the viewport is worked out from these, and one shared set of
 * props then feeds whichever basemap is mounted. Zooming, fitting and image export all go through
 * that basemap's ref. A failed street load is kept as local state and brings back the outline
 * without changing the user's setting.
 */
import { Globe } from 'lucide-react'
import { useImperativeHandle, useMemo, useRef, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { keepColors } from '@/frontend/insights/charts/colors/resolveChartColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { useDataEncoding } from '@/frontend/insights/visuals/useDataEncoding'
import { useReport } from '@/frontend/insights/visuals/useReport'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { getMapContent } from '@/frontend/insights/visuals/visualPatch'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { formatExportCount, formatExportCountOf } from '@/shared/counts'
import { aggregateGeoData } from '@/shared/insights/engine/geo/aggregateGeoData'
import { listColorGroups } from '@/shared/insights/engine/geo/geoData'
import type { MapConfig } from '@/shared/insights/mapConfig'
import type { BasemapHandle, BasemapProps } from './basemap'
import { MappedCount, UnmatchedBadge, ZoomControls } from './MapOverlays'
import { MapToolbar } from './MapToolbar'
import { hasLatLon, hasRegion, resolvePlacing } from './mapFields'
import { resolveMapLook } from './mapLook'
import { MAX_PINS } from './outline/clusters'
import { OutlineMap } from './outline/OutlineMap'
import { summarizeMap } from './summarizeMap'
import { useViewport } from './useViewport'

/**
 * Loaded on demand, so the street map's code is fetched only once streets are really shown;
 * AwaitParts covers the wait.
 */
const StreetBasemapView = lazyPart(() => import('./street/StreetBasemapView'), 'StreetBasemapView')

/** The rows as places, and their look. Moving the map computes neither again, a new colour only the look. */
const useMapContent = ({ settings, rows, filters, classifiedFields, editing }: VisualProps) => {
  const theme = useChartTheme()
  // useShallow hands back the previous object while its members are equal. Without that stable
  // identity the memos below would run again on each render.
  const config = useShallow(getMapContent)(settings)
  // Kept stable in the same way, one level deep: a new pinOverlay object counts as a change even
  // if its contents are equal, and the rows are then aggregated again.
  const placing = useShallow((all: MapConfig) => resolvePlacing(all, classifiedFields))(config)
  const shelves = useDataEncoding(settings.encoding)
  const geoData = useMemo(
    () => aggregateGeoData(rows, shelves, filters, placing),
    [rows, shelves, filters, placing],
  )
  // A second aggregation is worth its cost only when a colour field exists and filters could have
  // hidden some of its groups.
  const isFiltered = shelves.color !== undefined && filters.length > 0
  // The groups as they would be without filters. keepColors gets them beside the visible names, or
  // undefined when nothing can be hidden.
  const allGroups = useMemo(
    () => (isFiltered ? listColorGroups(aggregateGeoData(rows, shelves, [], placing)) : undefined),
    [isFiltered, rows, shelves, placing],
  )
  const { colorConfig, showLegend } = settings.encoding
  // Names and colours travel as one memoized object, because both the report and the look depend
  // on its identity.
  const report = useMemo(() => {
    const colorNames = listColorGroups(geoData)
    return { colorNames, colorConfig: keepColors(colorNames, allGroups, theme, colorConfig) }
  }, [geoData, allGroups, theme, colorConfig])
  useReport(editing, report)
  // Takes the colours from the report and not from the settings, so the map is drawn with the same
  // ones that were reported.
  const look = useMemo(
    () => resolveMapLook(config, { showLegend, colorConfig: report.colorConfig }, report.colorNames, theme),
    [config, showLegend, report, theme],
  )
  return { placing, geoData, look }
}

/**
 * Mounted under a key made of the storageKey, so another insight starts with fresh state, such as
 * no remembered street error.
 */
const GeoMap = (props: VisualProps) => {
  const { rows, legend, streetBasemap, presentationMode, motion, onChange, ref } = props
  const { placing, geoData, look } = useMapContent(props)
  // Has to come after the content, since it needs the look's scope and the scope that the data
  // resolved to. The returned frame serves as the outline's key: a new frame mounts that map
  // afresh.
  const { frame, viewport, persistViewport, clearViewport } = useViewport(
    props,
    look.scope,
    geoData.resolvedScope,
  )
  // Null while the empty state shows or the street part is still loading, hence the optional calls
  // on it.
  const basemap = useRef<BasemapHandle>(null)
  const [streetError, setStreetError] = useState<string>()
  // However the streets were switched off, they get another try when they are switched on again.
  if (streetError && !streetBasemap?.isEnabled) setStreetError(undefined)
  // Wanting streets and seeing them differ: after a load error isEnabled stays true while this is
  // false, which brings up the outline and the warning.
  const showsStreets = Boolean(streetBasemap?.isEnabled) && !streetError
  // Judged by the resolved placing, so columns recognised by their role are enough even if the
  // settings name none.
  const hasPlaces = hasLatLon(placing) || hasRegion(placing)

  // Individual pins alone are capped here. Exactly MAX_PINS points are not a cut; one more is, and
  // then both the count on the map and the export note say so.
  const isCut = look.mode === 'points' && geoData.points.length > MAX_PINS

  // There is no dependency list, so the handle is renewed with each render and its functions read
  // the current geoData and isCut.
  useImperativeHandle(ref, () => ({
    getDataURL: () => basemap.current?.capturePng() ?? null,
    getSummaryTable: () => summarizeMap(geoData, placing.locationField),
    // Each entry is a sentence or false, and the filter drops the false ones; a complete map
    // therefore yields an empty list.
    getNotes: () =>
      [
        geoData.unmatchedRowCount > 0 &&
          `${formatExportCountOf(geoData.unmatchedRowCount, 'row')} not on the map`,
        isCut && `First ${formatExportCount(MAX_PINS)} of ${formatExportCount(geoData.points.length)} points`,
      ].filter((note) => note !== false),
  }))

  // Shared by the toolbar, the fit button and the basemap itself. It forgets the kept viewport as
  // well as moving the map.
  const reset = () => {
    clearViewport()
    basemap.current?.fitToData()
  }
  // Both basemaps take the same props, ref included. Only one of them is mounted at a time, so the
  // ref belongs to the visible map.
  const shared: BasemapProps = {
    geoData,
    look,
    legend,
    motion,
    viewport,
    onViewportChange: persistViewport,
    onReset: reset,
    ref: basemap,
  }
  return (
    <div className="@container flex h-full flex-col">
      {!presentationMode && (
        <MapToolbar
          placing={placing}
          outline={geoData.resolvedScope}
          rowCount={rows.length}
          focusedRegion={viewport.focusedRegion}
          streetBasemap={streetBasemap}
          showsStreets={showsStreets}
          onChange={(mapConfig) => onChange({ mapConfig })}
          onReset={reset}
        />
      )}
      {streetError && (
        <div className="p-2 text-sm">
          <Callout
            kind="warning"
            action={
              <Button size="small" onClick={() => streetBasemap?.onRequest(false)}>
                Keep Offline
              </Button>
            }
          >
            Street tiles unavailable ({streetError}) — showing Offline Vector Map.
          </Callout>
        </div>
      )}
      <div className="relative isolate flex min-h-0 flex-1 flex-col">
        <div className="relative min-h-0 flex-1 overflow-hidden">
          {!hasPlaces ? (
            <EmptyState icon={Globe} title="Assign a Geographic Field to Map Your Data">
              Drop a Country, State, City, ZIP, or Latitude + Longitude field onto the shelves — or click any
              field's chevron in the left pane to assign a Geographic Role.
            </EmptyState>
          ) : showsStreets ? (
            <AwaitParts fallback={<ViewLoading text="Loading Street Basemap…" />}>
              <StreetBasemapView {...shared} onLoadError={setStreetError} />
            </AwaitParts>
          ) : (
            <OutlineMap key={frame} {...shared} />
          )}
          {!showsStreets && (
            <div className="pointer-events-none absolute right-3 bottom-3">
              <MappedCount mapped={geoData.matchedRowCount} drawn={isCut ? MAX_PINS : undefined} />
            </div>
          )}
        </div>
        {/* On the map it would cover places. */}
        <div className="flex items-center justify-end gap-1 px-2">
          {geoData.unmatchedRowCount > 0 && (
            <div className="py-1">
              <UnmatchedBadge geoData={geoData} />
            </div>
          )}
          {hasPlaces && (
            <ZoomControls
              onZoomIn={() => basemap.current?.zoomIn()}
              onZoomOut={() => basemap.current?.zoomOut()}
              onFit={reset}
            />
          )}
        </div>
      </div>
    </div>
  )
}

/** Places on an outline that needs no network or, if the user wishes, on streets. Each insight has a view of its own. */
export const GeoMapVisual = (props: VisualProps) => <GeoMap key={props.storageKey} {...props} />
