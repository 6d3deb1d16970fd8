import { measureExtent } from '@/shared/insights/numbers/numberScale'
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

interface Layout {
  /** Of the mark. */
  rect: Size
  labelRect: Size & { y: number }
}

/** The library can't leave out a label that it lays out. */
const GONE = { fontSize: 0 }

/** A label inside its bar is only drawn where the bar is as long as the text. */
const keepInBar = ({ yAxis }: Part) => {
  const [up]: unknown[] = [yAxis].flat()
  const length = isRecord(up) && Array.isArray(up.data) ? 'width' : 'height'
  return ({ rect, labelRect }: Layout) => ({
    hideOverlap: true,
    ...(rect[length] < labelRect[length] && GONE),
  })
}

/** Between the axis and the names of its categories. */
const ABOVE_NAMES = 4

/** A label below its point is only drawn where it ends above the names of the categories. */
const keepOffNames = ({ grid }: Part, { height }: Size) => {
  const end = height - Number(isRecord(grid) ? grid.bottom : 0) + ABOVE_NAMES
  return ({ labelRect }: Layout) => ({
    hideOverlap: true,
    ...(labelRect.y + labelRect.height > end && GONE),
  })
}

/** How far from its point a label begins, without the half of a marker. */
const ABOVE_POINT = 7
const BELOW_POINT = 3
/** Beside a label, as the numbers of the upright axis may take more room than was reckoned with. */
const AIR = 6

interface Place {
  /** The share of the label that lies before its point. */
  before: number
  isBelow?: boolean
  label?: Part
}

const BELOW = { position: 'bottom', distance: 2 }

/** The best first. */
const PLACES: Place[] = [
  { before: 0.5 },
  { before: 0.5, isBelow: true, label: BELOW },
  { before: 0, label: { align: 'left' } },
  { before: 1, label: { align: 'right' } },
  { before: 0, isBelow: true, label: { ...BELOW, align: 'left' } },
  { before: 1, isBelow: true, label: { ...BELOW, align: 'right' } },
]

const isNumber = (value: unknown): value is number => typeof value === 'number'

const readValues = ({ data }: Part): unknown[] => (Array.isArray(data) ? data.map(readMark) : [])

/**
 * Each label stands at the first place beside its point where none of the lines runs and the numbers of the upright axis
 * aren't.
 */
const placeLineLabels = (line: Part, lines: Part[], { width, height }: Size): Part => {
  if (!Array.isArray(line.data)) return line
  const marks: unknown[] = line.data
  const values = readValues(line)
  const allValues = lines.map(readValues)
  const { min, max } = measureExtent([0, ...allValues.flat().filter(isNumber)])
  const end = width - BESIDE
  const step = end / Math.max(1, values.length - 1)

  /** How high a line runs there, in pixels. */
  const heightAt = (of: unknown[], x: number): number[] => {
    const at = x / step
    const [from, to] = [of[Math.floor(at)], of[Math.ceil(at)]]
    return isNumber(from) && isNumber(to)
      ? [((from + (to - from) * (at % 1)) / (max - min || 1)) * height]
      : []
  }
  const isFree = (index: number, room: number, { before, isBelow }: Place): boolean => {
    const start = index * step - before * room
    if (start < 0 || start > end - room / 2 + 1) return false
    // A line is highest and lowest at the ends of the label or at a point between them.
    const stops = [start, start + room]
    for (let point = Math.ceil(start / step); point * step < start + room; point++) stops.push(point * step)
    const [own = 0] = heightAt(values, index * step)
    const foot = isBelow ? own - BELOW_POINT - LINE : own + ABOVE_POINT
    return allValues.every((one) => {
      const heights = stops.flatMap((x) => heightAt(one, x))
      return heights.every((at) => at <= foot) || heights.every((at) => at >= foot + LINE)
    })
  }
  const place = (mark: unknown, index: number) => {
    const value = values[index]
    if (!isNumber(value)) return mark
    const room = measureLabel(line, index) + AIR
    const free = PLACES.find((one) => isFree(index, room, one))
    return { ...(isRecord(mark) && mark), value, label: free ? free.label : { show: false } }
  }
  return { ...line, data: marks.map(place) }
}

/** The series with the labels of lines off the line and the axis, and with those of bars only where all have room. */
export const fitDataLabels = (option: Part, size: Size): Part => {
  const isLabelled = ({ label }: Part) => isRecord(label) && label.show === true
  const all = [option.series].flat().filter(isRecord)
  const labelled = all.filter(isLabelled)
  const lines = all.filter(({ type }) => type === 'line')
  const bars = labelled.filter(({ type }) => type === 'bar')
  const hidesLabels = bars.length > 0 && !haveLabelsRoom(bars, option, size)
  const { top = 0, bottom = 0 } = isRecord(option.grid) ? option.grid : {}
  const plot = { ...size, height: size.height - Number(top) - Number(bottom) }
  return {
    series: changeParts(option.series, (one) => {
      if (!isLabelled(one)) return one
      if (one.type === 'line')
        return {
          // Stacked lines run higher than their values.
          ...placeLineLabels(one, one.stack ? [one] : lines, plot),
          labelLayout: keepOffNames(option, size),
        }
      if (one.type !== 'bar') return one
      if (hidesLabels) return { ...one, label: { show: false } }
      return one.stack ? { ...one, labelLayout: keepInBar(option) } : one
    }),
  }
}
