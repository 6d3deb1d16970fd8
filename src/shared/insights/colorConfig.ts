/** Colours are `#RRGGBB` in upper case. Only what differs from the defaults is stored. */
export interface ChartColorConfig {
  /** Absent: `theme`. */
  paletteId?: CategoricalPaletteId
  primaryColor?: string
  secondaryColor?: string
  colorByCategory?: boolean
  /** By the label of a series or category. */
  seriesColors?: Record<string, string>
}

export interface MapColorConfig {
  pinColor?: string
  clusterColor?: string
  bubbleColor?: string
  /** Absent: `theme`. */
  choroplethRampId?: ChoroplethRampId
  /** The accent that the `custom` ramp is derived from. */
  choroplethCustomColor?: string
  /** Absent: the theme's heat colours, else `thermal`. */
  heatmapRampId?: HeatmapRampId
}

export const CATEGORICAL_PALETTE_IDS = [
  'theme',
  'classic_bi',
  'colorblind_safe',
  'ocean_cool',
  'warm_sunset',
  'forest_earth',
  'vivid_editorial',
  'monochrome',
] as const

export type CategoricalPaletteId = (typeof CATEGORICAL_PALETTE_IDS)[number]

export const CHOROPLETH_RAMP_IDS = [
  'theme',
  'ocean_blues',
  'emerald_greens',
  'warm_amber',
  'sunset_coral',
  'royal_violet',
  'slate_neutral',
  'diverging_teal_coral',
  'custom',
] as const

export type ChoroplethRampId = (typeof CHOROPLETH_RAMP_IDS)[number]

export type HeatmapRampId = 'thermal' | 'ocean' | 'emerald' | 'violet'
