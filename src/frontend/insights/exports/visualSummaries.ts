/*
 * Reduces visuals to texts that fit on a page: cards for key figures, and short tables for pivots,
 * charts and scatter plots. Each builder computes its figures from rows, encoding and filters with
 * the shared engine, then formats them, so the tables hold finished strings. Tables are cut to a
 * fixed extent, and what was cut is counted in `leftOut`. Pivots take their extent from the
 * caller, while charts use the limits set below.
 */
import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import { resolveItemColor, resolvePrimaryColor } from '@/frontend/insights/charts/colors/resolveChartColors'
import type { ChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { createPivotFormatter } from '@/frontend/insights/visuals/pivot/createPivotFormatter'
import type { RowValues } from '@/shared/data/cellValue'
import type { ExportKpiCard, ExportSummaryTable } from '@/shared/exports/insightExport'
import type { ChartDataResult } from '@/shared/insights/engine/chart/chartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import { buildKpiCards, type KpiDataResult } from '@/shared/insights/engine/kpi/buildKpiData'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import { fitNumberScale, measureExtent } from '@/shared/insights/numbers/numberScale'
import type { VisualType } from '@/shared/insights/visualType'

/** What a visual is drawn from. */
interface VisualData {
  rows: RowValues[]
  encoding: InsightEncoding
  filters: InsightFilter[]
}

/**
 * A negative number brings its own sign. Zero counts as a gain and gets a plus.
 */
const plus = (value: number): string => (value >= 0 ? '+' : '')

/**
 * The percentage wins over the absolute change. Without a percentage, a change of 40 is shown as a
 * plus and the number in the card's own format, with no mention of what it is compared to.
 */
const describeDelta = ({ delta, deltaPercent, comparisonLabel, format }: KpiDataResult) => {
  if (deltaPercent !== null) {
    return `${plus(deltaPercent)}${formatPercentage(deltaPercent)} vs ${comparisonLabel || 'prior'}`
  }
  return delta === null ? undefined : plus(delta) + formatInsightNumber(delta, format)
}

/**
 * Without a change, both `delta` and `deltaPositive` are absent rather than undefined or false. A
 * change of zero is reported as positive, which matches its plus sign.
 */
export const describeKpi = (card: KpiDataResult) => ({
  label: card.label,
  value: formatInsightNumber(card.value, card.format),
  ...(card.delta !== null && { delta: describeDelta(card), deltaPositive: card.delta >= 0 }),
  subtitle: `${card.filteredRowCount.toLocaleString()} records`,
})

/**
 * A lone card takes the primary colour; among several, the label and the position decide. The
 * whole list is therefore needed, not just the card.
 */
export const resolveKpiColor = (
  { label }: KpiDataResult,
  index: number,
  { length }: KpiDataResult[],
  { colorConfig }: InsightEncoding,
  theme: ChartTheme,
): string =>
  length === 1
    ? resolvePrimaryColor(theme, colorConfig)
    : resolveItemColor(label, index, theme, colorConfig, { usePrimaryForFirst: true })

export const buildExportKpiCards = (
  { rows, encoding, filters }: VisualData,
  theme: ChartTheme,
): ExportKpiCard[] =>
  buildKpiCards(rows, encoding, filters).map((card, index, cards) => ({
    ...describeKpi(card),
    accentColor: resolveKpiColor(card, index, cards, encoding, theme),
  }))

/** Below zero there was room for more. */
const countLeftOut = (rows: number, columns = 0) => ({
  rows: Math.max(0, rows),
  columns: Math.max(0, columns),
})

interface PivotExtent {
  rows: number
  columns: number
  /** Subtotals are named as such, and the totals of rows and columns are added. */
  totals: boolean
}

/**
 * A caller that already has the matrix can pass it, and then `rows` and `filters` are not read.
 * The encoding is still needed for the grand total and the accent colour.
 */
export const buildPivotSummary = (
  { rows, encoding, filters }: VisualData,
  theme: ChartTheme,
  extent: PivotExtent,
  matrix = buildPivotMatrix(rows, encoding, filters),
): ExportSummaryTable => {
  const format = createPivotFormatter(matrix)
  // Beside a single column, a row total would have nothing to add up.
  const hasRowTotal = extent.totals && matrix.columnKeys.length > 1
  // The cut comes before the total is added, so an extent of 8 columns can give 9 cells. Headers,
  // rows and the totals row all pass through here, which keeps their columns aligned.
  const shown = <Cell>(cells: Cell[], total: Cell) => [
    ...cells.slice(0, extent.columns),
    ...(hasRowTotal ? [total] : []),
  ]
  const line = (label: string, cells: (number | null)[], total: number | null) => [
    label,
    ...shown(cells, total).map(format),
  ]
  const hasGrandTotal = extent.totals && encoding.pivotOptions?.showGrandTotal !== false
  // `leftOut` is measured against the full matrix: 30 rows with an extent of 25 leave out 5.
  // `ownColumns` counts the columns that are not column keys of the matrix, which are the labels
  // and, where present, the row total.
  return {
    title: matrix.measureLabel,
    headers: [matrix.rowFieldLabels.join(' / ') || 'Category', ...shown(matrix.columnKeys, 'Row Total')],
    rows: matrix.rows
      .slice(0, extent.rows)
      .map(({ isSubtotal, rowValues, cells, rowTotal }) =>
        line(
          isSubtotal && extent.totals ? `${rowValues[0]} (Subtotal)` : rowValues.join(' / '),
          cells,
          rowTotal,
        ),
      ),
    ...(hasGrandTotal && { totalsRow: line('Grand Total', matrix.columnTotals, matrix.grandTotal) }),
    leftOut: countLeftOut(matrix.rows.length - extent.rows, matrix.columnKeys.length - extent.columns),
    ownColumns: hasRowTotal ? 2 : 1,
    accentColor: resolvePrimaryColor(theme, encoding.colorConfig),
  }
}

const SUMMARY_ROWS = 15
const SUMMARY_SERIES = 6

const summarizeCategories = ({ categories, series }: ChartDataResult, { x }: InsightEncoding) => {
  // The table has the amounts, also where the chart draws shares.
  const columns = series.slice(0, SUMMARY_SERIES).map(({ name, format, values, rawValues = values }) => {
    // The scale is fitted to the whole series, not just to the rows shown, and is shared by all
    // cells of the column so that they can be compared.
    const scale = fitNumberScale(measureExtent(rawValues), name)
    return { name, textAt: (index: number) => formatInsightNumber(rawValues[index], format, { scale }) }
  })
  // With 20 categories and 7 series, the table has 15 rows and 7 headers, one of them for the
  // category, and leaves out 5 rows and 1 column.
  return {
    title: 'Data Summary',
    headers: [x?.field || 'Category', ...columns.map(({ name }) => name)],
    rows: categories
      .slice(0, SUMMARY_ROWS)
      .map((category, index) => [category, ...columns.map(({ textAt }) => textAt(index))]),
    leftOut: countLeftOut(categories.length - SUMMARY_ROWS, series.length - SUMMARY_SERIES),
    ownColumns: 1,
  }
}

/**
 * Points are taken series by series until 15 are reached, so a long first series can fill the
 * table alone. Series of 10 and 40 points show 10 and 5, and leave out 35.
 */
const summarizePoints = ({ series, xLabel, yLabel }: ScatterDataResult) => ({
  title: 'Sample Points',
  headers: ['Series', xLabel, yLabel],
  rows: series
    .flatMap(({ name, points }) =>
      points.slice(0, SUMMARY_ROWS).map(({ x, y }) => [name, formatInsightNumber(x), formatInsightNumber(y)]),
    )
    .slice(0, SUMMARY_ROWS),
  leftOut: countLeftOut(series.reduce((sum, { points }) => sum + points.length, 0) - SUMMARY_ROWS),
})

/** The first categories or points of a chart. Undefined for an empty chart. */
export const buildChartSummary = ({
  visualType,
  rows,
  encoding,
  filters,
}: VisualData & { visualType: VisualType }): ExportSummaryTable | undefined => {
  const content = buildChartContent(visualType, rows, encoding, filters)
  const table =
    content.visualType === 'scatter'
      ? summarizePoints(content.scatterData)
      : summarizeCategories(content.chartData, encoding)
  // Categories without a series would give a table of labels only, so a single header counts as
  // empty too.
  return table.rows.length > 0 && table.headers.length > 1 ? table : undefined
}
