import { isRecord } from '@/shared/isRecord'
import { BESIDE, SHOWN_BARS } from './fitCategoryLabels'
import { changeParts, type Part } from './optionParts'

/** In pixels, of the digits in a label. */
const DIGIT = { width: 6, height: 8 }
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

const measureLabels = (series: Part[]): number => {
  let longest = 0
  for (const { data, label } of series) {
    if (!Array.isArray(data) || !isRecord(label) || typeof label.formatter !== 'function') continue
    for (const [dataIndex, mark] of data.entries()) {
      const value = isRecord(mark) ? mark.value : mark
      longest = Math.max(longest, label.formatter({ dataIndex, value }).length)
    }
  }
  return longest * DIGIT.width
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

/**
 * The line would cross a label above its valleys, so that goes below, where there is room above the axis. The first
 * points stand close to the upright axis, whose numbers their labels would cover.
 */
const placeLineLabels = (line: Part, { width, height }: Size): Part => {
  if (!Array.isArray(line.data)) return line
  const marks: unknown[] = line.data
  const data = marks.map((mark) => (isRecord(mark) ? mark.value : mark))
  const step = (width - BESIDE) / data.length
  const half = measureLabels([line]) / 2
  const numbers = data.filter((value) => typeof value === 'number')
  const lowest = numbers.reduce((least, value) => Math.min(least, value), 0)
  const highest = numbers.reduce((most, value) => Math.max(most, value), 0)
  const heightOf = (value: number) => ((value - lowest) / (highest - lowest || 1)) * (height - BESIDE)
  const isValley = (value: number, index: number) => {
    const beside = [data[index - 1], data[index + 1]].filter((other) => typeof other === 'number')
    return beside.length > 0 && beside.every((other) => other > value) && heightOf(value) >= DIGIT.height
  }
  const place = (mark: unknown, index: number) => {
    const value = data[index]
    if (typeof value !== 'number') return mark
    const label = {
      ...(index * step < half && { align: 'left' }),
      ...(isValley(value, index) && { position: 'bottom', distance: 2 }),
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
  return {
    series: changeParts(option.series, (one) => {
      if (!isLabelled(one)) return one
      if (one.type === 'line') return placeLineLabels(one, size)
      return one.type === 'bar' && hidesLabels ? { ...one, label: { show: false } } : one
    }),
  }
}
