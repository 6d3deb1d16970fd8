import { isRecord } from '@/shared/isRecord'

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

/**
 * The part of a chart's option that places the names below its marks. Names that don't fit side by side are
 * slanted, unless that gives them no more room.
 */
export const fitCategoryLabels = (
  option: Record<string, unknown>,
  chartWidth: number,
  measure: (name: string) => number,
): { xAxis?: unknown[] } => {
  const [axis, ...others]: unknown[] = [option.xAxis].flat()
  if (!isRecord(axis) || !isRecord(axis.axisLabel) || !Array.isArray(axis.data)) return {}
  const { axisLabel, data } = axis
  if (axisLabel.overflow !== 'truncate' || axisLabel.interval !== 0) return {}
  const step = (chartWidth - BESIDE) / data.length
  const room = step - GAP
  const fitsWhole = data.every((name) => measure(String(name)) <= room)
  const longest = Number(axisLabel.width)
  const fitted = fitsWhole || room >= longest ? { rotate: 0, width: room } : leanLabels(step, longest)
  return { xAxis: [{ ...axis, axisLabel: { ...axisLabel, ...fitted } }, ...others] }
}
