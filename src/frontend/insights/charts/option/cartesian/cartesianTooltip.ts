/*
 * Turns the marks under the pointer into tooltip markup. The outer function takes the plan once
 * and returns the formatter, which reads names and values from the plan's data by the indexes of
 * each mark. Rows may be cut down to the largest values, while the total still counts every
 * hovered mark with a value.
 */
import {
  type HoveredMark,
  TOOLTIP_DIVIDER,
  tooltipColumns,
  tooltipHeader,
  tooltipRow,
} from '@/frontend/insights/charts/option/tooltipMarkup'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { writeNumber } from '@/shared/typedValues'
import type { CartesianPlan } from './cartesianPlan'

/** There is no room for more series: then only those with a value are listed, the largest first. */
const MOST_ROWS = 23

/** Every series at the category under the pointer, and what a stack amounts to. */
export const cartesianTooltip =
  ({ data, theme, isPercent, isStacked, nameCategory, format, scale }: CartesianPlan) =>
  (params: HoveredMark | HoveredMark[]): string => {
    const items = [params].flat().map(({ seriesIndex = 0, dataIndex, color }) => {
      const series = data.series[seriesIndex]
      const value = series?.values[dataIndex] ?? null
      // In a percent chart `value` is the share and `rawValue` the amount behind it. Elsewhere
      // both are the same.
      const rawValue = isPercent ? (series?.rawValues?.[dataIndex] ?? null) : value
      return { series, dataIndex, color, value, rawValue }
    })
    const [first] = items
    if (!first) return ''
    const valued = items.filter(({ rawValue }) => rawValue !== null)
    const listed = items.length > MOST_ROWS ? valued : items
    // Sorting a copy leaves the smaller case in series order. With 40 series, one of them empty,
    // 39 are listed, 23 named and 16 counted as more.
    const named =
      listed.length > MOST_ROWS
        ? listed.toSorted((a, b) => (b.rawValue ?? 0) - (a.rawValue ?? 0)).slice(0, MOST_ROWS)
        : listed
    const rows = named.map(({ series, color, value, rawValue }) => {
      const amount = formatInsightNumber(rawValue, series?.format, { scale })
      return tooltipRow({
        label: series?.name ?? '',
        value: isPercent ? `${writeNumber(value?.toFixed(1) ?? 0)}% (${amount})` : amount,
        color: typeof color === 'string' ? color : theme.primaryAccent,
      })
    })
    const unnamed = listed.length - named.length
    if (unnamed > 0) rows.push(tooltipRow({ label: `${unnamed.toLocaleString()} more`, value: '' }))
    let sum = ''
    if (isStacked && data.series.length > 1 && valued.length > 0) {
      // Adds up `valued`, not `named`, so series behind the "more" row still count.
      const total = valued.reduce((sum, { rawValue }) => sum + (rawValue ?? 0), 0)
      const value = formatInsightNumber(total, format, { scale })
      sum = TOOLTIP_DIVIDER + tooltipRow({ label: 'Total', value })
    }
    return tooltipHeader(nameCategory(data.categories[first.dataIndex] ?? '')) + tooltipColumns(rows) + sum
  }
