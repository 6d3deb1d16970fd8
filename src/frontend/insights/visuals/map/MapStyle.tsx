/*
 * The style panel of a map: its colours, its layer and the options that go with that layer.
 * Missing settings are filled in for display, and each control sends back a patch of mapConfig.
 * The layer is the pivot, since it decides which colours, radius slider and toggles appear.
 */
import { bindTo } from '@/frontend/insights/bindTo'
import { NumberFormatRow } from '@/frontend/insights/style/EncodingRows'
import { SelectRow, ToggleRow } from '@/frontend/insights/style/StyleRows'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { Field } from '@/frontend/ui/Field'
import { Slider } from '@/frontend/ui/Slider'
import {
  DEFAULT_CLUSTER_RADIUS_PX,
  DEFAULT_HEATMAP_RADIUS_PX,
  type MapConfig,
} from '@/shared/insights/mapConfig'
import { MapColors } from './MapColors'
import { selectMode } from './mapFields'

export const MapStyle = (props: StyleProps) => {
  // Without a streetBasemap the row for online tiles is left out altogether.
  const { settings, streetBasemap } = props
  // These defaults are only displayed; nothing is stored until the user changes something. A
  // geo_points visual without a mode shows as clusters, any other map as a choropleth.
  const {
    mode = settings.visualType === 'geo_points' ? 'clusters' : 'choropleth',
    heatmapRadiusPx = DEFAULT_HEATMAP_RADIUS_PX,
    clusterRadiusPx = DEFAULT_CLUSTER_RADIUS_PX,
    showBubbleLabels = true,
    showRegionLabels = false,
  } = settings.mapConfig ?? {}
  // Carries only the changed members, never the defaults filled in above.
  const update = (mapConfig: Partial<MapConfig>) => props.onChange({ mapConfig })
  // Ties a member's name to its displayed value and to update, so that a slider or toggle needs
  // only the name.
  const bind = bindTo({ heatmapRadiusPx, clusterRadiusPx, showBubbleLabels, showRegionLabels }, update)
  // MapColors gets the mode with its default applied, not the stored one, which may be missing. A
  // new layer goes through selectMode, because leaving the combined layer must also switch off its
  // pin overlay. The heat radius replaces the cluster radius in heatmap mode alone.
  return (
    <>
      <MapColors {...props} mode={mode} />
      <SelectRow
        label="Map Layer"
        choices={[
          ['heatmap', 'Concentration Heatmap'],
          ['choropleth', 'Region Choropleth'],
          ['bubbles', 'Proportional Bubbles'],
          ['clusters', 'Pin Clusters (Lat/Lon)'],
          ['points', 'Individual Pins (Lat/Lon)'],
          ['choropleth_with_pins', 'Choropleth + Pin Overlay'],
        ]}
        value={mode}
        onChange={(mode) => update(selectMode(mode, settings.mapConfig))}
      />
      {mode === 'heatmap' ? (
        <Field label={`Heat Radius (${heatmapRadiusPx}px)`} className="pt-1.5">
          <Slider min={10} max={50} step={2} {...bind('heatmapRadiusPx')} />
        </Field>
      ) : (
        <Field label={`Cluster Radius (${clusterRadiusPx}px)`} className="pt-1.5">
          <Slider min={20} max={90} step={5} {...bind('clusterRadiusPx')} />
        </Field>
      )}
      {mode === 'bubbles' && <ToggleRow label="Bubble Values" {...bind('showBubbleLabels')} />}
      <ToggleRow label="Region Labels" {...bind('showRegionLabels')} />
      {streetBasemap && (
        <ToggleRow
          label="Street Tiles (Online)"
          hint="Opt-in OpenFreeMap viewport tiles only. Rows and pins always remain local."
          value={streetBasemap.isEnabled}
          onChange={streetBasemap.onRequest}
        />
      )}
      <NumberFormatRow {...props} />
    </>
  )
}
