import { expect, test } from 'vitest'
import { fitToSize } from './fitToSize'

const radiusIn = (width: number, label: object, radius: string[]): unknown => {
  const data = [{ name: 'Wholesale', value: 2 }]
  const { series } = fitToSize({ series: { type: 'pie', radius, label, data } }, { width, height: 400 })
  return series
}

test.each<[string, number, object, string[], string[]]>([
  ['a wide donut keeps its size', 900, { show: true }, ['50%', '80%'], ['50%', '80%']],
  ['one without labels too', 400, { show: false }, ['50%', '80%'], ['50%', '80%']],
  ['a narrow one makes room for its labels', 400, { show: true }, ['50%', '80%'], ['35%', '56%']],
  ['but never at the cost of its figure', 200, { show: true }, ['50%', '80%'], ['48%', '76.8%']],
  ['which a pie lacks', 200, { show: true }, ['0%', '80%'], ['0%', '56%']],
])('%s', (_, width, label, radius, fitted) =>
  expect(radiusIn(width, label, radius)).toMatchObject({ radius: fitted }),
)

test.each([
  [400, true, 'Wholesale (7%)'],
  [200, true, '7%'],
  [200, false, 'Wholesale (7%)'],
])('the label of a slice in %d px, with a legend: %s', (width, show, text) => {
  const formatter = () => 'Wholesale (7%)'
  const data = [{ name: 'Wholesale', value: 2 }]
  const series = { type: 'pie', radius: ['0%', '74%'], label: { show: true, formatter }, data }
  const fitted = fitToSize({ legend: { show, data: ['Wholesale'] }, series }, { width, height: 300 })
  const writes = expect.toSatisfy((write: (slice: object) => string) => write({ percent: 7.1 }) === text)
  expect(fitted).toMatchObject({ series: { label: { formatter: writes } } })
})

test.each([
  ['names with enough room lie level', 900, 0, 95, 0],
  ['long ones lean', 400, 28, 95, 0],
  ['close ones stand steeper, and are shorter', 200, 51, 57, 0],
  ['of those without room for a line every other is shown, upright', 140, 90, 45, 1],
])('%s', (_, chartWidth, rotate, width, interval) => {
  const data = Array.from({ length: 8 }, (_, index) => `Beteiligungsgesellschaft ${index}`)
  const xAxis = { data, axisLabel: { overflow: 'truncate', interval: 0, width: 95 } }
  const fitted = fitToSize({ xAxis }, { width: chartWidth, height: 300 })
  expect(fitted).toMatchObject({
    xAxis: [{ axisLabel: { rotate, interval, width: expect.closeTo(width, 0) } }],
  })
})

test.each<[string, number, string[], string, number]>([
  ['one line of names leaves the pie its room', 400, ['Phone', 'Web'], 'plain', 0],
  ['a narrow pie stands above several', 150, ['Phone', 'Web', 'Tablet'], 'plain', 19],
  ['too many names are paged', 150, Array(30).fill('Phone'), 'scroll', 0],
  ['one that no line holds is cut', 150, ['A name that is longer than a line'], 'plain', 0],
])('%s', (_, width, data, type, bottom) => {
  const legend = { type: 'scroll', data, textStyle: {} }
  const pie = { type: 'pie', radius: ['0%', '74%'], bottom: 0, data: [] }
  const fitted = fitToSize({ legend, series: pie }, { width, height: 200 })
  expect(fitted).toMatchObject({ legend: { type }, series: { bottom } })
})

test.each([
  [172, 68.8, 96, 55],
  [900, 130, 824, 118],
])(
  '%d px wide, names and a colour scale leave the marks their room',
  (width, nameWidth, maxWidth, itemHeight) => {
    const yAxis = { data: ['Garden chairs'], axisLabel: { width: 130 } }
    const xAxis = { type: 'value', name: 'value_of_goods' }
    const visualMap = [{ itemHeight: 118, text: ['25.5B', '24.1B'] }]
    const fitted = fitToSize({ xAxis, yAxis: [yAxis], visualMap }, { width, height: 300 })
    expect(fitted).toMatchObject({
      xAxis: { nameTruncate: { maxWidth } },
      yAxis: [{ axisLabel: { width: nameWidth } }],
      visualMap: [{ itemHeight }],
    })
  },
)
