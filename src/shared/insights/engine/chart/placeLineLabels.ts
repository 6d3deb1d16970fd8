import { measureExtent } from '@/shared/insights/numbers/numberScale'
import { isRecord } from '@/shared/isRecord'
import { LETTER, listNumbers } from './fitSteps'
import { measureLabel, readMark } from './measureLabel'
import { firstPart, listParts, type Part, type Size } from './optionParts'

/** In pixels from the foot of the upright axis. */
interface Box {
  left: number
  right: number
  top: number
  bottom: number
}

/** The height of a line at each of its points, or null in a gap. */
type Line = (number | null)[]

interface Place {
  /** The share of the label that lies before its point. */
  before: number
  isBelow?: boolean
  label?: Part
}

/** In pixels, from a point to the label on one side of it. */
const ASIDE = 3
const LEFT = { align: 'left', padding: [0, ASIDE] }
const RIGHT = { align: 'right', padding: [0, ASIDE] }
const BELOW = { position: 'bottom', distance: 3 }

/** The best first. */
const PLACES: Place[] = [
  { before: 0.5 },
  { before: 0.5, isBelow: true, label: BELOW },
  { before: 0, label: LEFT },
  { before: 1, label: RIGHT },
  { before: 0, isBelow: true, label: { ...BELOW, ...LEFT } },
  { before: 1, isBelow: true, label: { ...BELOW, ...RIGHT } },
]

/** Of a label's digits, in pixels, and how far above or below their point they begin. */
const HEIGHT = 8
const ABOVE_POINT = 9
const BELOW_POINT = 7

/** Pixels between a label and a line, one of its markers, or another label. */
const OFF_LINE = 2
const OFF_MARKER = 4
const OFF_LABEL = 5

/** Pixels beside the numbers of the upright axis. */
const BESIDE_NUMBERS = 27
const MOST_STEPS = 5

/** What the lines reach: stacked ones stand on each other, and losses hang below zero. */
const readLines = (series: Part[]): Line[] => {
  const gains: number[] = []
  const losses: number[] = []
  return series.map(({ data, stack }) =>
    (Array.isArray(data) ? data : []).map((mark, index) => {
      const value = readMark(mark)
      if (typeof value !== 'number') return null
      const below = value < 0 ? losses : gains
      const reached = stack ? value + (below[index] ?? 0) : value
      below[index] = reached
      return reached
    }),
  )
}

/** The lines in pixels, as the library will draw them: the upright axis takes the room that its numbers need. */
const drawLines = (series: Part[], { yAxis, grid }: Part, size: Size) => {
  const { splitNumber = MOST_STEPS, max, axisLabel } = firstPart(yAxis)
  const { formatter } = firstPart(axisLabel)
  const { top = 0, right = 0, bottom = 0 } = firstPart(grid)
  const values = readLines(series)
  const extent = measureExtent(values.flat())
  const numbers = listNumbers({ ...extent, max: Number(max ?? extent.max) }, Number(splitNumber))
  const [lowest = 0, highest = 1] = [numbers[0], numbers.at(-1)]
  const unit = (size.height - Number(top) - Number(bottom)) / (highest - lowest)
  const lengths = numbers.map((value) => (typeof formatter === 'function' ? formatter(value).length : 0))
  const end = size.width - BESIDE_NUMBERS - LETTER * Math.max(0, ...lengths)
  return {
    lines: values.map((line) => line.map((value) => (value === null ? null : (value - lowest) * unit))),
    step: (end - Number(right)) / Math.max(1, (values[0]?.length ?? 0) - 1),
    end: end - ASIDE,
  }
}

const areApart = (a: Box, b: Box): boolean =>
  Math.max(a.left - b.right, b.left - a.right, a.bottom - b.top, b.bottom - a.top) >= OFF_LABEL

/** Where a line can be highest or lowest between two places: there and at its points. */
function* listStops(from: number, to: number) {
  yield from
  for (let point = Math.ceil(from); point < to; point++) yield point
  yield to
}

const isOffLine = (line: Line, step: number, { left, right, top, bottom }: Box): boolean => {
  let side = 0
  for (const at of listStops((left - OFF_LINE) / step, (right + OFF_LINE) / step)) {
    const [from = null, to = null] = [line[Math.floor(at)], line[Math.ceil(at)]]
    if (from === null || to === null) continue
    const height = from + (to - from) * (at % 1)
    const air = Number.isInteger(at) ? OFF_MARKER : OFF_LINE
    const reached = height >= top + air ? 1 : height <= bottom - air ? -1 : 0
    if (reached === 0 || reached === -side) return false
    side = reached
  }
  return true
}

/** Next to another point, a label would pass for the value of that one. */
const isNearest = (lines: Line[], step: number, box: Box, own: { index: number; point: number }): boolean => {
  const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2]
  const distanceTo = (index: number, point: number) => Math.hypot(index * step - x, point - y)
  const distance = distanceTo(own.index, own.point)
  const first = Math.max(0, Math.ceil((x - distance) / step))
  const end = (x + distance) / step + 1
  return lines.every((line) =>
    line.slice(first, end).every((point, at) => point === null || distanceTo(first + at, point) >= distance),
  )
}

/**
 * Returns what places the labels of one line after the other. Each stands at the first place beside its point where it
 * touches nothing. Those that only touch another label are left out by the library, until the user zooms in.
 */
export const placeLineLabels = (option: Part, size: Size): ((one: Part) => Part) => {
  const selected = firstPart(firstPart(option.legend).selected)
  const series = listParts(option.series).filter(
    ({ type, name }) => type === 'line' && selected[String(name)] !== false,
  )
  const { lines, step, end } = drawLines(series, option, size)
  const placed: Box[] = []

  return (one) => {
    const marks: unknown[] = Array.isArray(one.data) ? one.data : []
    const own = lines[series.indexOf(one)]
    const place = (mark: unknown, index: number) => {
      const point = own?.[index] ?? null
      if (point === null) return mark
      const room = measureLabel(one, index)
      const boxes = PLACES.map(({ before, isBelow, label }) => {
        const left = index * step - before * room + (1 - 2 * before) * ASIDE
        const bottom = point + (isBelow ? -BELOW_POINT - HEIGHT : ABOVE_POINT)
        return { left, right: left + room, top: bottom + HEIGHT, bottom, label }
      })
      const isFree = (box: Box) =>
        Math.min(box.left, box.bottom, end - box.right) >= 0 &&
        lines.every((line) => isOffLine(line, step, box)) &&
        isNearest(lines, step, box, { index, point })
      const free = boxes.filter(isFree)
      const best = free.find((box) => placed.every((other) => areApart(box, other)))
      if (best) placed.push(best)
      const shown = best ?? free[0]
      const label = shown ? shown.label : { show: false }
      return { ...(isRecord(mark) && mark), value: readMark(mark), label }
    }
    return { ...one, data: marks.map(place) }
  }
}
