/*
 * Checks how slices, labels and the middle figure share a chart's room. Each test passes a minimal
 * option through one helper that takes every character as 5.7 pixels wide, so expected sizes can
 * be worked out by hand: "Wholesale" is 51.3 wide, its share adds 34.2.
 */
import { expect, test } from 'vitest'
import { fitSlices } from './fitSlices'

const data = [{ name: 'Wholesale', value: 2 }]

const fitted = (option: object, width: number, height: number) =>
  fitSlices({ ...option }, { width, height }, (text) => text.length * 5.7)

// At 400 by 400 the labels leave room for a scale of only 0.59, so the floor of 0.7 holds: 50%
// becomes 35%, 80% becomes 56%. At 240 the hole must keep 96 pixels, which is 40%.
test.each<[string, number, object, string[], string[]]>([
  ['a wide donut keeps its size', 900, { show: true }, ['50%', '80%'], ['50%', '80%']],
  ['one without labels too', 400, { show: false }, ['50%', '80%'], ['50%', '80%']],
  ['a narrow one makes room for its labels', 400, { show: true }, ['50%', '80%'], ['35%', '56%']],
  ['but never at the cost of its figure', 240, { show: true }, ['50%', '80%'], ['40%', '56%']],
  ['which a pie lacks', 200, { show: true }, ['0%', '80%'], ['0%', '56%']],
])('%s', (_, width, label, radius, expected) =>
  expect(fitted({ series: { radius, label, data } }, width, 400)).toMatchObject({
    series: { radius: expected },
  }),
)

test.each([
  [400, true, 'Wholesale (7%)'],
  [200, true, '7%'],
  [200, false, 'Wholesale\n7%'],
])('the label of a slice in %d px, with a legend: %s', (width, show, text) => {
  const label = { show: true, formatter: () => 'Wholesale (7%)' }
  const pie = { radius: ['0%', '74%'], label, data }
  // The formatter is a function, so it is judged by what it writes.
  const writes = expect.toSatisfy(
    (write: (slice: object) => string) => write({ name: 'Wholesale', percent: 7.1 }) === text,
  )
  // The window's option holds the pie itself, a report's a list of it.
  for (const series of [pie, [pie]]) {
    expect(fitted({ legend: { show }, series }, width, 300)).toMatchObject({
      series: { label: { formatter: writes } },
    })
  }
})

test.each([
  [240, true],
  [200, false],
])('a donut %d px wide has labels: %s', (width, show) => {
  const donut = { radius: ['50%', '80%'], label: { show: true }, data }
  expect(fitted({ legend: { show: true }, series: donut }, width, 300)).toMatchObject({
    series: { label: { show } },
  })
})

// At 115 the hole grows to 60.8%, or 61.5 usable pixels; seven characters at 0.6 of the font size
// then allow 14. The note has no total and stays as it is.
test.each([
  [300, 22, 'Sales'],
  [115, 14, 'Sales'],
  [70, 8, ''],
])('the figure of a donut %d px high has %d px and the caption "%s"', (height, fontSize, subtext) => {
  const whole = { text: '$414.3K', subtext: 'Sales', textStyle: { fontSize: 22 }, total: {} }
  const note = { text: '35 categories not drawn', textStyle: { fontSize: 11 }, subtextStyle: {} }
  const donut = { radius: ['52%', '76%'], label: { show: true }, data }
  expect(fitted({ title: [note, whole], series: donut }, 360, height).title).toMatchObject([
    note,
    { subtext, textStyle: { fontSize } },
  ])
})
