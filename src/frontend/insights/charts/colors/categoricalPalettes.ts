/*
 * Lists the palettes that a chart's series, slices or categories can be coloured with. A palette
 * with fixed colours has eight for light and eight for dark mode, and a position means the same
 * item in both: the second one in 'ocean_cool' is #0284C7 in light and #38BDF8 in dark mode.
 * 'theme' and 'monochrome' have no colours here, so code that reads `colors` has to get theirs
 * elsewhere.
 */
import type { ChartSeriesColors } from '@/frontend/appearance/chartSeries'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import type { CategoricalPaletteId } from '@/shared/insights/colorConfig'

/**
 * The order of colours matters as much as the choice: the first items of a chart take the first
 * colours, so a reordered list recolours charts that use it.
 */
interface CategoricalPalette {
  /**
   * Stored with a chart's colour settings. A stored id that is no longer listed gives the theme's
   * colours, so renaming one changes existing charts. The list isn't checked for completeness by
   * its type: an id may be missing from it without a type error.
   */
  id: CategoricalPaletteId
  label: string
  description: string
  /** Absent where the colours follow the theme or the main colour. */
  colors?: Record<ResolvedMode, ChartSeriesColors>
}

/** In the order in which they are offered. */
export const CATEGORICAL_PALETTES: CategoricalPalette[] = [
  {
    id: 'theme',
    label: 'App Theme',
    description: 'Tracks the active application palette automatically',
  },
  {
    id: 'classic_bi',
    label: 'Classic BI',
    description: 'Balanced executive blue, orange, teal, purple, amber, and rose',
    colors: {
      light: ['#2563EB', '#EA580C', '#0D9488', '#7C3AED', '#D97706', '#E11D48', '#0284C7', '#64748B'],
      dark: ['#60A5FA', '#FB923C', '#2DD4BF', '#A78BFA', '#FBBF24', '#FB7185', '#38BDF8', '#94A3B8'],
    },
  },
  {
    id: 'colorblind_safe',
    label: 'Colorblind-Safe',
    description: 'Okabe–Ito deuteranopia and protanopia accessible palette',
    colors: {
      light: ['#0072B2', '#E69F00', '#009E73', '#CC79A7', '#56B4E9', '#D55E00', '#C4B000', '#475569'],
      dark: ['#4DA3E0', '#F2B134', '#2EC49A', '#DF95BF', '#74C7F2', '#F07D2B', '#F0E442', '#94A3B8'],
    },
  },
  {
    id: 'ocean_cool',
    label: 'Cool Ocean',
    description: 'Navy, cerulean, teal, aqua, and slate tones',
    colors: {
      light: ['#1E3A8A', '#0284C7', '#0D9488', '#0891B2', '#3B82F6', '#4F46E5', '#155E75', '#64748B'],
      dark: ['#60A5FA', '#38BDF8', '#2DD4BF', '#22D3EE', '#818CF8', '#93C5FD', '#5EEAD4', '#94A3B8'],
    },
  },
  {
    id: 'warm_sunset',
    label: 'Warm Sunset',
    description: 'Coral, amber, terracotta, gold, and berry tones',
    colors: {
      light: ['#E11D48', '#EA580C', '#D97706', '#BE185D', '#F59E0B', '#C2410C', '#9333EA', '#78716C'],
      dark: ['#FB7185', '#FB923C', '#FBBF24', '#F472B6', '#FCD34D', '#F97316', '#C084FC', '#A8A29E'],
    },
  },
  {
    id: 'forest_earth',
    label: 'Forest',
    description: 'Pine, emerald, sage, moss, and warm ochre tones',
    colors: {
      light: ['#166534', '#0D9488', '#65A30D', '#B45309', '#15803D', '#0F766E', '#A16207', '#57534E'],
      dark: ['#4ADE80', '#2DD4BF', '#A3E635', '#FBBF24', '#34D399', '#5EEAD4', '#FDE047', '#A8A29E'],
    },
  },
  {
    id: 'vivid_editorial',
    label: 'Vivid Editorial',
    description: 'High-contrast presentation palette',
    colors: {
      light: ['#1D4ED8', '#DB2777', '#059669', '#D97706', '#7C3AED', '#0891B2', '#DC2626', '#334155'],
      dark: ['#3B82F6', '#F472B6', '#34D399', '#FBBF24', '#A78BFA', '#22D3EE', '#F87171', '#CBD5E1'],
    },
  },
  {
    id: 'monochrome',
    label: 'Monochrome',
    description: '8-step tonal ramp derived from primary color or app accent',
  },
]
