/*
 * Registers the chart types with their label, icon and tone. They share one view and one style
 * panel, both loaded on demand. An `adapt` function fits settings to its type: it returns an empty
 * object or a new encoding, and leaves the one it was given unchanged.
 */
import { ChartColumn, ChartPie, ChartScatter, TrendingUp } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual } from '@/frontend/insights/visuals/visual'
import type { ChartVisualType } from '@/shared/insights/visualType'

type Adapt = NonNullable<Visual['adapt']>

/**
 * One measure without a colour field has nothing to stack. The mode `percent` is kept.
 */
const groupBars: Adapt = ({ encoding }) =>
  encoding.stackMode === 'stacked' && !encoding.color && encoding.y.length < 2
    ? { encoding: { ...encoding, stackMode: 'grouped' } }
    : {}

const stackBars: Adapt = ({ encoding }) => ({
  encoding: { ...encoding, stackMode: encoding.stackMode === 'percent' ? 'percent' : 'stacked' },
})

/** Stacked lines would be read as running totals. */
const unstackLines: Adapt = ({ encoding }) =>
  encoding.stackMode === 'stacked' ? { encoding: { ...encoding, stackMode: 'grouped' } } : {}

/** Bars have their names on the axis, slices only in the legend. */
const nameSlices: Adapt = ({ encoding }) => ({ encoding: { ...encoding, showLegend: true } })

const setMeasuresAgainstEachOther: Adapt = ({ encoding }, { classifiedFields }) => {
  const measures = classifiedFields.filter(({ kind }) => kind === 'measure').map(({ name }) => name)
  const [first, second] = measures
  // Needs two measures, and leaves a measure that is already on X in place.
  if (!first || !second || (encoding.x && measures.includes(encoding.x.field))) return {}
  // Y also gives way if it holds the measure that is about to go on X. With Price and Sold as
  // measures and Price on Y, X gets Price and Y gets Sold; a Y with Sold stays as it is.
  const needsMeasure = !encoding.y[0] || encoding.y[0].field === first
  return {
    encoding: {
      ...encoding,
      x: { field: first },
      y: needsMeasure ? [{ field: second, aggregation: 'NONE' }] : encoding.y,
    },
  }
}

const chart = {
  tone: 'sky',
  View: lazyPart(() => import('./ChartVisual'), 'ChartVisual'),
  Style: lazyPart(() => import('./ChartStyle'), 'ChartStyle'),
} as const

/**
 * The `Record` type makes the compiler ask for an entry for each chart type. `area` has no
 * `adapt`, so its stacking is kept.
 */
export const CHART_VISUALS: Record<ChartVisualType, Visual> = {
  bar: { ...chart, label: 'Bar', icon: ChartColumn, adapt: groupBars },
  horizontal_bar: { ...chart, label: 'Bar', icon: ChartColumn, adapt: groupBars },
  stacked_bar: { ...chart, label: 'Bar', icon: ChartColumn, adapt: stackBars },
  line: { ...chart, label: 'Line', icon: TrendingUp, adapt: unstackLines },
  area: { ...chart, label: 'Area', icon: TrendingUp },
  pie: { ...chart, label: 'Pie', icon: ChartPie, adapt: nameSlices },
  donut: { ...chart, label: 'Donut', icon: ChartPie, adapt: nameSlices },
  scatter: { ...chart, label: 'Scatter', icon: ChartScatter, adapt: setMeasuresAgainstEachOther },
}
