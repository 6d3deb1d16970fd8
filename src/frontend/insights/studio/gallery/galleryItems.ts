import {
  ChartArea,
  ChartBar,
  ChartColumn,
  ChartNoAxesColumn,
  ChartPie,
  ChartScatter,
  Hash,
  TrendingUp,
} from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import type { InsightVisualType } from '@/shared/insights/visualType'

export const GALLERY_ITEMS: { value: InsightVisualType; label: string; icon: Icon }[] = [
  { value: 'bar', label: 'Column', icon: ChartColumn },
  { value: 'horizontal_bar', label: 'Bar', icon: ChartBar },
  { value: 'stacked_bar', label: 'Stacked', icon: ChartNoAxesColumn },
  { value: 'line', label: 'Line', icon: TrendingUp },
  { value: 'area', label: 'Area', icon: ChartArea },
  { value: 'donut', label: 'Donut', icon: ChartPie },
  { value: 'scatter', label: 'Scatter', icon: ChartScatter },
  { value: 'kpi', label: 'KPI', icon: Hash },
  { value: 'pie', label: 'Pie', icon: ChartPie },
]
