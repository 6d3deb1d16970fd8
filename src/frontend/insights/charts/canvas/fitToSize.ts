import type { EChartsCoreOption } from 'echarts/core'
import { markPoints } from '@/frontend/insights/charts/option/cartesian/cartesianSeries'
import { FONT_FAMILY } from '@/frontend/insights/charts/option/fontFamilies'
import { clamp } from '@/shared/clamp'
import { BESIDE, fitCategoryLabels } from '@/shared/insights/engine/chart/fitCategoryLabels'
import { fitDataLabels } from '@/shared/insights/engine/chart/fitDataLabels'
import { fitLegend } from '@/shared/insights/engine/chart/fitLegend'
import { fitShownSlices } from '@/shared/insights/engine/chart/fitShownSlices'
import { fitSlices } from '@/shared/insights/engine/chart/fitSlices'
import { fitSteps } from '@/shared/insights/engine/chart/fitSteps'
import { isRecord } from '@/shared/isRecord'

type Fit = (option: EChartsCoreOption, size: { width: number; height: number }) => EChartsCoreOption

/** For where there is no canvas to measure with. */
const TYPICAL_LETTER = 5.7

const canvas = typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(1, 1).getContext('2d')
if (canvas) canvas.font = `11px ${FONT_FAMILY}`

/** The width of a name in a chart. */
const measure = (text: unknown): number =>
  canvas?.measureText(String(text)).width ?? String(text).length * TYPICAL_LETTER

const fitCategoryNames: Fit = (option, size) => ({
  ...option,
  ...fitCategoryLabels(option, size, measure),
})

const fitAxisNames: Fit = (option, { width }) => {
  const cut = (axis: unknown) =>
    isRecord(axis) && axis.name ? { ...axis, nameTruncate: { maxWidth: width - BESIDE } } : axis
  const { xAxis, yAxis } = option
  return {
    ...option,
    ...(xAxis !== undefined && { xAxis: cut(xAxis) }),
    ...(yAxis !== undefined && { yAxis: cut(yAxis) }),
  }
}

const fitAxisSteps: Fit = (option, size) => ({ ...option, ...fitSteps(option, size, measure) })

const fitLabels: Fit = (option, size) => ({ ...option, ...fitDataLabels(option, size) })

/** In pixels. On less room, markers cut a line into dashes. */
const LEAST_MARKED_STEP = 20

const fitMarkers: Fit = (option, { width }) => {
  if (!Array.isArray(option.series)) return option
  const series = option.series.map((one: unknown) => {
    if (!isRecord(one) || one.type !== 'line' || !Array.isArray(one.data)) return one
    const isCrowded = (width - BESIDE) / one.data.length < LEAST_MARKED_STEP
    // The labels belong to the markers, so a labelled line keeps its markers.
    const hasLabels = isRecord(one.label) && one.label.show === true
    return isCrowded && !hasLabels ? { ...one, ...markPoints(one.data, true) } : one
  })
  return { ...option, series }
}

const fitLegendChoice: Fit = (option) => ({ ...option, ...fitShownSlices(option) })

const fitPie: Fit = (option, size) => ({ ...option, ...fitSlices(option, size, measure) })

/** On a smaller map than this, spots of the full radius would run together into one red area. */
const ROOMY_MAP = { width: 840, height: 520 }
const LEAST_HEAT_SCALE = 0.5

const fitHeat: Fit = (option, { width, height }) => {
  if (!Array.isArray(option.series)) return option
  const scale = clamp(Math.min(width / ROOMY_MAP.width, height / ROOMY_MAP.height), LEAST_HEAT_SCALE, 1)
  const scaled = (size: unknown) => Math.round(Number(size) * scale)
  const series = option.series.map((one: unknown) =>
    isRecord(one) && one.type === 'heatmap'
      ? { ...one, pointSize: scaled(one.pointSize), blurSize: scaled(one.blurSize) }
      : one,
  )
  return { ...option, series }
}

const fitLegendNames: Fit = (option, size) => ({ ...option, ...fitLegend(option, size, measure) })

/** Pixels for the margins of a map's colour scale and the gaps to the texts at its ends. */
const BESIDE_SCALE = 60

const fitColorScale: Fit = (option, { width }) => {
  const [scale]: unknown[] = [option.visualMap].flat()
  if (!isRecord(scale) || !Array.isArray(scale.text)) return option
  const ends = scale.text.reduce((sum: number, end: unknown) => sum + measure(end), 0)
  const itemHeight = Math.min(Number(scale.itemHeight), width - BESIDE_SCALE - ends)
  return { ...option, visualMap: [{ ...scale, itemHeight }] }
}

/** Adapts a chart option to the chart's size, which isn't known when the option is built. */
export const fitToSize: Fit = (option, size) =>
  [
    // First, for it takes room from the marks.
    fitLegendNames,
    fitCategoryNames,
    fitAxisNames,
    fitAxisSteps,
    fitLabels,
    fitMarkers,
    fitLegendChoice,
    fitPie,
    fitHeat,
    fitColorScale,
  ].reduce((fitted, step) => step(fitted, size), option)
