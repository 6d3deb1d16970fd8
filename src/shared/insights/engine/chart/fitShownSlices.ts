import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { isRecord } from '@/shared/isRecord'
import { changeParts, firstPart, type Part } from './optionParts'

/** The figure in the middle of a donut. */
export interface DonutTotal {
  /** Null where the slices don't tell it. */
  value: number | null
  /** The values of the slices can be added up. */
  isAdditive: boolean
  format?: ValueFormat
  scale: NumberScale
}

export const writeTotal = ({ value, format, scale }: DonutTotal): string =>
  value === null ? '' : formatInsightNumber(value, format, { scale, compactAxis: true })

/** Of the slices that are shown. Averages can't be added up: they give a total only when a single slice is left. */
export const totalOf = (slices: { value: number }[], { isAdditive }: Pick<DonutTotal, 'isAdditive'>) =>
  isAdditive || slices.length === 1 ? slices.reduce((sum, { value }) => sum + value, 0) : null

/**
 * The parts of a pie's or donut's option that depend on what the legend has switched off: the figure in the middle
 * doesn't count it, and a slice alone is a full circle, into which the gap would cut a notch.
 */
export const fitShownSlices = ({ title, legend, series }: Part): { series?: object; title?: unknown } => {
  const pie = firstPart(series)
  const { selected } = firstPart(legend)
  if (!isRecord(selected) || pie.type !== 'pie' || !Array.isArray(pie.data)) return {}
  const slices: { name: string; value: number }[] = pie.data
  const shown = slices.filter(({ name }) => selected[name] !== false)
  if (shown.length === slices.length) return {}
  const rewrite = (one: Part) => {
    const total = one.total as DonutTotal | undefined
    return total ? { ...one, text: writeTotal({ ...total, value: totalOf(shown, total) }) } : one
  }
  return {
    series: { ...pie, ...(shown.length === 1 && { padAngle: 0 }) },
    title: changeParts(title, rewrite),
  }
}
