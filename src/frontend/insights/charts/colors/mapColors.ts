/*
 * Turns a stored map colour config into the colours that a map draws with: three single colours,
 * one ramp for shaded regions and one for heat. The two ramp lists serve both as the choices on
 * offer and as the table that `resolveMapColors` looks an id up in. A region ramp with fixed stops
 * has one set for light and one for dark, while a ramp without stops is mixed from an accent and
 * the theme's background. Whatever is missing or unknown falls back to the theme or to the first
 * heat ramp, so the result is complete even for an empty config.
 */
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { type ChartTheme, isDarkTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { normalizeHexColor } from '@/shared/appearance/color'
import type { ChoroplethRampId, HeatmapRampId, MapColorConfig } from '@/shared/insights/colorConfig'
import { mixColors } from './mixColors'

interface ChoroplethRamp {
  id: ChoroplethRampId
  label: string
  description: string
  /** From low to high. Absent where the colours are derived from an accent. */
  stops?: Record<ResolvedMode, string[]>
}

/** In the order in which they are offered, like the heat ramps. */
export const CHOROPLETH_RAMPS: ChoroplethRamp[] = [
  { id: 'theme', label: 'App Theme', description: 'Sequential ramp anchored to the active app accent' },
  {
    id: 'ocean_blues',
    label: 'Ocean Blues',
    description: 'Clean sequential blue scale from ice to deep navy',
    stops: { light: ['#DBEAFE', '#3B82F6', '#1E3A8A'], dark: ['#172554', '#2563EB', '#93C5FD'] },
  },
  {
    id: 'emerald_greens',
    label: 'Emerald Greens',
    description: 'Sequential green scale from mint to pine',
    stops: { light: ['#D1FAE5', '#10B981', '#065F46'], dark: ['#064E3B', '#10B981', '#6EE7B7'] },
  },
  {
    id: 'warm_amber',
    label: 'Warm Amber',
    description: 'Sequential gold-to-amber intensity scale',
    stops: { light: ['#FEF3C7', '#F59E0B', '#92400E'], dark: ['#451A03', '#D97706', '#FDE68A'] },
  },
  {
    id: 'sunset_coral',
    label: 'Sunset Coral',
    description: 'Sequential blush-to-crimson intensity scale',
    stops: { light: ['#FFE4E6', '#F43F5E', '#9F1239'], dark: ['#4C0519', '#E11D48', '#FDA4AF'] },
  },
  {
    id: 'royal_violet',
    label: 'Royal Violet',
    description: 'Sequential lavender-to-indigo intensity scale',
    stops: { light: ['#EDE9FE', '#8B5CF6', '#4C1D95'], dark: ['#2E1065', '#7C3AED', '#C4B5FD'] },
  },
  {
    id: 'slate_neutral',
    label: 'Slate Neutral',
    description: 'Understated monochrome charcoal scale',
    stops: { light: ['#E2E8F0', '#64748B', '#1E293B'], dark: ['#1E293B', '#64748B', '#CBD5E1'] },
  },
  {
    id: 'diverging_teal_coral',
    label: 'Diverging Teal–Coral',
    description: '5-stop diverging scale from teal through neutral to coral',
    stops: {
      light: ['#0F766E', '#5EEAD4', '#F1F5F9', '#FDA4AF', '#BE123C'],
      dark: ['#14B8A6', '#0F766E', '#334155', '#BE123C', '#FB7185'],
    },
  },
  {
    id: 'custom',
    label: 'Custom Accent…',
    description: 'Auto-generates a 3-stop Light/Dark ramp from a custom hex color',
  },
]

/**
 * Unlike a `ChoroplethRamp`, it has one set of stops for light and dark, and always has them,
 * since none is derived from an accent.
 */
interface HeatmapRamp {
  id: HeatmapRampId
  label: string
  description: string
  stops: string[]
}

/**
 * The tuple type demands at least one ramp, so that `HEATMAP_RAMPS[0]` can be the fallback without
 * a check. The first one has to stay 'thermal': `pruneMapColorConfig` drops that id as the
 * default, and a config without an id gets whatever stands first.
 */
export const HEATMAP_RAMPS: [HeatmapRamp, ...HeatmapRamp[]] = [
  {
    id: 'thermal',
    label: 'Thermal',
    description: 'Cool azure through warm amber to crimson hotspots',
    stops: ['#38BDF8', '#2DD4BF', '#FACC15', '#F97316', '#E11D48'],
  },
  {
    id: 'ocean',
    label: 'Ocean',
    description: 'Ice cyan through azure to deep cobalt',
    stops: ['#BAE6FD', '#38BDF8', '#0284C7', '#1D4ED8', '#312E81'],
  },
  {
    id: 'emerald',
    label: 'Emerald',
    description: 'Soft mint through emerald to deep forest',
    stops: ['#A7F3D0', '#34D399', '#10B981', '#047857', '#064E3B'],
  },
  {
    id: 'violet',
    label: 'Violet',
    description: 'Soft lavender through violet and magenta to rose',
    stops: ['#DDD6FE', '#A78BFA', '#7C3AED', '#C026D3', '#E11D48'],
  },
]

export interface ResolvedMapColors {
  pinColor: string
  clusterColor: string
  bubbleColor: string
  /** Low to high, like `heatmapStops`. */
  choroplethStops: string[]
  heatmapStops: string[]
}

/** Three steps from the surface that maps lie on to the accent. */
const buildSequentialRampFromAccent = (accent: string, theme: ChartTheme): string[] => {
  // Low values lie close to the background. In the dark the ramp starts from another surface and
  // its steps lie nearer to the accent.
  const [surface, ratios] = isDarkTheme(theme)
    ? [theme.workspaceSubtle, [0.34, 0.66]]
    : [theme.workspaceBg, [0.28, 0.62]]
  // The accent itself closes the ramp as it was given, after two `rgb(…)` mixtures. If the accent
  // is no colour, `mixColors` returns the nearer end, so the light ramp becomes surface, accent,
  // accent: still three stops.
  return [...ratios.map((ratio) => mixColors(surface, accent, ratio)), accent]
}

/** An unknown ramp gives the default one. */
export const resolveMapColors = (theme: ChartTheme, colorConfig: MapColorConfig = {}): ResolvedMapColors => {
  const { choroplethRampId, choroplethCustomColor, heatmapRampId } = colorConfig
  // The custom colour counts only while the custom ramp is chosen. Without this check, one left
  // over from an earlier choice would also tint the 'theme' ramp and the fallback for unknown ids,
  // because both are built from this accent.
  const customAccent = choroplethRampId === 'custom' ? normalizeHexColor(choroplethCustomColor) : undefined
  // The ramps are copied, so that a caller who changes its stops doesn't change the shared lists.
  // 'theme', 'custom' and unknown ids all lack stops and so reach the derived ramp, where 'custom'
  // without a valid colour ends up with the theme's primary accent.
  return {
    pinColor: normalizeHexColor(colorConfig.pinColor) ?? theme.warmAccent,
    clusterColor: normalizeHexColor(colorConfig.clusterColor) ?? theme.primaryAccent,
    bubbleColor: normalizeHexColor(colorConfig.bubbleColor) ?? theme.primaryAccent,
    choroplethStops:
      CHOROPLETH_RAMPS.find(({ id }) => id === choroplethRampId)?.stops?.[theme.resolvedMode].slice() ??
      buildSequentialRampFromAccent(customAccent ?? theme.primaryAccent, theme),
    heatmapStops: (HEATMAP_RAMPS.find(({ id }) => id === heatmapRampId) ?? HEATMAP_RAMPS[0]).stops.slice(),
  }
}
