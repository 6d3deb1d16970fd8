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
import {
  changeParts,
  type Fit,
  firstPart,
  type MeasureText,
  type Part,
  type Size,
} from '@/shared/insights/engine/chart/optionParts'

/** For where there is no canvas to measure with. */
const TYPICAL_LETTER = 5.7

const canvas = typeof OffscreenCanvas === 'undefined' ? null : new OffscreenCanvas(1, 1).getContext('2d')
if (canvas) canvas.font = `11px ${FONT_FAMILY}`

const measure: MeasureText = (text) => canvas?.measureText(text).width ?? text.length * TYPICAL_LETTER

const fitAxisNames: Fit = ({ xAxis, yAxis }, { width }) => {
  const cut = (axis: Part) => (axis.name ? { ...axis, nameTruncate: { maxWidth: width - BESIDE } } : axis)
  return { xAxis: changeParts(xAxis, cut), yAxis: changeParts(yAxis, cut) }
}

/** In pixels. On less room, markers cut a line into dashes. */
const LEAST_MARKED_STEP = 20

const fitMarkers: Fit = ({ series }, { width }) => ({
  series: changeParts(series, (one) => {
    if (one.type !== 'line' || !Array.isArray(one.data)) return one
    const isCrowded = (width - BESIDE) / one.data.length < LEAST_MARKED_STEP
    // The labels belong to the markers, so a labelled line keeps its markers.
    const hasLabels = firstPart(one.label).show === true
    return isCrowded && !hasLabels ? { ...one, ...markPoints(one.data, true) } : one
  }),
})

/** On a smaller map than this, spots of the full radius would run together into one red area. */
const ROOMY_MAP = { width: 840, height: 520 }
const LEAST_HEAT_SCALE = 0.5

const fitHeat: Fit = ({ series }, { width, height }) => {
  const scale = clamp(Math.min(width / ROOMY_MAP.width, height / ROOMY_MAP.height), LEAST_HEAT_SCALE, 1)
  const scaled = (size: unknown) => Math.round(Number(size) * scale)
  return {
    series: changeParts(series, (one) =>
      one.type === 'heatmap'
        ? { ...one, pointSize: scaled(one.pointSize), blurSize: scaled(one.blurSize) }
        : one,
    ),
  }
}

/** Pixels for the margins of a map's colour scale and the gaps to the texts at its ends. */
const BESIDE_SCALE = 60

const fitColorScale: Fit = ({ visualMap }, { width }) => {
  const scale = firstPart(visualMap)
  if (!Array.isArray(scale.text)) return {}
  const ends = scale.text.reduce((sum: number, end: unknown) => sum + measure(String(end)), 0)
  const itemHeight = Math.min(Number(scale.itemHeight), width - BESIDE_SCALE - ends)
  return { visualMap: [{ ...scale, itemHeight }] }
}

const STEPS: Fit[] = [
  // First, for it takes room from the marks.
  fitLegend,
  fitCategoryLabels,
  fitAxisNames,
  fitSteps,
  fitDataLabels,
  fitMarkers,
  fitShownSlices,
  fitSlices,
  fitHeat,
  fitColorScale,
]

/** Adapts a chart option to the chart's size, which isn't known when the option is built. */
export const fitToSize = (option: EChartsCoreOption, size: Size): EChartsCoreOption => {
  const fitted = { ...option }
  for (const step of STEPS) Object.assign(fitted, step(fitted, size, measure))
  return fitted
}
