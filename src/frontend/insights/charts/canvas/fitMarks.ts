import type { EChartsCoreOption } from 'echarts/core'
import { SHOWN_BARS } from '@/frontend/insights/charts/option/cartesian/buildZoom'
import { markPoints } from '@/frontend/insights/charts/option/cartesian/cartesianSeries'
import { BESIDE } from '@/shared/insights/engine/chart/fitCategoryLabels'
import type { Part } from '@/shared/insights/engine/chart/optionParts'
import { isRecord } from '@/shared/isRecord'

/** In pixels. On less room, markers cut a line into dashes. */
const LEAST_MARKED_STEP = 20

/** In pixels, of the digits in a label. */
const DIGIT = { width: 6, height: 8 }
/** How wide a label can be before it lies on other bars, as a share of the room for its own. */
const WIDEST_ALONE = 1.2
const WIDEST_IN_GROUP = 0.9

/** Bars share a place if they are stacked, or if their gap puts them behind each other. */
const countBarsInGroup = (bars: Part[]): number =>
  Math.max(1, new Set(bars.map(({ stack, barGap }, index) => stack ?? barGap ?? index)).size)

const measureLabels = (series: Part[]): number => {
  let longest = 0
  for (const { data, label } of series) {
    if (!Array.isArray(data) || !isRecord(label) || typeof label.formatter !== 'function') continue
    for (const dataIndex of data.keys()) longest = Math.max(longest, label.formatter({ dataIndex }).length)
  }
  return longest * DIGIT.width
}

/** Whether the labels of all bars lie on their own bar or beside it. */
const haveLabelsRoom = (
  bars: Part[],
  { xAxis, yAxis, grid }: EChartsCoreOption,
  { width, height }: { width: number; height: number },
): boolean => {
  const [across, up]: unknown[] = [[xAxis].flat()[0], [yAxis].flat()[0]]
  const roomFor = (names: unknown[], room: number) =>
    room / Math.min(names.length, SHOWN_BARS) / countBarsInGroup(bars)
  if (isRecord(up) && Array.isArray(up.data)) {
    const { top, bottom } = isRecord(grid) ? grid : {}
    return roomFor(up.data, height - Number(top) - Number(bottom)) >= DIGIT.height
  }
  if (!isRecord(across) || !Array.isArray(across.data)) return true
  const isAlone = countBarsInGroup(bars) === 1 && !bars[0]?.stack
  const widest = roomFor(across.data, width - BESIDE) * (isAlone ? WIDEST_ALONE : WIDEST_IN_GROUP)
  return measureLabels(bars) <= widest
}

/** The first points of a line stand close to the upright axis, whose numbers their labels would cover. */
const keepOffAxis = (line: Part, data: unknown[], width: number): Part => {
  const step = (width - BESIDE) / data.length
  const half = measureLabels([line]) / 2
  const keep = (value: unknown, index: number) =>
    typeof value === 'number' && index * step < half ? { value, label: { align: 'left' } } : value
  return { ...line, data: data.map(keep) }
}

/** The labels of bars and the markers of lines, as far as they have room. */
export const fitMarks = (
  option: EChartsCoreOption,
  size: { width: number; height: number },
): EChartsCoreOption => {
  if (!Array.isArray(option.series)) return option
  const all: unknown[] = option.series
  const isLabelled = ({ label }: Part) => isRecord(label) && label.show === true
  const labelledBars = all.filter(isRecord).filter((one) => one.type === 'bar' && isLabelled(one))
  const hidesLabels = labelledBars.length > 0 && !haveLabelsRoom(labelledBars, option, size)
  const series = all.map((one) => {
    if (!isRecord(one) || !Array.isArray(one.data)) return one
    if (one.type === 'line') {
      // The labels belong to the markers, so a labelled line keeps its markers.
      if (isLabelled(one)) return keepOffAxis(one, one.data, size.width)
      const isCrowded = (size.width - BESIDE) / one.data.length < LEAST_MARKED_STEP
      return isCrowded ? { ...one, ...markPoints(one.data, true) } : one
    }
    return one.type === 'bar' && hidesLabels ? { ...one, label: { show: false } } : one
  })
  return { ...option, series }
}
