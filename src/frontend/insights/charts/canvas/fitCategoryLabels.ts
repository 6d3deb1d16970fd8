import type { EChartsCoreOption } from 'echarts/core'
import { measureTextPx } from '@/frontend/common/measureTextPx'
import { isRecord } from '@/shared/isRecord'

/** What the labels of the other axis and the margins take. */
const BESIDE = 76
const GAP = 8
const LEAST_LEVEL = 56
const LEANING = 28

/**
 * A chart is described without knowing how wide it will be. Where the names of its categories would run into each
 * other they are cut to their room, and lean where hardly anything would be left.
 */
export const fitCategoryLabels = (option: EChartsCoreOption, chartWidth: number): EChartsCoreOption => {
  const [axis, ...others]: unknown[] = [option.xAxis].flat()
  if (!isRecord(axis) || !isRecord(axis.axisLabel) || !Array.isArray(axis.data)) return option
  const { axisLabel, data } = axis
  if (axisLabel.overflow !== 'truncate' || axisLabel.rotate !== 0 || axisLabel.interval !== 0) return option
  const room = (chartWidth - BESIDE) / data.length - GAP
  if (data.every((name) => measureTextPx(String(name), 'body') <= room)) return option
  const fitted = room < LEAST_LEVEL ? { rotate: LEANING } : { width: Math.min(Number(axisLabel.width), room) }
  return { ...option, xAxis: [{ ...axis, axisLabel: { ...axisLabel, ...fitted } }, ...others] }
}
