import {
  ChartArea,
  ChartBar,
  ChartColumn,
  ChartNoAxesColumn,
  ChartPie,
  ChartScatter,
  GitFork,
  Globe,
  Hash,
  MapPin,
  Sheet,
  Target,
  TrendingUp,
} from 'lucide-react'
import { IconTile } from '@/frontend/ui/IconTile'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'
import type { Tone } from '@/frontend/ui/tone'
import type { InsightVisualType } from '@/shared/insights/visualType'

export interface GalleryItem {
  value: InsightVisualType
  label: string
  detail?: string
  icon: Icon
}

export const GALLERY_ITEMS: GalleryItem[] = [
  { value: 'bar', label: 'Column', icon: ChartColumn },
  { value: 'horizontal_bar', label: 'Bar', icon: ChartBar },
  { value: 'stacked_bar', label: 'Stacked', icon: ChartNoAxesColumn },
  { value: 'line', label: 'Line', icon: TrendingUp },
  { value: 'area', label: 'Area', icon: ChartArea },
  { value: 'donut', label: 'Donut', icon: ChartPie },
  { value: 'scatter', label: 'Scatter', icon: ChartScatter },
  { value: 'kpi', label: 'KPI', icon: Hash },
  { value: 'pivot_grid', label: 'Pivot', icon: Sheet },
  { value: 'geo_region', label: 'Region Map', icon: Globe },
  { value: 'geo_points', label: 'Pin Map', icon: MapPin },
  { value: 'pie', label: 'Pie', icon: ChartPie },
]

const DOTS = [0.24, 0.48, 0.74, 0.48, 0.74, 1, 0.74, 1, 0.48].map((opacity, index) => ({
  opacity,
  cx: 3.5 + 4.5 * (index % 3),
  cy: 3.5 + 4.5 * Math.floor(index / 3),
}))

const ActivityDotsIcon: Icon = ({ className }) => (
  <svg aria-hidden="true" viewBox="0 0 16 16" fill="currentColor" className={className}>
    {DOTS.map((dot) => (
      <circle key={`${dot.cx} ${dot.cy}`} r={1.6} {...dot} />
    ))}
  </svg>
)

const onBadge =
  (icon: Icon, tone: Tone): Icon =>
  () => <IconTile size="small" icon={icon} tone={tone} />

export const ADVANCED_ITEMS: GalleryItem[] = [
  { value: 'decomp', label: 'Decomp', detail: 'Root', icon: onBadge(tinted(GitFork, 'rotate-90'), 'amber') },
  { value: 'calendar', label: 'Calendar', detail: 'Daily', icon: onBadge(ActivityDotsIcon, 'mint') },
  { value: 'scorecard', label: 'Scorecard', detail: 'Goals', icon: onBadge(Target, 'neutral') },
]
