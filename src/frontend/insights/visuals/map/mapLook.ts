/*
 * Merges a map's saved configuration, its encoding and the chart theme into one flat object that
 * drawing code can read. Whatever the configuration leaves out falls back here, so the readers
 * need no defaults of their own. The order of the colour groups carries over into the map of group
 * colours.
 */
import { type ResolvedMapColors, resolveMapColors } from '@/frontend/insights/charts/colors/mapColors'
import { resolveItemColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import {
  DEFAULT_CLUSTER_RADIUS_PX,
  DEFAULT_HEATMAP_RADIUS_PX,
  type MapConfig,
  type MapMode,
  type MapScope,
} from '@/shared/insights/mapConfig'

/** How places are drawn, on the outline and on streets alike, with every default filled in. */
export interface MapLook extends ResolvedMapColors {
  theme: ChartTheme
  mode: MapMode
  scope: MapScope
  /** In the order of the legend. */
  groupColors: Map<string, string>
  showLegend: boolean
  showBubbleLabels: boolean
  showRegionLabels: boolean
  clustersOverlay: boolean
  clusterRadius: number
  /**
   * A configured 4 becomes 8 and 80 becomes 50.
   */
  heatRadius: number
}

/**
 * Two colour settings meet here: the one in `config` goes to the map colours, the one in the
 * encoding to the groups.
 */
export const resolveMapLook = (
  config: MapConfig,
  { colorConfig, showLegend = true }: Pick<InsightEncoding, 'colorConfig' | 'showLegend'>,
  colorGroups: string[],
  theme: ChartTheme,
): MapLook => ({
  ...resolveMapColors(theme, config.colorConfig),
  theme,
  mode: config.mode ?? 'choropleth',
  scope: config.scope ?? 'auto',
  groupColors: new Map(
    colorGroups.map((group, index) => [group, resolveItemColor(group, index, theme, colorConfig)]),
  ),
  showLegend,
  showBubbleLabels: config.showBubbleLabels ?? true,
  showRegionLabels: config.showRegionLabels ?? false,
  clustersOverlay: config.pinOverlay?.cluster ?? true,
  clusterRadius: config.clusterRadiusPx ?? DEFAULT_CLUSTER_RADIUS_PX,
  heatRadius: Math.max(8, Math.min(50, config.heatmapRadiusPx ?? DEFAULT_HEATMAP_RADIUS_PX)),
})
