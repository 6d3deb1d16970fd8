/*
 * Offers the colour settings that matter for the current map mode: a ramp for heat or regions, and
 * swatches or a category palette for pins, bubbles and clusters. Each control shows the user's own
 * colour if there is one and the theme's resolved colour otherwise. Changes to ramps and swatches
 * pass through one patch function, which merges them into the stored colorConfig and prunes the
 * result.
 */
import {
  CHOROPLETH_RAMPS,
  HEATMAP_RAMPS,
  resolveMapColors,
} from '@/frontend/insights/charts/colors/mapColors'
import { hasCustomMapColors, pruneMapColorConfig } from '@/frontend/insights/charts/colors/pruneColors'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { ColorSwatchRow } from '@/frontend/insights/style/ColorPicker'
import { ColorScaleRow } from '@/frontend/insights/style/ColorScaleRow'
import { ColorBlock, ColorItemSwatchList, PaletteDropdown } from '@/frontend/insights/style/ColorSettings'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { normalizeHexColor } from '@/shared/appearance/color'
import type { MapColorConfig } from '@/shared/insights/colorConfig'
import type { MapMode } from '@/shared/insights/mapConfig'

/** The colours of the layer that the map shows. */
export const MapColors = ({ mode, ...props }: StyleProps & { mode: MapMode }) => {
  // Both defaults are needed: a map may have no mapConfig yet, or one without colours.
  const { encoding, mapConfig: { colorConfig = {}, pinOverlay } = {} } = props.settings
  const theme = useChartTheme()
  // The accent comes after the spread so that it wins: the Ramp Accent swatch falls back to the
  // theme's accent.
  const colors = { ...resolveMapColors(theme, colorConfig), choroplethCustomColor: theme.primaryAccent }
  // Sends the whole colorConfig with the patch laid over it, so changing pinColor doesn't lose a
  // chosen clusterColor. A member patched to undefined counts as reset.
  const patchMapColorConfig = (patch: MapColorConfig) =>
    props.onChange({ mapConfig: { colorConfig: pruneMapColorConfig({ ...colorConfig, ...patch }) } })

  // The type admits only members whose names end in "Color", which keeps the ramp ids out.
  const swatch = (label: string, member: Extract<keyof MapColorConfig, `${string}Color`>) => {
    // Undefined means that the user has no usable colour of their own: the resolved one is shown
    // and the row isn't marked as overridden.
    const own = normalizeHexColor(colorConfig[member])
    return (
      <ColorSwatchRow
        label={label}
        color={own ?? colors[member]}
        isOverridden={own !== undefined}
        onChange={(hex) => patchMapColorConfig({ [member]: hex })}
        onReset={() => patchMapColorConfig({ [member]: undefined })}
      />
    )
  }
  // With a field on the colour shelf the marks are coloured by category, so a single colour gives
  // way to the palette and a list of items.
  const marks = (mark: 'Pin' | 'Bubble', member: 'pinColor' | 'bubbleColor') =>
    encoding.color ? (
      <>
        <PaletteDropdown {...props} />
        <ColorItemSwatchList {...props} title={`Category ${mark} Colors`} />
      </>
    ) : (
      swatch(`${mark} Color`, member)
    )
  // Combined mode shows the region scale and the pin colours together. Its cluster colour appears
  // unless pinOverlay.cluster is exactly false, so a missing overlay counts as clustered.
  const isCombined = mode === 'choropleth_with_pins'
  return (
    <ColorBlock {...props} hasMapColors={hasCustomMapColors(colorConfig)}>
      {mode === 'heatmap' && (
        <ColorScaleRow
          caption="Heat Scale"
          shape="gradient"
          scales={HEATMAP_RAMPS.map((ramp) => ({ ...ramp, colors: ramp.stops }))}
          value={colorConfig.heatmapRampId}
          onChange={(heatmapRampId) => patchMapColorConfig({ heatmapRampId })}
        />
      )}
      {(mode === 'choropleth' || isCombined) && (
        <>
          <ColorScaleRow
            caption="Color Scale"
            shape="gradient"
            scales={CHOROPLETH_RAMPS.map((ramp) => ({
              ...ramp,
              colors: resolveMapColors(theme, { ...colorConfig, choroplethRampId: ramp.id }).choroplethStops,
            }))}
            value={colorConfig.choroplethRampId}
            onChange={(choroplethRampId) => patchMapColorConfig({ choroplethRampId })}
          />
          {colorConfig.choroplethRampId === 'custom' && swatch('Ramp Accent', 'choroplethCustomColor')}
        </>
      )}
      {isCombined && <hr className="my-1 border-line" />}
      {(mode === 'points' || mode === 'clusters' || isCombined) && marks('Pin', 'pinColor')}
      {(mode === 'clusters' || (isCombined && pinOverlay?.cluster !== false)) &&
        swatch('Cluster Color', 'clusterColor')}
      {mode === 'bubbles' && marks('Bubble', 'bubbleColor')}
    </ColorBlock>
  )
}
