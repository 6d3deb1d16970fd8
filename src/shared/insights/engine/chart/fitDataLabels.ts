import { isRecord } from '@/shared/isRecord'
import { BESIDE, SHOWN_BARS } from './fitCategoryLabels'
import { changeParts, type Part } from './optionParts'

/** In pixels, of a digit in a label. */
const DIGIT_WIDTH = 6
/** Between the feet of two labels one below the other. */
const LINE = 10
/** How wide a label can be before it lies on other bars, as a share of the room for its own. */
const WIDEST_ALONE = 1.2
/** Grouped bars leave a gap to the next group. */
const SHARE_OF_GROUP = 0.75

interface Size {
  width: number
  height: number
}

/** Bars share a place if they are stacked, or if their gap puts them behind each other. */
const countBarsInGroup = (bars: Part[]): number =>
  Math.max(1, new Set(bars.map(({ stack, barGap }, index) => stack ?? barGap ?? index)).size)

const readMark = (mark: unknown): unknown => (isRecord(mark) ? mark.value : mark)

const measureLabel = ({ data, label }: Part, dataIndex: number): number => {
  if (!Array.isArray(data) || !isRecord(label) || typeof label.formatter !== 'function') return 0
  return label.formatter({ dataIndex, value: readMark(data[dataIndex]) }).length * DIGIT_WIDTH
}

const measureLabels = (series: Part[]): number => {
  let widest = 0
  for (const one of series)
    if (Array.isArray(one.data))
      for (const index of one.data.keys()) widest = Math.max(widest, measureLabel(one, index))
  return widest
}

/** Whether the labels of all bars lie on their own bar or beside it. */
const haveLabelsRoom = (bars: Part[], { xAxis, yAxis, grid }: Part, { width, height }: Size): boolean => {
  const [across, up]: unknown[] = [[xAxis].flat()[0], [yAxis].flat()[0]]
  const isInGroup = countBarsInGroup(bars) > 1
  const roomFor = (names: unknown[], room: number) =>
    room / Math.min(names.length, SHOWN_BARS) / countBarsInGroup(bars)
  if (isRecord(up) && Array.isArray(up.data)) {
    const { top, bottom } = isRecord(grid) ? grid : {}
    const room = roomFor(up.data, height - Number(top) - Number(bottom))
    return room * (isInGroup ? SHARE_OF_GROUP : 1) >= LINE
  }
  if (!isRecord(across) || !Array.isArray(across.data)) return true
  const isAlone = !isInGroup && !bars[0]?.stack
  const widest = roomFor(across.data, width - BESIDE) * (isAlone ? WIDEST_ALONE : SHARE_OF_GROUP)
  return measureLabels(bars) <= widest
}

/** Between the axis and the names of its categories. */
const ABOVE_NAMES = 4

/** A label below its mark is only drawn where it ends above the names of the categories. */
const keepOffNames = ({ grid }: Part, { height }: Size) => {
  const end = height - Number(isRecord(grid) ? grid.bottom : 0) + ABOVE_NAMES
  return ({ labelRect }: { labelRect: { y: number; height: number } }) => ({
    hideOverlap: true,
    ...(labelRect.y + labelRect.height > end && { fontSize: 0 }),
  })
}

/** How far above its point a label begins. */
const ABOVE_POINT = 7

/**
 * In a narrow valley the line would cross a label above the point, so that goes below. The first points stand close to
 * the upright axis, whose numbers their labels would cover.
 */
const placeLineLabels = (line: Part, { width, height }: Size): Part => {
  if (!Array.isArray(line.data)) return line
  const marks: unknown[] = line.data
  const data = marks.map(readMark)
  const step = (width - BESIDE) / Math.max(1, data.length - 1)
  const half = measureLabels([line]) / 2
  const numbers = data.filter((value) => typeof value === 'number')
  const lowest = numbers.reduce((least, value) => Math.min(least, value), 0)
  const highest = numbers.reduce((most, value) => Math.max(most, value), 0)
  const isCrossed = (value: number, index: number) => {
    const beside = [data[index - 1], data[index + 1]].filter((other) => typeof other === 'number')
    const rise = ((Math.max(...beside) - value) / (highest - lowest || 1)) * height
    const isValley = beside.length > 0 && beside.every((other) => other > value)
    return isValley && (rise / step) * (measureLabel(line, index) / 2) > ABOVE_POINT
  }
  const place = (mark: unknown, index: number) => {
    const value = data[index]
    if (typeof value !== 'number') return mark
    const label = {
      ...(index * step < half && { align: 'left' }),
      ...(isCrossed(value, index) && { position: 'bottom', distance: 2 }),
    }
    return Object.keys(label).length > 0 ? { ...(isRecord(mark) && mark), value, label } : mark
  }
  return { ...line, data: marks.map(place) }
}

/** The series with the labels of lines off the line and the axis, and with those of bars only where all have room. */
export const fitDataLabels = (option: Part, size: Size): Part => {
  const isLabelled = ({ label }: Part) => isRecord(label) && label.show === true
  const labelled = [option.series].flat().filter(isRecord).filter(isLabelled)
  const bars = labelled.filter(({ type }) => type === 'bar')
  const hidesLabels = bars.length > 0 && !haveLabelsRoom(bars, option, size)
  const labelLayout = keepOffNames(option, size)
  const { top = 0, bottom = 0 } = isRecord(option.grid) ? option.grid : {}
  const plot = { ...size, height: size.height - Number(top) - Number(bottom) }
  return {
    series: changeParts(option.series, (one) => {
      if (!isLabelled(one)) return one
      if (one.type === 'line') return { ...placeLineLabels(one, plot), labelLayout }
      if (one.type !== 'bar') return one
      return hidesLabels ? { ...one, label: { show: false } } : { ...one, labelLayout }
    }),
  }
}
