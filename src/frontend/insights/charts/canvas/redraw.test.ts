/*
 * Checks that a chart which is reused for another option looks as if it had been made for that
 * option alone. The options come from the builders for content and options, are fitted to one
 * fixed size and drawn to SVG strings without a browser. `draw` sets its options on one chart in
 * turn, so its result shows the last of them and whatever an earlier one left behind.
 */
import { type EChartsCoreOption, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import { applyLegendChoice } from '@/frontend/insights/charts/legendChoice'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ChartVisualType } from '@/shared/insights/visualType'
import { CHART_PARTS, init } from './chartLibrary'
import { fitToSize } from './fitToSize'

use(SVGRenderer)

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')

/**
 * Each of the 30 names occurs twice, and both times in the same group, as 30 is even. Two names
 * are also members of plain objects, which breaks lookups that don't check for own keys. `sold`
 * runs from -8 to 41, so there are bars on both sides of zero.
 */
const rows = Array.from({ length: 60 }, (_, index) => ({
  name: ['constructor', '__proto__'][index % 30] ?? `Product ${index % 30}`,
  group: index % 2 ? 'a' : 'b',
  sold: ((index * 37) % 50) - 8,
}))

const optionOf = (visualType: ChartVisualType, encoding: Partial<InsightEncoding>) => {
  const full = { x: { field: 'name' }, y: [{ field: 'sold' }], ...encoding }
  const content = buildChartContent(visualType, rows, full)
  return buildChartOption({ ...content, encoding: full, theme, animationConfig: { isExporting: true } })
}

const split = { color: { field: 'group' } }
const few = { sortBy: { target: 'y', direction: 'desc', topN: 5 }, showDataLabels: true } as const
const cases: [ChartVisualType, Partial<InsightEncoding>][] = [
  ['bar', {}],
  ['bar', { color: { field: 'name' } }],
  ['bar', { ...split, ...few }],
  ['stacked_bar', { ...split, ...few, stackMode: 'percent' }],
  ['horizontal_bar', { colorConfig: { colorByCategory: true } }],
  ['line', split],
  ['area', { smoothLine: true }],
  ['donut', { showDataLabels: true }],
  ['pie', {}],
  ['scatter', { x: { field: 'sold' }, ...split }],
]

const SIZE = { width: 640, height: 360 }

/**
 * The marks of a chart, with the pointer on one, sorted and without their generated names, which differ from chart to
 * chart.
 */
const draw = (...options: EChartsCoreOption[]) => {
  const chart = init(null, null, { renderer: 'svg', ssr: true, ...SIZE })
  for (const option of options) chart.setOption(fitToSize(option, SIZE), { replaceMerge: CHART_PARTS })
  chart.dispatchAction({ type: 'highlight', dataIndex: 1 })
  // Frames otherwise come later, by a timer; this one runs before the string is taken.
  chart.getZr().animation.trigger('frame')
  const svg = chart.renderToSVGString().replace(/zr\d+-[\w-]+/g, '')
  chart.dispose()
  return svg.split('\n').sort()
}

test('what was drawn before leaves no trace', () => {
  const options = cases.map(([visualType, encoding]) => optionOf(visualType, encoding))
  // With ten cases this compares a hundred pairs, among them each option drawn over itself.
  for (const after of options) {
    const alone = draw(after)
    for (const before of options) expect(draw(before, after)).toEqual(alone)
  }
})

test('a slice that was switched off beside others shows when it is alone', () => {
  // `Object.fromEntries` makes `__proto__` a key of its own, where an assignment would set the
  // prototype.
  const off = Object.fromEntries(rows.map(({ name }) => [name, false]))
  const alone = optionOf('donut', { sortBy: { target: 'y', direction: 'desc', topN: 1, groupOther: false } })
  const chosen = [optionOf('donut', {}), alone].map((option) => applyLegendChoice(option, off))
  expect(draw(...chosen)).toEqual(draw(alone))
})
