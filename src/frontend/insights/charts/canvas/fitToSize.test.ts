/*
 * Runs small chart options through the whole of fitToSize and checks what comes out at given
 * sizes. Each option holds little more than the parts its rule reads, and most checks match just
 * the fields in question, so other steps may add their own. Several expected numbers rest on text
 * widths, which are 5.7 pixels a letter where there is no OffscreenCanvas to measure with.
 */
import { expect, test } from 'vitest'
import { fitToSize } from './fitToSize'

// With 76 pixels taken beside the marks, the eight names have 103, 40.5, 15.5 and 8 pixels each.
// In the last case, showing every other name doubles the 8 to 16.
test.each([
  ['names with enough room lie level', 900, 0, 95, 0],
  ['long ones lean', 400, 28, 95, 0],
  ['close ones stand steeper, and are shorter', 200, 51, 57, 0],
  ['of those without room for a line every other is shown, upright', 140, 90, 45, 1],
])('%s', (_, chartWidth, rotate, width, interval) => {
  const data = Array.from({ length: 8 }, (_, index) => `Beteiligungsgesellschaft ${index}`)
  const xAxis = { data, axisLabel: { overflow: 'truncate', interval: 0, width: 95 } }
  const fitted = fitToSize({ xAxis }, { width: chartWidth, height: 300 })
  // A precision of 0 accepts less than half a pixel of difference, as the widths of leaning names
  // aren't whole numbers.
  expect(fitted).toMatchObject({
    xAxis: { axisLabel: { rotate, interval, width: expect.closeTo(width, 0) } },
  })
})

test('years are never cut, however wide the chart is', () => {
  const data = [2013, 2011, 2010, 2012, 2009, 2008].map(String)
  const xAxis = { data, axisLabel: { overflow: 'truncate', interval: 0, width: 96 } }
  const write = (width: number) => {
    const { axisLabel } = Object(fitToSize({ xAxis }, { width, height: 300 }).xAxis)
    return data.map(axisLabel.formatter)
  }
  // Goes through each whole width, since a cut could show up at just a few of them. The formatter
  // gets name and index from map and must give every year back unchanged.
  for (let width = 150; width < 500; width++) expect(write(width)).toEqual(data)
})

test('beside low bars every other name is left out, and beside those behind a slider none', () => {
  const fitted = (count: number, height: number) => {
    const yAxis = { data: Array(count).fill('Nord'), axisLabel: { overflow: 'truncate', width: 130 } }
    return fitToSize({ yAxis, grid: { top: 20, bottom: 30 } }, { width: 400, height })
  }
  // The grid leaves 240 of 290 pixels, so 10 for each of 24 names. At 350 it is 12.5, enough for
  // all. 400 names would get 1.25, but the slider shows a part of them at a time.
  expect(fitted(24, 290)).toMatchObject({ yAxis: { axisLabel: { interval: 1 } } })
  expect(fitted(24, 350)).toMatchObject({ yAxis: { axisLabel: { interval: 0 } } })
  expect(fitted(400, 550)).toMatchObject({ yAxis: { axisLabel: { interval: 0 } } })
})

test.each<[string, number, string[], string, number]>([
  ['one line of names leaves the pie its room', 400, ['Phone', 'Web'], 'plain', 28],
  ['a narrow pie stands above several', 150, ['Phone', 'Web', 'Tablet'], 'plain', 47],
  ['too many names are paged', 150, Array(30).fill('Phone'), 'scroll', 28],
  ['one that no line holds is cut', 150, ['A name that is longer than a line'], 'plain', 28],
])('%s', (_, width, data, type, bottom) => {
  // Starts as a paged legend, so "plain" in a result means that the fit changed it. The pie's
  // bottom starts at 0 and grows by what the legend takes: 28 pixels, or 47 for the narrow chart
  // with three names.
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
    const yAxis = { data: ['Garden chairs'], axisLabel: { width: 130, overflow: 'truncate' } }
    const xAxis = { type: 'value', name: 'value_of_goods' }
    // The two texts have ten letters, 57 pixels at 5.7 each. At a width of 172 the scale gets 172
    // - 60 - 57 = 55. At 900 there would be room for 783, so it keeps its own 118.
    const visualMap = [{ itemHeight: 118, text: ['25.5B', '24.1B'] }]
    const fitted = fitToSize({ xAxis, yAxis: [yAxis], visualMap }, { width, height: 300 })
    expect(fitted).toMatchObject({
      xAxis: { nameTruncate: { maxWidth } },
      yAxis: [{ axisLabel: { width: nameWidth } }],
      visualMap: [{ itemHeight }],
    })
  },
)

test('a label stands below its line in a narrow valley or under another line, and beside a steep one and the upright axis', () => {
  const label = { show: true, formatter: ({ value }: { value: number }) => String(value) }
  const placesIn = (width: number, other: number[] = [], isOtherShown = true) => {
    const series = [[900, 500, 800, 990], other].map((data, name) => ({ type: 'line', name, label, data }))
    const legend = { selected: { 1: isOtherShown } }
    const fitted = fitToSize({ series, legend, grid: { top: 0, right: 30 } }, { width, height: 300 })
    // A point the fit left as a plain number has no label field, so the defaults read it as "top
    // center". A hidden label comes out as false. The round trip through JSON drops the formatter
    // functions.
    return JSON.parse(JSON.stringify(fitted)).series[0].data.map(
      ({ label: { show = true, position = 'top', align = 'center' } = {} }) => show && `${position} ${align}`,
    )
  }
  // The 500 lies in a valley between 900 and 800, too narrow at this width for a label above it.
  // At 900 pixels the slopes are flatter, and just the first label still moves, away from the
  // upright axis.
  expect(placesIn(300)).toEqual(['top left', 'bottom center', 'top right', 'top center'])
  expect(placesIn(900)).toEqual(['top left', 'top center', 'top center', 'top center'])

  const closelyAbove = [940, 540, 840, 1030]
  const below = [false, 'bottom center', 'bottom center', 'bottom center']
  expect(placesIn(900, closelyAbove)).toEqual(below)
  // A line switched off in the legend takes no room, so the places are those of the line alone.
  expect(placesIn(900, closelyAbove, false)).toEqual(placesIn(900))
  // Above both lines, it would pass for the other's value.
  const touching = [915, 515, 815, 1005]
  expect(placesIn(900, touching)).toEqual(below)
  // Between them it has room, but stands nearer to the other's points.
  const further = [990, 590, 890, 1080]
  expect(placesIn(900, further)).toEqual(below)
})

// The grid leaves 200 pixels of height. One bar for each of 18 names gets 11.1 and keeps its
// label, with 24 names it gets 8.3 and loses it. Four bars for each of 3 names get 16.7, for each
// of 5 names 10, which is too little.
test.each([
  [1, 18, true],
  [1, 24, false],
  [4, 3, true],
  [4, 5, false],
])('the labels beside %d lying bars for each of %d names are shown: %s', (bars, names, show) => {
  const label = { show: true, formatter: () => '139.3K' }
  const series = Array.from({ length: bars }, () => ({ type: 'bar', label, data: [] }))
  const yAxis = { data: Array(names).fill('Phone') }
  const fitted = fitToSize({ yAxis, series, grid: { top: 10, bottom: 10 } }, { width: 300, height: 220 })
  expect(fitted.series).toMatchObject(series.map(() => ({ label: { show } })))
})
