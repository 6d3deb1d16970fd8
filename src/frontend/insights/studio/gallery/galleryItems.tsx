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
import { keysOf } from '@/shared/keysOf'

export interface GalleryItem {
  value: InsightVisualType
  label: string
  detail?: string
  icon: Icon
}

type AdvancedType = 'decomp' | 'calendar' | 'scorecard'

const listItems = <Type extends InsightVisualType>(
  items: Record<Type, Omit<GalleryItem, 'value'>>,
): GalleryItem[] => keysOf(items).map((value) => ({ value, ...items[value] }))

export const GALLERY_ITEMS = listItems<Exclude<InsightVisualType, AdvancedType>>({
  bar: { label: 'Column', icon: ChartColumn },
  horizontal_bar: { label: 'Bar', icon: ChartBar },
  stacked_bar: { label: 'Stacked', icon: ChartNoAxesColumn },
  line: { label: 'Line', icon: TrendingUp },
  area: { label: 'Area', icon: ChartArea },
  donut: { label: 'Donut', icon: ChartPie },
  scatter: { label: 'Scatter', icon: ChartScatter },
  kpi: { label: 'KPI', icon: Hash },
  pivot_grid: { label: 'Pivot', icon: Sheet },
  geo_region: { label: 'Region Map', icon: Globe },
  geo_points: { label: 'Pin Map', icon: MapPin },
  pie: { label: 'Pie', icon: ChartPie },
})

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

export const ADVANCED_ITEMS = listItems<AdvancedType>({
  decomp: { label: 'Decomp', detail: 'Root', icon: onBadge(tinted(GitFork, 'rotate-90'), 'amber') },
  calendar: { label: 'Calendar', detail: 'Daily', icon: onBadge(ActivityDotsIcon, 'mint') },
  scorecard: { label: 'Scorecard', detail: 'Goals', icon: onBadge(Target, 'neutral') },
})
