import { formatInsightNumber } from '@/shared/insights/numbers/formatInsightNumber'
import type { NumberScale } from '@/shared/insights/numbers/numberScale'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { isRecord } from '@/shared/isRecord'
import { changeParts, type Part } from './optionParts'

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

const sum = (values: number[]): number => values.reduce((total, value) => total + value, 0)

/** Averages can't be added up: they give a total only when a single slice is left. */
export const totalOf = (values: number[], { isAdditive }: DonutTotal): number | null =>
  isAdditive || values.length === 1 ? sum(values) : null

/** Taking decimals away may leave a trace instead of zero. */
const TRACE = 1e-9

const without = (hidden: number[], shown: number[], total: DonutTotal): DonutTotal => {
  if (!total.isAdditive || total.value === null) return { ...total, value: totalOf(shown, total) }
  const value = total.value - sum(hidden)
  return { ...total, value: Math.abs(value) < TRACE * sum(hidden) ? 0 : value }
}

/**
 * The parts of a pie's or donut's option that depend on what the legend has switched off: the figure in the middle
 * doesn't count it, and a slice alone is a full circle, into which the gap would cut a notch.
 */
export const fitShownSlices = ({ title, legend, series }: Part): { series?: object; title?: unknown } => {
  const [pie]: unknown[] = [series].flat()
  const selected = isRecord(legend) && legend.selected
  if (!isRecord(selected) || !isRecord(pie) || pie.type !== 'pie' || !Array.isArray(pie.data)) return {}
  const slices: { name: string; value: number }[] = pie.data
  const valuesOf = (isShown: boolean) =>
    slices.filter(({ name }) => (selected[name] !== false) === isShown).map(({ value }) => value)
  const [shown, hidden] = [valuesOf(true), valuesOf(false)]
  if (hidden.length === 0) return {}
  const rewrite = (one: Part) =>
    one.total ? { ...one, text: writeTotal(without(hidden, shown, one.total as DonutTotal)) } : one
  return {
    series: { ...pie, ...(shown.length === 1 && { padAngle: 0 }) },
    title: changeParts(title, rewrite),
  }
}
