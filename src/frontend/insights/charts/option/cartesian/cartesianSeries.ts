import type { BarSeriesOption, LineSeriesOption } from 'echarts/charts'
import { resolveItemColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import { MONO_FAMILY } from '@/frontend/insights/charts/option/fontFamilies'
import { colorWithAlpha } from '@/frontend/insights/charts/theme/colorWithAlpha'
import { getContrastingTextColor } from '@/shared/appearance/contrast'
import type { ChartSeries } from '@/shared/insights/engine/chart/chartData'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { CartesianPlan } from './cartesianPlan'

const STACK = 'all'
const SYMBOLS_UP_TO = 36
const RADIUS = 4

/** The label of one value. Empty for a missing value, and for a zero that isn't shown. */
export const labelWriter =
  ({ isPercent, scale }: CartesianPlan, { values, format }: ChartSeries, isZeroShown: boolean) =>
  ({ dataIndex }: { dataIndex: number }): string => {
    const value = values[dataIndex]
    if (value === null || value === undefined || (value === 0 && !isZeroShown)) return ''
    return isPercent
      ? `${value.toFixed(0)}%`
      : formatInsightNumber(value, format, { compactAxis: true, scale })
  }

/** Marks all points or, where they crowd, only those without neighbours, which no line would show. */
export const markPoints = (values: unknown[], isCrowded: boolean): Partial<LineSeriesOption> => {
  const isMissing = (index: number) => (values[index] ?? null) === null
  const isAlone = (index: number) => !isMissing(index) && isMissing(index - 1) && isMissing(index + 1)
  if (!isCrowded) return { symbol: 'circle', showSymbol: true }
  return values.some((_, index) => isAlone(index))
    ? { symbol: (_, { dataIndex }) => (isAlone(dataIndex) ? 'circle' : 'none'), showSymbol: true }
    : { symbol: 'circle', showSymbol: false }
}

const buildLine = (plan: CartesianPlan, series: ChartSeries, color: string): LineSeriesOption => ({
  type: 'line',
  smooth: plan.encoding.smoothLine === true,
  ...markPoints(series.values, series.values.filter((value) => value !== null).length > SYMBOLS_UP_TO),
  showAllSymbol: true,
  symbolSize: 6,
  lineStyle: { width: 2.5, color },
  itemStyle: { color, borderColor: plan.theme.workspaceBg, borderWidth: 1.5 },
  // Always set, if only to undefined: without the field, a line that was an area would stay filled.
  areaStyle: plan.isArea
    ? {
        color: {
          type: 'linear',
          x: 0,
          y: 0,
          x2: 0,
          y2: 1,
          colorStops: [
            { offset: 0, color: colorWithAlpha(color, 0.34) },
            { offset: 1, color: colorWithAlpha(color, 0.03) },
          ],
        },
      }
    : undefined,
  label: {
    show: plan.showLabels,
    position: 'top',
    color: plan.theme.textSecondary,
    textBorderColor: plan.theme.workspaceBg,
    textBorderWidth: 2,
    minMargin: 2,
    fontSize: 10,
    fontFamily: MONO_FAMILY,
    formatter: labelWriter(plan, series, true),
  },
  labelLayout: { hideOverlap: true },
  data: series.values,
})

/** Round where the value ends, and square where it starts. */
const barCorners = (isHorizontal: boolean, isNegative: boolean): number[] => {
  const r = RADIUS
  if (isHorizontal) return isNegative ? [r, 0, 0, r] : [0, r, r, 0]
  return isNegative ? [0, 0, r, r] : [r, r, 0, 0]
}

const isSplitByAxis = ({ encoding: { x, xLevels = [], color } }: CartesianPlan): boolean =>
  color !== undefined &&
  [x, ...xLevels].some((level) => level?.field === color.field && level.dateBucket === color.dateBucket)

const buildBar = (
  plan: CartesianPlan,
  series: ChartSeries,
  color: string,
  isOutermost: boolean,
): BarSeriesOption => {
  const { isHorizontal, isStacked, theme, data } = plan
  const corners = (isNegative: boolean) => (isOutermost ? barCorners(isHorizontal, isNegative) : 0)
  const isFading = data.series.length > 1
  return {
    type: 'bar',
    // Here each category belongs to one series: side by side, the other series would take empty room.
    barGap: isSplitByAxis(plan) ? '-100%' : undefined,
    barMaxWidth: isHorizontal ? 28 : 44,
    itemStyle: { color, borderRadius: corners(false) },
    emphasis: { focus: isFading ? 'series' : 'none' },
    label: {
      show: plan.showLabels,
      position: isStacked ? 'inside' : 'outside',
      color: isStacked ? getContrastingTextColor(color) : theme.textSecondary,
      // A label that is wider than its bar stays readable beside it.
      textBorderColor: isStacked ? color : theme.workspaceBg,
      textBorderWidth: 2,
      minMargin: isHorizontal ? 0 : 6,
      fontSize: 10,
      fontFamily: MONO_FAMILY,
      formatter: labelWriter(plan, series, false),
    },
    labelLayout: { hideOverlap: true },
    data: series.values.map((value, index) => {
      const isNegative = value !== null && value < 0
      if (!isNegative && !plan.isColoredByCategory) return value
      const own = plan.isColoredByCategory && {
        color: resolveItemColor(data.categories[index] ?? '', index, theme, plan.encoding.colorConfig),
      }
      return {
        value,
        itemStyle: { ...own, borderRadius: corners(isNegative) },
        // At the end of the bar, the label of a loss would lie on the names.
        ...(isNegative && !isStacked && { label: { position: isHorizontal ? 'right' : 'top' } as const }),
      }
    }),
  }
}

export const buildCartesianSeries = (plan: CartesianPlan): (BarSeriesOption | LineSeriesOption)[] => {
  const { data, theme, encoding } = plan
  return data.series.map((series, index) => {
    const color = plan.soleColor ?? resolveItemColor(series.name, index, theme, encoding.colorConfig)
    const isOutermost = !plan.isStacked || index === data.series.length - 1
    return {
      // The library updates a series with the same id, so that its marks move to their new values.
      id: String(index),
      name: series.name,
      stack: plan.isStacked ? STACK : undefined,
      ...(plan.isLineLike ? buildLine(plan, series, color) : buildBar(plan, series, color, isOutermost)),
    }
  })
}
