/*
 * Filters the rows, groups them into categories with one accumulator for each part, then orders
 * the categories and cuts them to the top ones. What is cut off can be folded into one more
 * category before the accumulators are finalized into series. Folding has to come first, because
 * finished averages could not be merged correctly. Totals are summed from the plain values, and
 * only the returned series are turned into shares.
 */
import type { RowValues } from '@/shared/data/cellValue'
import { finalizeAccumulator, mergeAccumulators } from '@/shared/insights/engine/rows/accumulator'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { formatHierarchy } from '@/shared/insights/engine/shelf/formatHierarchicalChildLabel'
import { compareBucketValues } from '@/shared/insights/engine/values/compareBucketValues'
import { nameRest } from '@/shared/insights/engine/values/labels'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { isPieOrDonut, type VisualType } from '@/shared/insights/visualType'
import type { ChartDataResult, ChartSeries } from './chartData'
import { type Category, groupRows, type Part } from './groupRows'
import { leaveOutUndated } from './leaveOutUndated'
import { LEVEL_SEPARATOR } from './levelLabels'
import { orderCategories } from './orderCategories'
import { readMeasures } from './readMeasures'

/**
 * Null, NaN and infinite values add nothing to a sum, so one of them can't spoil a total.
 */
const finiteOrZero = (value: number | null | undefined): number =>
  typeof value === 'number' && Number.isFinite(value) ? value : 0

/** Away from zero at a half, judged by the number's exact value: 1.005 lies just below and gives 1. */
const roundToHundredths = (value: number): number => Number(value.toFixed(2)) + 0

/** Each value as its share of 100 within its category. */
const toShares = (series: ChartSeries[], categoryCount: number): ChartSeries[] => {
  // Absolute values keep amounts of opposite sign from cancelling out: -1 and 3 are measured
  // against 4, not 2.
  const sums = Array.from({ length: categoryCount }, (_, index) =>
    series.reduce((sum, { values }) => sum + Math.abs(finiteOrZero(values[index])), 0),
  )
  return series.map((one) => ({
    ...one,
    rawValues: one.values,
    values: one.values.map((value, index) => {
      // Null stays null, so that a gap doesn't become a zero; a sum of 0 gives 0 instead of a
      // division by zero.
      const sum = sums[index]
      return value === null ? null : sum ? roundToHundredths((value / sum) * 100) : 0
    }),
  }))
}

/** Merges categories into one by their rows, so that an average stays an average over rows. */
const foldInto = (label: string, categories: Category[], parts: Part[]): Category => {
  const folded: Category = { labels: [label], accumulators: [] }
  for (const { accumulators } of categories) {
    parts.forEach(({ measure }, place) => {
      const accumulator = accumulators[place]
      if (!accumulator) return
      // Merging fills `total` in place, so it has to be a fresh accumulator. The cut-off
      // categories are folded twice, into the rest and into the overall value, and must stay
      // unchanged in between.
      const total = folded.accumulators[place] ?? measure.start()
      folded.accumulators[place] = total
      mergeAccumulators(total, accumulator)
    })
  }
  return folded
}

const PIE_CATEGORIES = 8

/**
 * A part and its accumulator in each category share the index `place`. Sorting may therefore only
 * happen at the end, when the values have been read.
 */
const buildSeries = (parts: Part[], categories: Category[], all: Category): ChartSeries[] => {
  const series = parts.map(({ measure, colorGroup }, place): ChartSeries => {
    const { name, field, aggregation, format } = measure
    return {
      name: colorGroup ?? name,
      field,
      aggregation,
      ...(colorGroup !== undefined && { colorGroup }),
      ...(format && { format }),
      values: categories.map(({ accumulators }) => finalizeAccumulator(accumulators[place], aggregation)),
      overall: finalizeAccumulator(all.accumulators[place], aggregation),
    }
  })
  // Without colours all names compare as the same text, and the stable sort leaves the measures in
  // their order.
  return series.sort((a, b) => compareBucketValues(a.colorGroup ?? '', b.colorGroup ?? ''))
}

/** Turns rows into the categories and series of a bar, line, area, pie or donut chart. */
export const buildChartData = (
  rows: RowValues[],
  encoding: InsightEncoding,
  filters: InsightFilter[] = [],
  visualType: VisualType = 'bar',
): ChartDataResult => {
  const { sortBy } = encoding
  const isPie = isPieOrDonut(visualType)
  const stackMode = encoding.stackMode ?? (visualType === 'stacked_bar' ? 'stacked' : 'grouped')
  const levels = getEffectiveXLevels(encoding)

  const filtered = filterRows(rows, filters)
  // Rows left out here still count in `filteredRowCount`, which is taken from `filtered`.
  const { dated } = leaveOutUndated(filtered, encoding, visualType)
  const grouped = groupRows(dated, levels, readMeasures(encoding), isPie ? undefined : encoding.color)
  const ordered = orderCategories(grouped, levels, sortBy, isPie || visualType === 'horizontal_bar')

  // A given `topN` goes before the limit for pies, and 2.9 counts as 2. Zero or less counts as not
  // given: a pie of twelve then shows eight and cuts off four, while other charts keep all.
  const topN =
    sortBy?.topN && sortBy.topN > 0 ? Math.floor(sortBy.topN) : isPie ? PIE_CATEGORIES : ordered.length
  const removed = ordered.slice(topN)
  // Grouping is the default: only an explicit false drops the cut-off categories.
  const hasOther = removed.length > 0 && sortBy?.groupOther !== false
  // A copy, so that the rest pushed onto it doesn't get into `ordered`, where it would count twice
  // in the overall value.
  const shown = ordered.slice(0, topN)
  if (hasOther) {
    // The name must differ from the outermost label of every category, including those cut off.
    const rest = nameRest((label) => ordered.some(({ labels }) => labels[0] === label))
    shown.push(foldInto(rest, removed, grouped.parts))
  }

  const series = buildSeries(grouped.parts, shown, foldInto('All', ordered, grouped.parts))
  // Covers the categories shown: if 12 and 11 stay and the others are dropped without a rest, the
  // grand total is 23, while `overall` still includes them.
  const categoryTotals = shown.map((_, index) =>
    series.reduce((total, { values }) => total + finiteOrZero(values[index]), 0),
  )
  const tuples = shown.map(({ labels }) => formatHierarchy(labels))
  return {
    categories: tuples.map((labels) => labels.join(LEVEL_SEPARATOR)),
    ...(levels.length > 1 && { categoryTuples: tuples, categoryPaths: shown.map(({ labels }) => labels) }),
    series: stackMode === 'percent' && !isPie ? toShares(series, shown.length) : series,
    categoryTotals,
    grandTotal: categoryTotals.reduce((sum, total) => sum + total, 0),
    rowCount: rows.length,
    filteredRowCount: filtered.length,
    truncatedToTopN: removed.length > 0,
    removedCategoryCount: removed.length,
    otherCategoryIncluded: hasOther,
    stackMode,
  }
}
