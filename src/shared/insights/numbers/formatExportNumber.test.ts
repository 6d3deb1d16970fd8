/*
 * Pins down the en-US texts for exported numbers and for values that are percentages already. Each
 * row of the table holds a number, its format, the options of the place where it is written and
 * the text expected.
 */
import { expect, test } from 'vitest'
import type { ValueFormat } from '@/shared/insights/valueFormat'
import { type ExportNumberOptions, formatExportNumber, formatExportPercentage } from './formatExportNumber'

const money = { style: 'currency' } as const
const percent = { style: 'percent' } as const

// With neither flag set, 0.256 counts as a fraction but 25.6, being above 1, is divided by 100
// first, so both read 25.6%. The invalid currency falls back to dollars, and -3 decimals are
// clamped to 0.
test.each<[number | null, ValueFormat, ExportNumberOptions, string]>([
  [null, {}, {}, '—'],
  [1234.5, {}, {}, '1,234.5'],
  [12_345_678, {}, {}, '12.35M'],
  [12_345_678, { style: 'number' }, {}, '12,345,678'],
  [12_345, {}, { compact: true }, '12.3K'],
  [999, {}, { compact: true }, '999'],
  [12_345, money, {}, '$12,345'],
  [12_345.5, money, {}, '$12,345.50'],
  [12_345, money, { compact: true }, '$12.3K'],
  [12_345_678, money, {}, '$12.3M'],
  [5, { ...money, currencyCode: 'no such', decimals: -3 }, {}, '$5'],
  [0.256, percent, {}, '25.6%'],
  [25.6, percent, {}, '25.6%'],
  [1.2, percent, { isFraction: true }, '120%'],
  [0.8, percent, { isFraction: false }, '0.8%'],
])('%s with %j and %j reads %s', (value, format, options, text) => {
  expect(formatExportNumber(value, format, options)).toBe(text)
})

test('a signed percentage has a plus only above zero', () => {
  // `toFixed` keeps the minus of -0.04 although its digits round to zero.
  expect([5, 0, -2.25, -0.04, null].map((value) => formatExportPercentage(value, true))).toEqual([
    '+5.0%',
    '0.0%',
    '-2.3%',
    '-0.0%',
    '—',
  ])
})
