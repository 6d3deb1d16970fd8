import type { EChartsCoreOption } from 'echarts/core'
import { measureTextPx } from '@/frontend/common/measureTextPx'
import { clamp } from '@/shared/clamp'
import { isRecord } from '@/shared/isRecord'

/** What the labels of the other axis and the margins take. */
const BESIDE = 76
const GAP = 8
const LEAST_LEVEL = 56
const LEANING = 28

/** The names of the categories are cut to the room that there is, and lean only where hardly anything would be left. */
const fitCategoryLabels = (option: EChartsCoreOption, chartWidth: number): EChartsCoreOption => {
  const [axis, ...others]: unknown[] = [option.xAxis].flat()
  if (!isRecord(axis) || !isRecord(axis.axisLabel) || !Array.isArray(axis.data)) return option
  const { axisLabel, data } = axis
  if (axisLabel.overflow !== 'truncate' || axisLabel.interval !== 0) return option
  const room = (chartWidth - BESIDE) / data.length - GAP
  const fitsWhole = data.every((name) => measureTextPx(String(name), 'body') <= room)
  const staysLevel = fitsWhole || room >= (axisLabel.rotate === 0 ? LEAST_LEVEL : Number(axisLabel.width))
  const fitted = staysLevel ? { rotate: 0, width: room } : { rotate: LEANING }
  return { ...option, xAxis: [{ ...axis, axisLabel: { ...axisLabel, ...fitted } }, ...others] }
}

/** The width of a donut's hole a little below its middle, as a share of the chart's shorter side. */
const HOLE = 0.46

const fitDonutCaption = (option: EChartsCoreOption, shorterSide: number): EChartsCoreOption => {
  const { title } = option
  if (!isRecord(title) || !isRecord(title.subtextStyle)) return option
  const width = shorterSide * HOLE
  return {
    ...option,
    title: { ...title, subtextStyle: { ...title.subtextStyle, width, overflow: 'truncate' } },
  }
}

/** On a smaller map than this, spots of the full radius would run together into one red area. */
const ROOMY_MAP = { width: 840, height: 520 }
const LEAST_HEAT_SCALE = 0.5

const fitHeat = (option: EChartsCoreOption, width: number, height: number): EChartsCoreOption => {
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

/** A chart is described without knowing how large it will be. */
export const fitToSize = (option: EChartsCoreOption, width: number, height: number): EChartsCoreOption =>
  fitHeat(fitDonutCaption(fitCategoryLabels(option, width), Math.min(width, height)), width, height)
