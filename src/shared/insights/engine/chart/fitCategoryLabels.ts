import { isRecord } from '@/shared/isRecord'
import { changeParts, type Fit, firstPart, type MeasureText, type Part, type Size } from './optionParts'
import { fitsInto, tellApart } from './tellApart'

/** More bars at once are a wall of colour, so a slider scrolls to the others. */
export const SHOWN_BARS = 40

/** The width of the other axis's labels and the margins, in pixels. */
export const BESIDE = 76
const GAP = 8
const LEANING = 28
const LINE = 12

const sine = (degrees: number): number => Math.sin((degrees * Math.PI) / 180)

/** The closer the names, the steeper and shorter they are. Where even upright ones touch, some are left out. */
const leanLabels = (step: number, width: number) => {
  const rotate = Math.max(LEANING, Math.ceil((Math.asin(Math.min(1, LINE / step)) * 180) / Math.PI))
  return { rotate, width: (width * sine(LEANING)) / sine(rotate), interval: Math.ceil(LINE / step) - 1 }
}

/** Names that don't fit side by side are slanted, unless that gives them no more room. */
const placeBelowMarks = (axisLabel: Part, names: string[], plot: Size, measure: MeasureText): Part => {
  if (axisLabel.interval !== 0) return axisLabel
  const step = (plot.width - BESIDE) / names.length
  const room = step - GAP
  const longest = Number(axisLabel.width)
  const fitsLevel = room >= longest || names.every(fitsInto(room, measure))
  return { ...axisLabel, ...(fitsLevel ? { rotate: 0, width: room } : leanLabels(step, longest)) }
}

/** The largest share of a chart's width for the names beside horizontal bars. */
const MOST_BESIDE_BARS = 0.4

const placeBesideBars = (axisLabel: Part, names: string[], plot: Size): Part => ({
  ...axisLabel,
  width: Math.min(Number(axisLabel.width), plot.width * MOST_BESIDE_BARS),
  interval: Math.ceil((LINE * Math.min(names.length, SHOWN_BARS)) / plot.height) - 1,
})

/** The axes of a chart with the names of its categories placed and shortened so that all can be told apart. */
export const fitCategoryLabels: Fit = ({ xAxis, yAxis, grid }, { width, height }, measure) => {
  const { top = 0, bottom = 0 } = firstPart(grid)
  const plot = { width, height: height - Number(top) - Number(bottom) }
  const placeWith = (place: typeof placeBelowMarks) => (axis: Part) => {
    if (!isRecord(axis.axisLabel) || !Array.isArray(axis.data)) return axis
    const { formatter, overflow } = axis.axisLabel
    if (overflow !== 'truncate') return axis
    const write = (name: unknown) => String(typeof formatter === 'function' ? formatter(name) : name)
    const names = axis.data.map(write)
    const axisLabel = place(axis.axisLabel, names, plot, measure)
    const shorten = tellApart(names, Number(axisLabel.width), measure)
    return { ...axis, axisLabel: { ...axisLabel, formatter: (name: unknown) => shorten(write(name)) } }
  }
  return {
    xAxis: changeParts(xAxis, placeWith(placeBelowMarks)),
    yAxis: changeParts(yAxis, placeWith(placeBesideBars)),
  }
}
