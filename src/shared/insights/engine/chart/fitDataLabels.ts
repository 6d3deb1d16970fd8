import { isRecord } from '@/shared/isRecord'
import { BESIDE, SHOWN_BARS } from './fitCategoryLabels'
import { measureLabel } from './measureLabel'
import { changeParts, firstPart, listParts, type Part, type Size } from './optionParts'
import { placeLineLabels } from './placeLineLabels'

/** Between the feet of two labels one below the other. */
const LINE = 10
/** How wide a label can be before it lies on other bars, as a share of the room for its own. */
const WIDEST_ALONE = 1.2
/** Grouped bars leave a gap to the next group. */
const SHARE_OF_GROUP = 0.75

/** Bars share a place if they are stacked, or if their gap puts them behind each other. */
const countBarsInGroup = (bars: Part[]): number =>
  Math.max(1, new Set(bars.map(({ stack, barGap }, index) => stack ?? barGap ?? index)).size)

const measureLabels = (series: Part[]): number => {
  let widest = 0
  for (const one of series)
    if (Array.isArray(one.data))
      for (const index of one.data.keys()) widest = Math.max(widest, measureLabel(one, index))
  return widest
}

/** Whether the labels of all bars lie on their own bar or beside it. */
const haveLabelsRoom = (bars: Part[], { xAxis, yAxis, grid }: Part, { width, height }: Size): boolean => {
  const { data: across } = firstPart(xAxis)
  const { data: up } = firstPart(yAxis)
  const isInGroup = countBarsInGroup(bars) > 1
  const roomFor = (names: unknown[], room: number) =>
    room / Math.min(names.length, SHOWN_BARS) / countBarsInGroup(bars)
  if (Array.isArray(up)) {
    const { top, bottom } = firstPart(grid)
    const room = roomFor(up, height - Number(top) - Number(bottom))
    return room * (isInGroup ? SHARE_OF_GROUP : 1) >= LINE
  }
  if (!Array.isArray(across)) return true
  const isAlone = !isInGroup && !bars[0]?.stack
  const widest = roomFor(across, width - BESIDE) * (isAlone ? WIDEST_ALONE : SHARE_OF_GROUP)
  return measureLabels(bars) <= widest
}

interface Layout {
  /** Of the mark. */
  rect: Size
  labelRect: Size
}

/** The library can't leave out a label that it lays out. */
const GONE = { fontSize: 0 }

/** A label inside its bar is only drawn where the bar is as long as the text. */
const keepInBar = ({ yAxis }: Part) => {
  const length = Array.isArray(firstPart(yAxis).data) ? 'width' : 'height'
  return ({ rect, labelRect }: Layout) => ({
    hideOverlap: true,
    ...(rect[length] < labelRect[length] && GONE),
  })
}

/** Under the pointer, the library would show or hide a label as when the series was first drawn. */
const keepUnderPointer = (one: Part): Part => {
  const emphasis = firstPart(one.emphasis)
  const keep = (key: 'label' | 'labelLine') => {
    const usual = one[key]
    return isRecord(usual) && { [key]: { show: usual.show, ...(isRecord(emphasis[key]) && emphasis[key]) } }
  }
  return { ...one, emphasis: { ...emphasis, ...keep('label'), ...keep('labelLine') } }
}

/** The series with the labels of lines off the line and the axis, and with those of bars only where all have room. */
export const fitDataLabels = (option: Part, size: Size): Part => {
  const isLabelled = ({ label }: Part) => isRecord(label) && label.show === true
  const bars = listParts(option.series).filter((one) => one.type === 'bar' && isLabelled(one))
  const hidesLabels = bars.length > 0 && !haveLabelsRoom(bars, option, size)
  const placeLabels = placeLineLabels(option, size)
  const fitSeries = (one: Part): Part => {
    if (!isLabelled(one)) return one
    // Without markers, the library draws no labels.
    if (one.type === 'line') return one.showSymbol === false ? one : placeLabels(one)
    if (one.type !== 'bar') return one
    if (hidesLabels) return { ...one, label: { show: false } }
    return one.stack ? { ...one, labelLayout: keepInBar(option) } : one
  }
  return { series: changeParts(option.series, (one) => keepUnderPointer(fitSeries(one))) }
}
