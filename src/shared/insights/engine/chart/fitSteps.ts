import { type Extent, measureExtent } from '@/shared/insights/numbers/numberScale'
import { isRecord } from '@/shared/isRecord'
import { BESIDE } from './fitCategoryLabels'
import { readMark } from './measureLabel'
import { changeParts, type Fit, firstPart, listParts, type MeasureText, type Part } from './optionParts'

/** Pixels for each step: the width on a horizontal axis, the height on a vertical one. */
const TICK = { width: 46, height: 30 }
/** The height of the names below a chart, in pixels. */
const BELOW = 54

/** In pixels, below horizontal bars: a letter of a number, the gap to the next, and what lies around a bar's name. */
export const LETTER = 6.6
const GAP = 8
const BESIDE_NAME = 24
/** In pixels, for the half of the last number that lies behind the end of the axis. */
const MARGIN = 16

const MOST_STEPS = 5
/** The library divides an axis of 100% evenly only into so many steps. */
const PERCENT_STEPS = [5, 2, 1]
const ANY_STEPS = [5, 4, 3, 2, 1]

/** For the end of an axis that has no steps. */
const ROUND_ENDS = [1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10]

const unitOf = (value: number): number => 10 ** Math.floor(Math.log10(value))

const withSteps = (axis: Part, room: number): Part => {
  const steps = Math.min(MOST_STEPS, Math.max(2, Math.round(room)))
  return { ...axis, splitNumber: axis.max === 100 && steps < MOST_STEPS ? 2 : steps }
}

/** Stacked bars are as long as their sums. */
const measureBars = (series: unknown): Extent => {
  const bars = listParts(series)
  const readValue = (mark: unknown) => Number(readMark(mark))
  const rows = bars.map(({ data }) => (Array.isArray(data) ? data.map(readValue) : []))
  if (!bars[0]?.stack) return measureExtent(rows.flat())
  const sumUp = (sign: 1 | -1) =>
    (rows[0] ?? []).map((_, at) =>
      rows.reduce((sum, row) => sum + sign * Math.max(0, sign * (row[at] ?? 0)), 0),
    )
  return measureExtent([...sumUp(1), ...sumUp(-1)])
}

/** The numbers that the library writes on an axis when asked for so many steps: it takes the next round ones. */
export const listNumbers = ({ min, max }: Extent, steps: number): number[] => {
  const wanted = (max - min) / steps
  const unit = unitOf(wanted)
  const share = wanted / unit
  const step = unit * (share < 1.5 ? 1 : share < 2.5 ? 2 : share < 4 ? 3 : share < 7 ? 5 : 10)
  const first = Math.floor(min / step)
  return Array.from({ length: Math.ceil(max / step) - first + 1 }, (_, index) => (first + index) * step)
}

const roundUp = (value: number): number => {
  const unit = unitOf(value)
  return Number((unit * (ROUND_ENDS.find((end) => end * unit >= value) ?? 10)).toPrecision(2))
}

/** The end opposite to zero is a round number near the longest bar. On both sides of zero, the library finds the ends. */
const ROUND_AXIS = {
  min: ({ min, max }: Extent) => (min < 0 && max <= 0 ? -roundUp(-min) : null),
  max: ({ min, max }: Extent) => (min >= 0 && max > 0 ? roundUp(max) : null),
}

/** The names of the bars may leave room only for the numbers at both ends. */
const fitBelowBars = (axis: Part, room: number, series: unknown): Part => {
  const extent = measureBars(series)
  const write = isRecord(axis.axisLabel) && axis.axisLabel.formatter
  if (typeof write !== 'function' || extent.min === extent.max) return axis
  const splitNumber = (axis.max === 100 ? PERCENT_STEPS : ANY_STEPS).find((steps) => {
    const numbers = listNumbers(extent, steps).map((value) => String(write(value)))
    const widest = LETTER * Math.max(...numbers.map(({ length }) => length))
    const behindEnd = Math.max(0, widest / 2 - MARGIN)
    return (numbers.length - 1) * (widest + GAP) + behindEnd <= room
  })
  const ends = splitNumber ? { min: undefined, max: undefined } : ROUND_AXIS
  return { ...axis, splitNumber: splitNumber ?? 1, min: ends.min, max: axis.max ?? ends.max }
}

const measureNames = ({ data, axisLabel }: Part, measure: MeasureText): number => {
  const { formatter, width } = firstPart(axisLabel)
  const names = Array.isArray(data) ? data : []
  const widths = names.map((name) =>
    measure(String(typeof formatter === 'function' ? formatter(name) : name)),
  )
  return widths.reduce((widest, one) => Math.max(widest, Math.min(one, Number(width))), 0)
}

/**
 * The axes with only as many steps as have room for their numbers: with more, the library leaves out some numbers.
 * The names of the categories are placed before.
 */
export const fitSteps: Fit = ({ xAxis, yAxis, grid, series }, { width, height }, measure) => {
  const { top = 0, right = 0 } = firstPart(grid)
  const names = firstPart(yAxis)
  const fitAcross = (axis: Part) =>
    names.type === 'category'
      ? fitBelowBars(axis, width - measureNames(names, measure) - BESIDE_NAME - Number(right), series)
      : withSteps(axis, (width - BESIDE) / TICK.width)
  const fitUp = (axis: Part) => withSteps(axis, (height - Number(top) - BELOW) / TICK.height)
  const ofNumbers = (change: (axis: Part) => Part) => (axis: Part) =>
    axis.type === 'value' ? change(axis) : axis
  return { xAxis: changeParts(xAxis, ofNumbers(fitAcross)), yAxis: changeParts(yAxis, ofNumbers(fitUp)) }
}
