/*
 * Pins down how numbers read alone, on a shared axis and in short form. The axis tests fit one
 * scale to an extent and pass it to every tick, since ticks judged one by one could disagree.
 * Where no locale is given, the expected texts rely on a default locale that writes numbers as
 * en-US does.
 */
import { expect, test } from 'vitest'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { formatInsightNumber, type NumberTextOptions } from './formatInsightNumber'
import { writeShort } from './numberFormats'
import { fitNumberScale } from './numberScale'

const axis = { compactAxis: true }

// -0.001 with one decimal has no minus, because the formats drop the sign of what rounds to zero.
// 9,345.6 isn't shortened on an axis: alone, its scale starts shortening at 10,000.
test.each<[number | null | undefined, ValueFormat, NumberTextOptions, string]>([
  [null, { style: 'currency' }, {}, '—'],
  [Number.NaN, {}, axis, '—'],
  [1234.567, {}, {}, '1,234.57'],
  [0.00123, {}, {}, '0.0012'],
  [-0.001, { style: 'number', decimals: 1 }, {}, '0.0'],
  [5, { style: 'number', decimals: 2 }, {}, '5.00'],
  [12_345, { style: 'compact' }, {}, '12.3K'],
  [12_345, {}, axis, '12.3K'],
  [9_345.6, {}, axis, '9,346'],
  [-1234.5, { style: 'currency' }, {}, '-$1,235'],
  [0.5, { style: 'currency' }, axis, '$0.50'],
  [0.0012, { style: 'currency' }, {}, '$0.0012'],
  [0.0012, { style: 'currency', decimals: 2 }, axis, '$0.00'],
  [15_200_000, { style: 'currency', currencyCode: 'EUR' }, axis, '€15.2M'],
  [5, { style: 'currency', currencyCode: 'no code' }, {}, '$5.00'],
  [0.125, { style: 'percent' }, {}, '12.5%'],
  [2, { style: 'percent' }, {}, '200.0%'],
  [45, { style: 'percent' }, {}, '45.0%'],
  [0.4, { style: 'percent' }, axis, '40%'],
  [0.4, { style: 'percent', isFraction: false }, axis, '0.4%'],
  [6.1, { style: 'percent', isFraction: true }, {}, '610.0%'],
])('%s %j %j reads %s', (value, format, options, text) => {
  expect(formatInsightNumber(value, format, options)).toBe(text)
})

// The same 0.5 reads 50% where the axis ends at 1.2, which is within the limit of 2 for fractions,
// but 0.5% where it ends at 45 or the name ends in a percent sign.
test.each<[string, { min: number; max: number }, string, string[]]>([
  ['percent', { min: 0, max: 1.2 }, 'margin', ['50%', '100%']],
  ['percent', { min: 0, max: 45 }, 'margin', ['0.5%', '1%']],
  ['percent', { min: 0, max: 1.2 }, 'Growth %', ['0.5%', '1%']],
])('ticks of an axis agree: %s %j of %s', (_, extent, name, ticks) => {
  const options = { compactAxis: true, scale: fitNumberScale(extent, name) }
  expect([0.5, 1].map((value) => formatInsightNumber(value, { style: 'percent' }, options))).toEqual(ticks)
})

// An axis up to 9,000 is below 10,000, so even 30,000 is written out on it. From 30,000 to 30,040
// the spread of 40 is less than a fiftieth of the largest value, about 601, so short forms would
// hide the steps.
test.each([
  [0, 30_000, ['5K', '30K']],
  [0, 9_000, ['5,000', '30,000']],
  // What is told apart by its last digits keeps them.
  [30_000, 30_040, ['5,000', '30,000']],
])('from %d to %d thousands are written alike', (min, max, ticks) => {
  const options = { compactAxis: true, scale: fitNumberScale({ min, max }) }
  expect([5_000, 30_000].map((value) => formatInsightNumber(value, {}, options))).toEqual(ticks)
})

test.each<[ValueFormat['style'], number, number, number[], string[]]>([
  ['currency', 0, 0.0048, [0, 0.001, 0.004], ['$0', '$0.001', '$0.004']],
  ['currency', 1.459, 1.489, [1.46, 1.465, 1.47], ['$1.46', '$1.465', '$1.47']],
  ['percent', 0, 0.0004, [0.0001, 0.0002], ['0.01%', '0.02%']],
  ['auto', 1.0812, 1.082, [1.0812, 1.0814], ['1.0812', '1.0814']],
  ['auto', 1000.1, 1000.9, [1000.2, 1000.4], ['1,000.2', '1,000.4']],
  // They differ by a rounding error.
  ['auto', 0.3, 0.1 + 0.2, [0.1 + 0.2], ['0.3']],
])('%s steps from %d to %d differ', (style, min, max, ticks, texts) => {
  const options = { compactAxis: true, scale: fitNumberScale({ min, max }) }
  expect(ticks.map((value) => formatInsightNumber(value, { style }, options))).toEqual(texts)
})

// A number from 1,000 up stays short only if the format yields a compact word. Japanese has one
// for 187,432.8 but none for 5,000, which is therefore written whole.
test.each([
  ['en', ['187.4K', '5K', '12.5']],
  // German has no short word for thousands.
  ['de', ['187.433', '5.000', '12,5']],
  ['ja', ['18.7万', '5,000', '12.5']],
])('short numbers in %s', (locale, texts) => {
  expect([187_432.8, 5000, 12.5].map((value) => writeShort(value, {}, locale))).toEqual(texts)
})
