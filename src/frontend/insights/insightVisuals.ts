/*
 * Keeps one table of all kinds of visual and answers lookups by type: the visual itself, its icon,
 * its tinted tab icon and its badge. The table gives each kind a tone, and the tone selects the
 * colours. Saved data may hold a type that the table lacks, so the lookups return undefined or a
 * fallback instead of failing.
 */
import { ChartColumn, LayoutDashboard } from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'
import type { InsightVisualType, VisualType } from '@/shared/insights/visualType'
import { CALENDAR_VISUAL } from './visuals/calendar/calendarVisual'
import { CHART_VISUALS } from './visuals/chart/chartVisuals'
import { DECOMP_VISUAL } from './visuals/decomp/decompVisual'
import { KPI_VISUAL } from './visuals/kpi/kpiVisual'
import { MAP_VISUALS } from './visuals/map/mapVisuals'
import { PIVOT_VISUAL } from './visuals/pivot/pivotVisual'
import { SCORECARD_VISUAL } from './visuals/scorecard/scorecardType'
import type { Visual, VisualSign } from './visuals/visual'

/**
 * The type asks for a full visual for each kind of insight, but only for a label, icon and tone
 * for the dashboard.
 */
const VISUALS: Record<InsightVisualType, Visual> & Record<VisualType, VisualSign> = {
  ...CHART_VISUALS,
  ...MAP_VISUALS,
  kpi: KPI_VISUAL,
  pivot_grid: PIVOT_VISUAL,
  decomp: DECOMP_VISUAL,
  calendar: CALENDAR_VISUAL,
  scorecard: SCORECARD_VISUAL,
  dashboard: { label: 'Board', icon: LayoutDashboard, tone: 'warm' },
}

/** Undefined for a dashboard, and for a type that only a newer version knows. */
export const findVisual = (visualType: VisualType | undefined): Visual | undefined =>
  visualType === undefined || visualType === 'dashboard' ? undefined : VISUALS[visualType]

export const getInsightVisualIcon = (visualType: VisualType): Icon | undefined => VISUALS[visualType]?.icon

const TAB_TINTS = {
  sky: 'text-mint-fg',
  mint: 'text-mint-fg',
  amber: 'text-warm',
  warm: 'text-warm',
  accent: 'text-accent',
}

/**
 * Built once when the module loads, so that a type keeps the same icon component. React would
 * remount an icon whose component changed between renders.
 */
const TAB_ICONS = new Map(
  Object.entries(VISUALS).map(([type, { icon, tone }]) => [type, tinted(icon, TAB_TINTS[tone])]),
)

/**
 * An unknown type gets a plain chart icon here, without a tint.
 */
export const getInsightTabIcon = (visualType: VisualType): Icon => TAB_ICONS.get(visualType) ?? ChartColumn

/** Colours as CSS values; `fg` also tints icons and cards. */
interface InsightVisualBadge {
  label: string
  tone: VisualSign['tone']
  bg: string
  fg: string
}

const status = (name: 'sky' | 'mint' | 'amber') => ({
  bg: `var(--status-${name}-bg)`,
  fg: `var(--status-${name}-fg)`,
})

const looks = {
  sky: status('sky'),
  mint: status('mint'),
  amber: status('amber'),
  warm: { bg: 'var(--warm-accent-soft)', fg: 'var(--ink-on-warm)' },
  accent: {
    bg: 'color-mix(in srgb, var(--primary-accent) var(--pick-strength), transparent)',
    fg: 'var(--accent-ink)',
  },
}

/**
 * Dashboards do get a badge, labelled "Board" in the warm tone; an unknown type gets none.
 */
export const getInsightVisualBadge = (visualType: VisualType): InsightVisualBadge | undefined => {
  const visual = VISUALS[visualType]
  return visual && { label: visual.label, tone: visual.tone, ...looks[visual.tone] }
}
