import {
  type HoveredMark,
  TOOLTIP_DIVIDER,
  tooltipColumns,
  tooltipHeader,
  tooltipRow,
} from '@/frontend/insights/charts/option/tooltipMarkup'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { CartesianPlan } from './cartesianPlan'

/** Every series at the category under the pointer, and what a stack amounts to. */
export const cartesianTooltip =
  ({ data, theme, isPercent, isStacked, nameCategory, format, scale }: CartesianPlan) =>
  (params: HoveredMark | HoveredMark[]): string => {
    const items = [params].flat()
    const [first] = items
    if (!first) return ''
    let total: number | undefined
    const rows = items.map(({ seriesIndex = 0, dataIndex, color }) => {
      const series = data.series[seriesIndex]
      const value = series?.values[dataIndex]
      const rawValue = isPercent ? series?.rawValues?.[dataIndex] : value
      if (typeof rawValue === 'number') total = (total ?? 0) + rawValue
      const amount = formatInsightNumber(rawValue, series?.format, { scale })
      return tooltipRow({
        label: series?.name ?? '',
        value: isPercent ? `${value?.toFixed(1) ?? 0}% (${amount})` : amount,
        color: typeof color === 'string' ? color : theme.primaryAccent,
      })
    })
    let sum = ''
    if (isStacked && data.series.length > 1 && total !== undefined) {
      const value = formatInsightNumber(total, format, { scale })
      sum = TOOLTIP_DIVIDER + tooltipRow({ label: 'Total', value })
    }
    return tooltipHeader(nameCategory(data.categories[first.dataIndex] ?? '')) + tooltipColumns(rows) + sum
  }
