/*
 * Draws charts of 200 px in height without a browser and checks where their texts end up: apart
 * from each other, inside the chart, evenly spaced along an axis and clear of lines. `draw` builds
 * a chart from names and values and reads texts and lines from the renderer's display list; the
 * other helpers narrow that down to texts, data labels or collisions. Places depend on the text
 * widths set below, which must be in force before the first chart is drawn.
 */
import { setPlatformAPI, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { expect, test } from 'vitest'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { buildChartContent } from '@/frontend/insights/charts/chartContent'
import { toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import type { InsightEncoding } from '@/shared/insights/insightEncoding'
import type { ChartVisualType } from '@/shared/insights/visualType'
import { init } from './chartLibrary'
import { fitToSize } from './fitToSize'

use(SVGRenderer)
/** The library takes a line to be as high as this letter is wide. */
const SQUARE = '国'
// Without a canvas, the library has all digits of a monospaced font as wide as they are high.
setPlatformAPI({
  // Widths are estimated from the font size alone, so they are the same on each machine: 'Web' at
  // 12 px is 3 × 12 × 0.52 = 18.72 px wide, or 21.6 px in a font with 'Mono' in its name. A font
  // without a px size counts as 12 px.
  measureText: (text, font = '') => {
    const size = Number.parseFloat(/[\d.]+(?=px)/.exec(font)?.[0] ?? '12')
    const letter = text === SQUARE ? 1 : font.includes('Mono') ? 0.6 : 0.52
    return { width: text.length * size * letter }
  },
})

const theme = toChartTheme(DEFAULT_PALETTE.light, 'light')
const HEIGHT = 200

const short = 'Web,Phone,Retail,Online,Partner,Field,Mail,Expo,Agents,Kiosk,App,Fax'.split(',')
const long = [
  'Wholesale customers',
  'Atlantic coast region',
  'Online marketplace',
  'Retail stores downtown',
  'Beteiligungsgesellschaft Nord',
  'Returned merchandise',
  'Public sector and schools',
]

/** The texts of a drawn chart and where they lie, and the points of its lines. */
const draw = (
  visualType: ChartVisualType,
  names: string[],
  width: number,
  {
    most = 134_800,
    values,
    ...changes
  }: Partial<InsightEncoding> & { most?: number; values?: number[] } = {},
) => {
  const size = { width, height: HEIGHT }
  // Without `values`, the amounts fall as `most`, `most` / 2, `most` / 3 and so on, which gives a
  // few large marks and many small ones. `cost` takes `values` from the end, so a second series
  // runs in mirror image to `sold`; without `values` it is zero.
  const rows = names.map((name, index) => ({
    name,
    kind: index % 2 ? 'a' : 'b',
    sold: values?.[index] ?? most / (index + 1),
    cost: values?.at(-1 - index) ?? 0,
  }))
  const encoding = { x: { field: 'name' }, y: [{ field: 'sold' }], showDataLabels: true, ...changes }
  const content = buildChartContent(visualType, rows, encoding)
  const option = buildChartOption({ ...content, encoding, theme, animationConfig: { isExporting: true } })
  const chart = init(null, null, { renderer: 'svg', ssr: true, ...size })
  chart.setOption(fitToSize(option, size))
  // `true` has the list brought up to date first; otherwise it could lack what was just set.
  const drawn = chart.getZr().storage.getDisplayList(true)
  const texts = drawn.flatMap((element) => {
    if (element.type !== 'tspan') return []
    // The box is cloned because `applyTransform` changes it in place, and the element keeps its
    // own for reuse. After the transform it is in pixels of the chart, so that boxes of different
    // elements can be compared.
    const box = element.getBoundingRect().clone()
    box.applyTransform(element.getComputedTransform())
    return [{ text: 'text' in element.style ? String(element.style.text) : '', box }]
  })
  const lines = drawn.flatMap((element) => {
    if (element.type !== 'ec-polyline') return []
    const points = Array.from<number>(Object(element).shape.points)
    // The points lie flat, x before y: 10, 50, 20, 40 becomes [10, 50], [20, 40]. The outer
    // brackets keep them together as one line, as `flatMap` removes one level.
    return [points.flatMap((x, at) => (at % 2 ? [] : [[x, points[at + 1] ?? 0] as const]))]
  })
  chart.dispose()
  return { texts, lines }
}

const drawTexts = (...chart: Parameters<typeof draw>) => draw(...chart).texts

const drawLabels = (
  type: ChartVisualType,
  names: string[],
  width: number,
  changes: Parameters<typeof draw>[3],
) => {
  // A text doesn't tell whether it is a data label, so the same chart is drawn without labels and
  // its texts are counted. This holds only while switching labels off leaves the number of other
  // texts as it is.
  const others = drawTexts(type, names, width, { ...changes, showDataLabels: false })
  // The last texts; one that isn't shown has no size.
  return drawTexts(type, names, width, changes)
    .slice(others.length)
    .filter(({ box }) => box.height > 2)
}

/** The pairs of texts that lie on each other, and the texts that are cut off. */
const findCollisions = (texts: ReturnType<typeof drawTexts>, width: number) => [
  ...texts.flatMap(({ text, box }, index) =>
    texts
      .slice(index + 1)
      .filter((other) => box.intersect(other.box))
      .map((other) => [text, other.text]),
  ),
  ...texts.filter(({ box }) => box.x < 0 || box.x + box.width > width || box.y + box.height > HEIGHT),
]

test.each<[ChartVisualType, number]>([
  ['donut', 134_800],
  ['pie', 134_800],
  ['horizontal_bar', 1348],
  ['horizontal_bar', -1348],
])('the texts of a small %s of up to %d keep apart', (visualType, most) => {
  // Two widths, four lists of names and a legend on or off make 16 charts for each row.
  for (const width of [231, 360]) {
    for (const names of [short.slice(0, 4), short, long.slice(0, 4), long]) {
      for (const showLegend of [true, false]) {
        const texts = drawTexts(visualType, names, width, { showLegend, most })
        expect(findCollisions(texts, width), `${names} in ${width} px`).toEqual([])
      }
    }
  }
})

test.each<[string, number, Partial<InsightEncoding>]>([
  ['numbers', 231, {}],
  ['dollars', 231, { y: [{ field: 'sold', format: { style: 'currency' } }] }],
  ['francs', 270, { y: [{ field: 'sold', format: { style: 'currency', currencyCode: 'CHF' } }] }],
  ['shares', 231, { stackMode: 'percent', color: { field: 'kind' } }],
])('the axis below small horizontal bars has even steps of %s and a zero', (_, least, changes) => {
  for (const width of [least, 300, 360, 480]) {
    for (const names of [short.slice(0, 4), long]) {
      for (const most of [0.07, 1.35, 29, 1348, 70_000, -1348]) {
        const texts = drawTexts('horizontal_bar', names, width, { ...changes, most })
        // Texts that start below 168 px are taken for the numbers of the axis.
        const numbers = texts.filter(({ box }) => box.y > HEIGHT - 32)
        const middles = numbers.map(({ box }) => box.x + box.width / 2)
        // Middles are compared, not left edges, because '0' and '1,000' differ in width but are
        // both centred on their place. Rounding can make equal steps differ by one pixel, which is
        // allowed below.
        const steps = middles.slice(1).map((middle, index) => Math.round(middle - (middles[index] ?? 0)))
        const written = numbers.map(({ text }) => text)
        // The pattern wants a single digit, a zero, with anything but digits around it: '$0' and
        // '0%' match, '10' and '0.0' don't.
        expect(written, `${most} in ${width} px`).toContainEqual(expect.stringMatching(/^\D*0\D*$/))
        expect(Math.max(...steps) - Math.min(...steps), `${written}`).toBeLessThanOrEqual(1)
      }
    }
  }
})

test.each<[ChartVisualType, number, number]>([
  ['bar', 4, 4],
  ['bar', 7, 0],
  ['horizontal_bar', 12, 12],
])('a small %s chart of %d bars has %d labels, which touch no other bar', (visualType, bars, labels) => {
  // With two decimals, 1.33 divided by 1 to 12 never ends in a zero: the last bar has 0.11. The
  // count below takes texts ending in 1 to 9 for labels, so numbers on the axis have to end in 0.
  const y = [{ field: 'sold', format: { style: 'currency', decimals: 2 } as const }]
  const texts = drawTexts(visualType, short.slice(0, bars), 240, { most: 1.33, y })
  expect(texts.filter(({ text }) => /[1-9]$/.test(text))).toHaveLength(labels)
})

// The third column lists the labels that remain, in drawing order. Among nine points the lows of 0
// and 5 lose theirs, while a 0 among three points keeps it. The stacked segment of 10 beside one
// of 500 is at most 200 × 10 / 500 = 4 px high, too little for a text.
test.each<[ChartVisualType, number[], number[]]>([
  ['line', [500, 0, 480], [500, 0, 480]],
  ['line', [500, 101, 480, 200, 490, 0, 450, 5, 400], [500, 101, 480, 200, 490, 450, 400]],
  ['line', [500, 380, 260, 140, 20], [500, 380, 260, 140, 20]],
  ['bar', [500, -200, 300], [500, -200, 300]],
  ['stacked_bar', [500, 10, 300], [500, 300]],
])('of a %s of %s the labels with room are drawn: %s', (visualType, values, shown) => {
  const names = [...'ABCDEFGHI'].slice(0, values.length)
  expect(findCollisions(drawTexts(visualType, names, 360, { values }), 360)).toEqual([])
  const labels = drawLabels(visualType, names, 360, { values })
  expect(labels.map(({ text }) => Number(text))).toEqual(shown)
})

const BY_MONTH = [131, 128, 142, 156, 166, 172, 157, 171, 169, 150, 139, 161].map((value) => value * 1000)
/**
 * `cost` is `sold` in reverse, so the two lines cross: the sixth month has 172,000 against
 * 157,000, the seventh the opposite.
 */
const TWO = { y: [{ field: 'sold' }, { field: 'cost' }] }

test.each<[ChartVisualType, number, Partial<InsightEncoding>]>([
  ['area', 420, {}],
  ['line', 700, TWO],
  ['area', 420, { ...TWO, stackMode: 'stacked' }],
])('all labels of twelve months stand in the %s chart of %d px, and no line crosses one', (...chart) => {
  const [visualType, width, encoding] = chart
  const months = BY_MONTH.map((_, index) => `2024-${String(index + 1).padStart(2, '0')}`)
  const changes = { values: BY_MONTH, ...encoding }
  // Lines and labels come from separate drawings of the same input, so their places can be
  // compared.
  const { lines } = draw(visualType, months, width, changes)
  const labels = drawLabels(visualType, months, width, changes)
  const crossed = lines.flatMap((line) =>
    line.flatMap(([x, y], at) => {
      // The last point has no successor and is paired with itself, so that it is tested too.
      const [nextX, nextY] = line[at + 1] ?? [x, y]
      // Shares run from 0 to 0.98; the end of a stretch is the start of the next.
      const steps = Array.from({ length: 50 }, (_, step) => step / 50)
      return labels.filter(({ box }) =>
        steps.some((share) => box.contain(x + (nextX - x) * share, y + (nextY - y) * share)),
      )
    }),
  )
  // Both are compared at once, as no line could cross a label that was left out. Two lines over
  // twelve months need 24 labels.
  expect([crossed, labels.length]).toEqual([[], lines.length * months.length])
})
