/*
 * Lays out legends with a made-up text measure and checks how much room the chart gives up for
 * them.
 */
import { expect, test } from 'vitest'
import { fitLegend } from './fitLegend'

/** Each letter is five pixels wide. */
const laid = (option: object, width: number, height = 260) =>
  fitLegend({ ...option }, { width, height }, (name) => name.length * 5)

/**
 * Each name is 25 letters or 125 pixels wide and starts with its index, so that no two are equal.
 */
const names = (count: number) => Array.from({ length: count }, (_, at) => `${at}`.padEnd(25, 'x'))

const pieOf = (count: number) => ({
  legend: { data: names(count) },
  series: { type: 'pie' },
  title: [{ top: 4 }, { top: '40%' }],
})

const linesOf = (count: number) => ({
  legend: {},
  grid: { top: 42, outerBounds: { top: 30 } },
  series: names(count).map((name) => ({ type: 'line', name })),
})

test.each([
  ['a studio shows seven long names whole', 7, 660, 'plain', null, 47],
  ['a small tile shows twelve in columns, cut', 12, 330, 'plain', 82, 85],
  ['a very narrow one leaves a pie less room than the names', 7, 160, 'plain', 120, 142],
  ['thirty are turned as pages', 30, 170, 'scroll', 67, 28],
])('%s', (_, count, width, type, nameWidth, bottom) => {
  // `bottom` is the room taken from the pie: 47 of 260 pixels leave it 213.
  const { legend, series } = laid(pieOf(count), width)
  expect({ legend, series }).toMatchObject({
    legend: { type, textStyle: { width: nameWidth } },
    series: { bottom },
  })
})

test('a pie keeps some room in the lowest chart', () => {
  // Of 20 pixels, 4 are left to the pie.
  expect(laid(pieOf(2), 660, 20)).toMatchObject({ series: { bottom: 16 } })
})

test('the figure in a donut rises with its ring', () => {
  // Only the title placed in percent moves, by the share of the height that the pie keeps.
  expect(laid(pieOf(7), 660).title).toEqual([{ top: 4 }, { top: `${(40 * 213) / 260}%` }])
})

test('lines and bars begin below the names of their series', () => {
  // Both tops move down by the same 19 pixels.
  expect(laid(linesOf(7), 660)).toMatchObject({
    legend: { type: 'plain' },
    grid: { top: 61, outerBounds: { top: 49 } },
  })
})

test.each([{ legend: { show: false } }, { legend: { id: 'groups' } }, {}])(
  'a chart with %j keeps its room',
  (option) => expect(laid(option, 660)).toEqual({}),
)
