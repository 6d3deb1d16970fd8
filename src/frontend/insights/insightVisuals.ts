import {
  CalendarDays,
  ChartColumn,
  ChartPie,
  ChartScatter,
  GitFork,
  Globe,
  Hash,
  LayoutDashboard,
  MapPin,
  Sheet,
  Target,
  TrendingUp,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import type { VisualType } from '@/shared/insights/visualType'

/** Colours as CSS values; `fg` also tints icons and cards. */
interface InsightVisualBadge {
  label: string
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
  warm: { bg: 'var(--warm-accent-soft)', fg: 'var(--primary-accent)' },
  accent: {
    bg: 'color-mix(in srgb, var(--primary-accent) var(--pick-strength), transparent)',
    fg: 'var(--primary-accent)',
  },
}

const visuals: Record<VisualType, readonly [icon: Icon, label: string, look: keyof typeof looks]> = {
  bar: [ChartColumn, 'Bar', 'sky'],
  horizontal_bar: [ChartColumn, 'Bar', 'sky'],
  stacked_bar: [ChartColumn, 'Bar', 'sky'],
  line: [TrendingUp, 'Line', 'sky'],
  area: [TrendingUp, 'Area', 'sky'],
  pie: [ChartPie, 'Pie', 'sky'],
  donut: [ChartPie, 'Donut', 'sky'],
  scatter: [ChartScatter, 'Scatter', 'sky'],
  kpi: [Hash, 'KPI', 'mint'],
  pivot_grid: [Sheet, 'Pivot', 'mint'],
  geo_region: [Globe, 'Map', 'warm'],
  geo_points: [MapPin, 'Map', 'warm'],
  decomp: [GitFork, 'Decomp', 'amber'],
  calendar: [CalendarDays, 'Calendar', 'mint'],
  scorecard: [Target, 'Scorecard', 'accent'],
  dashboard: [LayoutDashboard, 'Board', 'warm'],
}

/** Undefined, as below, for a type that only a newer version knows. */
export const getInsightVisualIcon = (visualType: VisualType): Icon | undefined => visuals[visualType]?.[0]

export const getInsightVisualBadge = (visualType: VisualType): InsightVisualBadge | undefined => {
  const visual = visuals[visualType]
  return visual && { label: visual[1], ...looks[visual[2]] }
}
