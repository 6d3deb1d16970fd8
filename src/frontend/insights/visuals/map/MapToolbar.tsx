/*
 * The bar above the map for choosing layer, scope and street tiles. What the placing can support
 * decides which layers are enabled, and the measured width decides whether they show names or
 * icons. The bar keeps no choice itself: clicks become mapConfig patches or requests to the street
 * switch, and the new state returns through the props.
 */
import { Flame, Globe, Layers, Map as MapIcon, MapPin, Wifi, X } from 'lucide-react'
import type { StreetBasemapSwitch } from '@/frontend/insights/visuals/visual'
import { Button } from '@/frontend/ui/Button'
import { Select } from '@/frontend/ui/overlay/Select'
import type { SelectOptions } from '@/frontend/ui/overlay/selectOption'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Pill } from '@/frontend/ui/Pill'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Toolbar, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { useSize } from '@/frontend/ui/useSize'
import type { MapConfig, MapScope, OutlineName } from '@/shared/insights/mapConfig'
import { hasLatLon, hasRegion, SEGMENT_OF, selectSegment } from './mapFields'

interface MapToolbarProps {
  /**
   * The resolved placing, so columns found by their role enable layers too.
   */
  placing: MapConfig
  /**
   * The outline that the data resolved to, needed to say what "Auto" stands for at present.
   */
  outline: OutlineName
  /**
   * Decides what "Pins" means: above 150 rows selectSegment picks clusters, otherwise single pins.
   */
  rowCount: number
  focusedRegion: string | undefined
  streetBasemap: StreetBasemapSwitch | undefined
  /**
   * May be false although streetBasemap.isEnabled is true, namely after the tiles failed to load.
   */
  showsStreets: boolean
  onChange: (patch: MapConfig) => void
  onReset: () => void
}

/** Below this width the layers are shown by their icons. */
const ROOM_FOR_NAMES = 480
/** The note on online tiles, or a focused region, needs this much more. */
const ROOM_FOR_A_PILL = 190

/**
 * Unavailable layers stay visible but disabled, with a hint that names the fields they need.
 * Heatmap accepts either kind of place, Combined needs both.
 */
const listSegments = (placing: MapConfig) => {
  const [pins, regions] = [hasLatLon(placing), hasRegion(placing)]
  // The const assertion at the end keeps each value a literal, so the control's choice fits the
  // Segment type and not just any string.
  return [
    {
      value: 'pins',
      label: 'Pins',
      icon: MapPin,
      disabled: !pins,
      hint: pins ? 'Plot Lat/Lon pins or clusters' : 'Requires Latitude & Longitude fields',
    },
    {
      value: 'heatmap',
      label: 'Heatmap',
      icon: Flame,
      disabled: !pins && !regions,
      hint: 'Plot density concentration heatmap',
    },
    {
      value: 'regions',
      label: 'Regions',
      icon: MapIcon,
      disabled: !regions,
      hint: regions ? 'Plot Country/State/City/ZIP regions' : 'Requires Country, State, ZIP, or City field',
    },
    {
      value: 'combined',
      label: 'Combined',
      icon: Layers,
      disabled: !pins || !regions,
      hint:
        pins && regions
          ? 'Overlay Lat/Lon pins atop Regional choropleth'
          : 'Requires both a Region field and Latitude/Longitude',
    },
  ] as const
}

/**
 * The label of "Auto" changes with the data, but its value stays 'auto', so the scope keeps
 * following the data.
 */
const listScopes = (outline: OutlineName): SelectOptions<MapScope> => [
  { value: 'auto', label: `Scope: Auto (${outline === 'us' ? 'US' : 'World'})` },
  { value: 'world', label: 'World' },
  { value: 'us', label: 'United States' },
  {
    label: 'Continents',
    options: [
      { value: 'north_america', label: 'North America' },
      { value: 'south_america', label: 'South America' },
      { value: 'europe', label: 'Europe' },
      { value: 'africa', label: 'Africa' },
      { value: 'asia', label: 'Asia' },
      { value: 'oceania', label: 'Oceania' },
    ],
  },
]

export const MapToolbar = (props: MapToolbarProps) => {
  const { placing, outline, rowCount, focusedRegion, streetBasemap, showsStreets, onChange, onReset } = props
  // The width is that of the toolbar itself, through the ref, and not that of the window.
  const { ref, width } = useSize()
  // The threshold is 480, or 670 when a pill is present: a bar 600 wide shows names until a region
  // is focused, then icons. The extra is added once, since the region's pill is hidden while
  // streets show.
  const isNarrow = width < ROOM_FOR_NAMES + (showsStreets || focusedRegion ? ROOM_FOR_A_PILL : 0)
  // Names what a click will do and follows isEnabled, not showsStreets. After a failed load it
  // still offers the way back to offline.
  const switchLabel = streetBasemap?.isEnabled ? 'Use Offline Vector' : 'Street Tiles (Online)'
  // A new scope is sent with viewport undefined, because a view kept from the old scope would
  // otherwise go along with the new one. A missing mode is shown as Regions, the segment of
  // choropleth.
  return (
    <Toolbar ref={ref} aria-label="Map" size="small" wraps className="shrink-0">
      <SegmentedControl
        aria-label="Map layer"
        size="small"
        iconsOnly={isNarrow}
        options={listSegments(placing).map((segment) =>
          isNarrow ? segment : { ...segment, icon: undefined },
        )}
        value={SEGMENT_OF[placing.mode ?? 'choropleth']}
        onChange={(segment) => onChange(selectSegment(segment, placing, rowCount))}
      />
      <div className="flex min-w-20 max-w-max grow-999 basis-20">
        <Select
          label="Map region scope"
          size="small"
          options={listScopes(outline)}
          value={placing.scope ?? 'auto'}
          onChange={(scope) => onChange({ scope, viewport: undefined })}
        />
      </div>
      {focusedRegion && !showsStreets && (
        <Tooltip text="Reset zoom to full map view">
          <Button variant="soft" size="small" pill icon={X} className="flex-row-reverse" onClick={onReset}>
            {focusedRegion}
          </Button>
        </Tooltip>
      )}
      <ToolbarSpacer />
      {showsStreets && (
        <Pill tone="amber" icon={Wifi} className="shrink-0">
          {width < ROOM_FOR_NAMES ? 'Online' : 'Online tiles · Rows stay local'}
        </Pill>
      )}
      {streetBasemap && (
        <Button
          size="small"
          variant={streetBasemap.isEnabled ? 'warning' : 'muted'}
          icon={Globe}
          iconWhen={showsStreets || focusedRegion ? 'medium' : 'tiny'}
          title={switchLabel}
          onClick={() => streetBasemap.onRequest(!streetBasemap.isEnabled)}
        >
          {switchLabel}
        </Button>
      )}
    </Toolbar>
  )
}
