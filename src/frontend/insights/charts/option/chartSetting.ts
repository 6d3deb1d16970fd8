import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ChartAnimationConfig } from './buildAnimationOptionFields'

/** What a chart of any kind is built from beside its data. */
export interface ChartSetting {
  encoding: InsightEncoding
  theme: ChartTheme
  showLegend: boolean
  showLabels: boolean
  animationConfig: ChartAnimationConfig
}
