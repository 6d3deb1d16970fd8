import { isRecord } from '@/shared/isRecord'
import { changeParts, firstPart, type MeasureText, type Part, type Size } from './optionParts'

/** In pixels: the line to a slice's label, and how much longer it is where a label of two lines would touch. */
const SLICE_LINE = 20
const SECOND_LINE = 7
const SLICE_SHARE = ' (00%)'
const SHARE_ALONE = '00%'
/** In pixels. The slices make room for names up to this width. */
const LONGEST_SLICE_NAME = 90
const LEAST_PIE_SCALE = 0.7
/** In pixels, for the figure in the middle of a donut. */
const LEAST_HOLE = 96
/** A small donut's ring becomes thin before its figure has no room. */
const LARGEST_HOLE = 0.8
/** The figure and its caption stand a little off the middle, where the hole has this share of its full width. */
const MIDDLE = 0.88
/** In pixels. In a smaller hole, the caption lies on the ring. */
const LEAST_CAPTION = 50
/** The width of a digit in the figure, as a share of its font size. */
const DIGIT = 0.6

interface Slice {
  name?: string
  percent?: number
}

const writeShare = ({ percent = 0 }: Slice) => `${Math.round(percent)}%`
const writeCutName = (slice: Slice) => `${slice.name}\n${writeShare(slice)}`

/**
 * What stands beside the slices. Where names have too little room, the legend alone names the slices. Without one
 * the names are cut, for the library would break words.
 */
const fitLabels = (
  names: string[],
  hasLegend: boolean,
  roomFor: (width: number) => number,
  measure: MeasureText,
): { width: number; label?: Part; hasTwoLines?: boolean } => {
  const longest = Math.max(...names.map(measure))
  const share = measure(SLICE_SHARE)
  const width = Math.min(LONGEST_SLICE_NAME, longest) + share
  const room = roomFor(width)
  if (longest + share <= room) return { width }
  const roomInTwoLines = room - SECOND_LINE
  const breaksWords = names.some((name) => name.split(/\s+/).some((word) => measure(word) > roomInTwoLines))
  if (hasLegend && (breaksWords || room < LONGEST_SLICE_NAME)) {
    return { width: measure(SHARE_ALONE), label: { formatter: writeShare } }
  }
  const cut = { formatter: writeCutName, overflow: 'truncate', width: roomInTwoLines }
  return { width, hasTwoLines: true, ...(breaksWords && { label: cut }) }
}

/** A figure that would lie on its ring becomes smaller. Its caption is cut, or left out. */
const fitMiddle = ({ textStyle, subtextStyle, ...title }: Part, width: number): Part => {
  const style = firstPart(textStyle)
  const largest = Math.floor(width / (DIGIT * String(title.text).length))
  return {
    ...title,
    subtext: width < LEAST_CAPTION ? '' : title.subtext,
    textStyle: { ...style, fontSize: Math.min(Number(style.fontSize), largest) },
    subtextStyle: { ...firstPart(subtextStyle), width, overflow: 'truncate' },
  }
}

/**
 * The parts of a pie's or donut's option that depend on the chart's size. In a narrow chart the slices leave room
 * for the labels beside them. Where even a share has none, there are no labels.
 */
export const fitSlices = (
  option: Part,
  { width, height }: Size,
  measure: MeasureText,
): { series?: object; title?: unknown } => {
  const pie = firstPart(option.series)
  if (!Array.isArray(pie.radius) || !Array.isArray(pie.data)) return {}
  const { label, labelLine, radius, data, bottom = 0 } = pie
  const shorter = Math.min(width, height - Number(bottom))
  const [inner = 0, outer = 0] = radius.map((share: unknown) => Number.parseFloat(String(share)))
  const hasLegend = isRecord(option.legend) && option.legend.show === true
  const isDonut = inner > 0
  const leastHole = isDonut ? (100 * LEAST_HOLE) / shorter : 0
  // Without a legend, the names need the room more than the ring.
  const leastForHole = leastHole / (isDonut && hasLegend ? inner : outer * LARGEST_HOLE)
  const scaleBeside = (labelWidth: number) => {
    const fitting = (100 * (width - 2 * (labelWidth + SLICE_LINE))) / (outer * shorter)
    return Math.min(1, Math.max(fitting, leastForHole, LEAST_PIE_SCALE))
  }
  const roomFor = (labelWidth: number) =>
    Math.ceil((width - (shorter * outer * scaleBeside(labelWidth)) / 100) / 2 - SLICE_LINE)

  const names = data.map((slice: unknown) => (isRecord(slice) ? String(slice.name) : ''))
  const labels = fitLabels(names, hasLegend, roomFor, measure)
  const hasLabels = isRecord(label) && label.show === true && measure(SHARE_ALONE) <= roomFor(labels.width)

  const scale = scaleBeside(hasLabels ? labels.width : 0)
  const hole = Math.max(inner * scale, Math.min(leastHole, outer * scale * LARGEST_HOLE))
  const middle = (shorter * hole * MIDDLE) / 100
  return {
    series: {
      ...pie,
      radius: [`${hole}%`, `${outer * scale}%`],
      ...(isRecord(label) && { label: { ...label, show: hasLabels, ...labels.label } }),
      ...(isRecord(labelLine) &&
        labels.hasTwoLines && {
          labelLine: { ...labelLine, length: Number(labelLine.length) + SECOND_LINE },
        }),
    },
    title: changeParts(option.title, (one) => (one.total ? fitMiddle(one, middle) : one)),
  }
}
