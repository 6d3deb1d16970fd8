import type { RowValues } from '@/shared/data/cellValue'
import { finalizeAccumulator } from '@/shared/insights/engine/rows/accumulator'
import { type CrossFilters, filterRows } from '@/shared/insights/engine/rows/filterRows'
import { formatHierarchicalChildLabel } from '@/shared/insights/engine/shelf/formatHierarchicalChildLabel'
import { compareBucketValues } from '@/shared/insights/engine/values/compareBucketValues'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { VisualType } from '@/shared/insights/visualType'
import type { ChartDataResult, ChartSeries } from './chartData'
import { finiteOrZero } from './finiteOrZero'
import { foldIntoOther } from './foldIntoOther'
import { type Category, groupRows, type Part } from './groupRows'
import { orderCategories } from './orderCategories'
import { readMeasures } from './readMeasures'
import { toShares } from './toShares'

const PIE_CATEGORIES = 8
const LEVEL_SEPARATOR = ' › '

const buildSeries = (parts: Part[], categories: Category[]): ChartSeries[] => {
  const series = parts.map(({ measure, colorGroup }, place): ChartSeries => {
    const { name, field, aggregation, format } = measure
    return {
      name: colorGroup ?? name,
      field,
      aggregation,
      ...(colorGroup !== undefined && { colorGroup }),
      ...(format && { format }),
      values: categories.map(({ accumulators }) => finalizeAccumulator(accumulators[place], aggregation)),
    }
  })
  return series.sort((a, b) => compareBucketValues(a.colorGroup ?? '', b.colorGroup ?? ''))
}

const displayLabels = ({ labels }: Category): string[] =>
  labels.map((label, level) => formatHierarchicalChildLabel(labels.slice(0, level), label))

/** Turns rows into the categories and series of a bar, line, area, pie or donut chart. */
export const buildChartData = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
  visualType: VisualType = 'bar',
  crossFilters?: CrossFilters,
): ChartDataResult => {
  const { x, xLevels = [], sortBy } = encoding
  const isPie = visualType === 'pie' || visualType === 'donut'
  const stackMode = encoding.stackMode ?? (visualType === 'stacked_bar' ? 'stacked' : 'grouped')
  const levels = xLevels.length > 0 ? xLevels : x ? [x] : []

  const filtered = filterRows(rows, filters, crossFilters)
  const grouped = groupRows(filtered, levels, readMeasures(encoding), isPie ? undefined : encoding.color)
  const ordered = orderCategories(grouped, levels, sortBy, isPie || visualType === 'horizontal_bar')

  const topN =
    sortBy?.topN && sortBy.topN > 0 ? Math.floor(sortBy.topN) : isPie ? PIE_CATEGORIES : ordered.length
  const removed = ordered.slice(topN)
  const hasOther = removed.length > 0 && sortBy?.groupOther !== false
  const shown = ordered.slice(0, topN)
  if (hasOther) shown.push(foldIntoOther(removed, grouped.parts))

  const series = buildSeries(grouped.parts, shown)
  const categoryTotals = shown.map((_, index) =>
    series.reduce((total, { values }) => total + finiteOrZero(values[index]), 0),
  )
  const tuples = shown.map(displayLabels)
  return {
    categories: tuples.map((labels) => labels.join(LEVEL_SEPARATOR)),
    ...(levels.length > 1 && { categoryTuples: tuples }),
    series: stackMode === 'percent' ? toShares(series, shown.length) : series,
    categoryTotals,
    grandTotal: categoryTotals.reduce((sum, total) => sum + total, 0),
    rowCount: rows.length,
    filteredRowCount: filtered.length,
    truncatedToTopN: removed.length > 0,
    otherCategoryIncluded: hasOther,
    stackMode,
  }
}
