import { isRecord } from '@/shared/isRecord'

/** In pixels: the line to a slice's label, its share in percent, and the longest name that is kept. */
const SLICE_LINE = 20
const SLICE_SHARE = ' (00%)'
const SHARE_ALONE = '00%'
const LONGEST_SLICE_NAME = 90
const LEAST_PIE_SCALE = 0.7
/** In pixels, for the figure in the middle of a donut. */
const LEAST_HOLE = 96
/** A small donut's ring becomes thin before its figure has no room. */
const LARGEST_HOLE = 0.8
/** The caption stands a little below the middle, where the hole has this share of its full width. */
const CAPTION = 0.88

interface Slice {
  name?: string
  percent?: number
}

const writeShare = ({ percent = 0 }: Slice) => `${Math.round(percent)}%`
const writeCutName = (slice: Slice) => `${slice.name}\n${writeShare(slice)}`

/**
 * The parts of a pie's or donut's option that depend on the chart's size. In a narrow chart the slices leave room
 * for the labels beside them. Where a word still has none, the library would break it: there the legend names the
 * slices, or without a legend their names are cut. Where even a share has no room, there are no labels.
 */
export const fitSlices = (
  option: Record<string, unknown>,
  { width, height }: { width: number; height: number },
  measure: (text: string) => number,
): { series?: object; title?: unknown[] } => {
  const [pie]: unknown[] = [option.series].flat()
  if (!isRecord(pie) || !Array.isArray(pie.radius) || !Array.isArray(pie.data)) return {}
  const { label, radius, data, bottom = 0 } = pie
  const shorter = Math.min(width, height - Number(bottom))
  const [inner = 0, outer = 0] = radius.map((share: unknown) => Number.parseFloat(String(share)))
  const leastForHole = inner > 0 ? (100 * LEAST_HOLE) / (inner * shorter) : 0
  const scaleBeside = (labelWidth: number) => {
    const fitting = (100 * (width - 2 * labelWidth)) / (outer * shorter)
    return Math.min(1, Math.max(fitting, leastForHole, LEAST_PIE_SCALE))
  }

  const names = data.map((slice: unknown) => (isRecord(slice) ? String(slice.name) : ''))
  const longest = Math.min(LONGEST_SLICE_NAME, Math.max(...names.map(measure)))
  const labelledScale = scaleBeside(SLICE_LINE + measure(SLICE_SHARE) + longest)
  const room = (width - (shorter * outer * labelledScale) / 100) / 2 - SLICE_LINE
  const hasLabels = isRecord(label) && label.show === true && measure(SHARE_ALONE) <= room
  const breaksWords = names.some((name) => name.split(/\s+/).some((word) => measure(word) > room))
  const isNamedBelow = isRecord(option.legend) && option.legend.show === true
  const shortLabel = isNamedBelow
    ? { formatter: writeShare }
    : { formatter: writeCutName, overflow: 'truncate', width: room }

  const scale = hasLabels ? labelledScale : scaleBeside(0)
  const hole = Math.max(inner * scale, Math.min(inner * leastForHole, outer * scale * LARGEST_HOLE))
  const caption = { width: (shorter * hole * CAPTION) / 100, overflow: 'truncate' }
  return {
    series: {
      ...pie,
      radius: [`${hole}%`, `${outer * scale}%`],
      ...(isRecord(label) && { label: { ...label, show: hasLabels, ...(breaksWords && shortLabel) } }),
    },
    title: [option.title]
      .flat()
      .map((one: unknown) =>
        isRecord(one) && isRecord(one.subtextStyle)
          ? { ...one, subtextStyle: { ...one.subtextStyle, ...caption } }
          : one,
      ),
  }
}
