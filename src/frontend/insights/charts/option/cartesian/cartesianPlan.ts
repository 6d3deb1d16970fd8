import { resolvePrimaryColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import type { ChartSetting } from '@/frontend/insights/charts/option/chartSetting'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { readPeriod } from '@/shared/columns/periods'
import type { ChartDataResult, ChartSeries } from '@/shared/insights/engine/chart/chartData'
import { orderLabels } from '@/shared/insights/engine/values/compareBucketValues'
import { BLANK_LABEL } from '@/shared/insights/engine/values/labels'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import { namePeriod } from '@/shared/insights/namePeriod'
import { fitNumberScale, measureExtent, type NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import type { VisualType } from '@/shared/insights/visualType'

/** What the parts of a bar, line or area chart agree upon. */
export interface CartesianPlan {
  data: ChartDataResult
  encoding: InsightEncoding
  theme: ChartTheme
  isHorizontal: boolean
  /** True for lines and areas, false for bars. */
  isLineLike: boolean
  isArea: boolean
  isStacked: boolean
  isPercent: boolean
  /** The categories are months or days, so a reader can do without some of their labels. */
  isCalendar: boolean
  nameCategory: (category: string) => string
  /** Every bar has the colour of its category. */
  isColoredByCategory: boolean
  /** The colour of a chart with a single series. */
  soleColor?: string
  showLabels: boolean
  /** For the axis and for totals. */
  format: ValueFormat | undefined
  /** Fits the original values, also where the chart shows shares. */
  scale: NumberScale
}

const fitScale = (series: ChartSeries[]): NumberScale =>
  fitNumberScale(
    measureExtent(series.flatMap(({ values, rawValues = values }) => rawValues)),
    series[0]?.field,
  )

const unitOf = ({ format }: ChartSeries) =>
  format?.style === 'currency' ? (format.currencyCode ?? 'USD') : format?.style === 'percent' ? '%' : ''

/** The first measure's format, unless its dollar or percent sign would be wrong for another measure. */
const findSharedFormat = (series: ChartSeries[]): ValueFormat | undefined =>
  new Set(series.map(unitOf)).size > 1 && series[0] && unitOf(series[0])
    ? { style: 'number' }
    : series[0]?.format

/** Whether all labels are periods in order of time. Those from a query have no bucket that would tell. */
export const ascendInTime = (labels: string[]): boolean => {
  const periods = labels.filter((name) => name !== BLANK_LABEL)
  const compare = orderLabels(periods)
  return periods.every(
    (name, index) =>
      (readPeriod(name) || namePeriod(name) !== name) && compare(periods[index - 1] ?? '', name) <= 0,
  )
}

const isCalendarAxis = ({ x, xLevels = [] }: InsightEncoding, categories: string[]): boolean => {
  const [level = x, ...inner] = xLevels
  if (inner.length > 0) return false
  return level?.dateBucket === 'iso_month' || level?.dateBucket === 'iso_day' || ascendInTime(categories)
}

export const planCartesian = (
  visualType: VisualType,
  data: ChartDataResult,
  { encoding, theme, showLabels }: Pick<ChartSetting, 'encoding' | 'theme' | 'showLabels'>,
): CartesianPlan => {
  const isArea = visualType === 'area'
  const isUnsplit = data.series.length === 1 && !encoding.color
  const { colorConfig } = encoding
  const isCalendar = isCalendarAxis(encoding, data.categories)
  return {
    data,
    encoding,
    theme,
    isHorizontal: visualType === 'horizontal_bar',
    isLineLike: visualType === 'line' || isArea,
    isArea,
    isStacked: visualType === 'stacked_bar' || data.stackMode !== 'grouped',
    isPercent: data.stackMode === 'percent',
    isCalendar,
    nameCategory: isCalendar ? namePeriod : (category) => category,
    isColoredByCategory:
      (visualType === 'bar' || visualType === 'horizontal_bar') &&
      isUnsplit &&
      colorConfig?.colorByCategory === true,
    ...(isUnsplit && { soleColor: resolvePrimaryColor(theme, colorConfig) }),
    showLabels,
    format: findSharedFormat(data.series),
    scale: fitScale(data.series),
  }
}
