/*
 * Turns one tile's rows into what the report needs to draw its chart without the app: a finished
 * chart option, the wording of its numbers, and rows for filtering by clicks. The chart is built
 * first, then its measures are described from the same content. Scatter charts take a path of
 * their own, with point sizes written out and selection by color only. Other charts get
 * cross-filter rows, computed a second time without the limit on categories.
 */
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { buildChartContent, type ChartContent } from '@/frontend/insights/charts/chartContent'
import { applyLegendChoice } from '@/frontend/insights/charts/legendChoice'
import { markerSize, measureScatter } from '@/frontend/insights/charts/option/buildScatterOption'
import { planCartesian } from '@/frontend/insights/charts/option/cartesian/cartesianPlan'
import type { ChartOption } from '@/frontend/insights/charts/option/chartOption'
import type { BriefcaseChartWording } from '@/shared/exports/briefcaseBlocks'
import {
  BRIEFCASE_MAX_ROWS_PER_TILE,
  type BriefcaseChartTile,
  type BriefcaseCrossFilterRow,
} from '@/shared/exports/briefcaseTile'
import { buildChartData } from '@/shared/insights/engine/chart/buildChartData'
import type { ScatterDataResult } from '@/shared/insights/engine/chart/scatterData'
import { getEffectiveXLevels } from '@/shared/insights/engine/shelf/effectiveLevels'
import { fitNumberScale } from '@/shared/insights/numbers/numberScale'
import { isPieOrDonut } from '@/shared/insights/visualType'
import { type BriefcaseTileInput, describeSelection, type TileSetting } from './tileInput'

/**
 * Every part may be missing, so an empty object is a valid payload for a tile without a chart.
 */
type ChartPayload = Omit<BriefcaseChartTile, keyof BriefcaseTileInput['frame'] | 'visualType'>

/**
 * Picks each measure's number scale to fit the drawn chart: scatter axes are measured one by one,
 * a pie is scaled to its total, and the series of other charts share one scale.
 */
const describeWording = (
  content: ChartContent,
  { encoding }: BriefcaseTileInput,
  { theme }: TileSetting,
): BriefcaseChartWording => {
  if (content.visualType === 'scatter') {
    const { xLabel, yLabel, sizeLabel } = content.scatterData
    const { x, y, size } = measureScatter(content.scatterData, encoding)
    const sizes = sizeLabel ? [{ name: sizeLabel, ...size }] : []
    return { measures: [{ name: xLabel, ...x }, { name: yLabel, ...y }, ...sizes] }
  }
  const { visualType, chartData } = content
  if (isPieOrDonut(visualType)) {
    // Only the first series is drawn as slices. Its total skips nulls and negative values: 30, -5
    // and null add up to 30, and the scale is fitted to 0 through 30.
    const measures = chartData.series.slice(0, 1).map(({ name, field, format, values }) => {
      const total = values.reduce((sum: number, value) => sum + Math.max(0, value ?? 0), 0)
      return { name, format, scale: fitNumberScale({ min: 0, max: total }, field) }
    })
    return { measures }
  }
  // Planned only to read the scale and the two flags; the labels don't matter here.
  const { scale, isPercent, isCalendar } = planCartesian(visualType, chartData, {
    encoding,
    theme,
    showLabels: false,
  })
  return {
    measures: chartData.series.map(({ name, format }) => ({ name, format, scale })),
    isPercent,
    isCalendar,
  }
}

/** The window sizes bubbles by a function, which no file can hold: here each point gets its own size. */
const withBubbleSizes = (option: ChartOption, data: ScatterDataResult) => ({
  ...option,
  series: [option.series ?? []].flat().map((series, index) => ({
    ...series,
    symbolSize: markerSize(data, 1),
    ...(data.sizeLabel && {
      data: data.series[index]?.points.map(({ x, y, size }) => ({
        value: [x, y, size ?? null],
        symbolSize: markerSize(data, size ?? 1),
      })),
    }),
  })),
})

/** The chart's marks, including those that a limit to the first few categories hides. */
const buildCrossFilterRowsFromChart = ({
  rows,
  encoding,
  filters,
  visualType,
}: BriefcaseTileInput): ChartPayload => {
  const levels = getEffectiveXLevels(encoding)
  // Keeps the sort order but drops its limit, so categories beyond the first few get rows too.
  const sortBy = encoding.sortBy && { ...encoding.sortBy, topN: undefined }
  // For pies both become undefined and, spread after the encoding, override its color and
  // stacking, so the slices aren't split.
  const { color, stackMode } = isPieOrDonut(visualType) ? {} : encoding
  // Pies always limit their slices. Horizontal bars are ranked the same way, but have no limit.
  const uncutType = isPieOrDonut(visualType) ? 'horizontal_bar' : visualType
  const data = buildChartData(rows, { ...encoding, sortBy, color, stackMode }, filters, uncutType)
  if (levels.length === 0 || data.categories.length === 0) return {}

  const drawnSeries = isPieOrDonut(visualType) ? data.series.slice(0, 1) : data.series
  // The color comes last to match the labels below, where the series name follows the category's
  // path.
  const shelves = color ? [...levels, color] : levels
  const paths = data.categoryPaths ?? data.categories.map((category) => [category])
  const crossFilterRows: BriefcaseCrossFilterRow[] = []
  for (const [place, category] of data.categories.entries()) {
    // Checked before a category starts, as if all its series had values, so the limit never leaves
    // a category with only some of its series.
    if (crossFilterRows.length + drawnSeries.length > BRIEFCASE_MAX_ROWS_PER_TILE) break
    for (const { name, values } of drawnSeries) {
      const value = values[place] ?? null
      // A gap has no mark to click, so it gets no row. Zero is a value and keeps its row.
      if (value === null) continue
      // Without a color field the series name is a surplus label, which the mapping over the
      // shelves leaves out.
      const labels = [...(paths[place] ?? []), name]
      // Reversed, so that for a field on several shelves the outermost label wins.
      const entries = shelves.map(({ field }, level) => [field, labels[level]]).reverse()
      crossFilterRows.push({ dimensions: Object.fromEntries(entries), category, series: name, value })
    }
  }
  return {
    crossFilterRows,
    ...describeSelection(
      shelves,
      paths.map(([label = '']) => label),
    ),
  }
}

export const buildChartPayload = (input: BriefcaseTileInput, setting: TileSetting): ChartPayload => {
  const { visualType, rows, encoding, filters, legendChoice } = input
  if (rows.length === 0) return {}
  const content = buildChartContent(visualType, rows, encoding, filters)
  // The option is stored as a still picture of the finished chart, so nothing may depend on an
  // animation.
  const animationConfig = { enabled: false, isExporting: true }
  const option = buildChartOption({ ...content, encoding, theme: setting.theme, animationConfig })
  const chartOption = applyLegendChoice(option, legendChoice)
  // An empty option means there is nothing to draw, so wording and filter rows are left out too.
  if (Object.keys(chartOption).length === 0) return {}
  const chartWording = describeWording(content, input, setting)
  if (content.visualType !== 'scatter') {
    return { chartOption, chartWording, ...(setting.isFilterable && buildCrossFilterRowsFromChart(input)) }
  }
  const { scatterData } = content
  // Points aren't grouped by category here, so the series, split by color, are what can be
  // selected.
  const colors = setting.isFilterable && encoding.color ? [encoding.color] : []
  return {
    chartOption: withBubbleSizes(chartOption, scatterData),
    chartWording,
    ...describeSelection(
      colors,
      scatterData.series.map(({ name }) => name),
    ),
  }
}
