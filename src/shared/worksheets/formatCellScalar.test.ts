/*
 * Checks the texts shown for numbers and dates in the various formats, and the reading of dates
 * from text. The dates go through Excel's day serials, so the cases around the end of February
 * 1900 cover both directions of that conversion.
 */
import { expect, test } from 'vitest'
import type { NumberFormat } from './cellFormat'
import { numberScalar } from './cellScalar'
import { parseDateString, ymdToExcelSerial } from './dates'
import { formatCellScalar } from './formatCellScalar'

// Each row gives a value, a format, the expected text and, if set, the decimals. 1.005 lies just
// below its decimal form as a double and rounds down, 7 decimals are cut to 6, and a negative that
// rounds to zero loses its sign. A serial beyond the calendar is shown as a plain number.
test.each<[number, NumberFormat, string, number?]>([
  [0.1 + 0.2, 'general', '0.3'],
  [4006381333931, 'general', '4006381333931'],
  [123456789012.34, 'general', '123456789012'],
  [1.234e-7, 'text', '1.234e-7'],
  [-0, 'general', '0'],
  [1234.5, 'integer', '1,235'],
  [1234.5, 'integer', '1,234.50', 2],
  [-1234567.5, 'currency', '-$1,234,567.50'],
  [-0.004, 'currency', '$0.00'],
  [1.005, 'number', '1.00'],
  [1, 'number', '1.000000', 7],
  [-1.5e21, 'number', '-1.5e+21'],
  [0.1234, 'percent', '12.3%'],
  [-0.0004, 'percent', '0.0%'],
  [45292.75, 'date_short', '2024-01-01'],
  [45292, 'date_medium', 'Jan 1, 2024'],
  [1, 'date_short', '1900-01-01'],
  [60, 'date_short', '1900-02-28'],
  [61, 'date_short', '1900-03-01'],
  [1e15, 'date_short', '1000000000000000'],
])('%d as %s shows %s', (value, numberFormat, text, decimals) => {
  expect(formatCellScalar(numberScalar(value), { numberFormat, decimals })).toBe(text)
})

test('a date shows its serial only as a number or an integer', () => {
  const date = parseDateString('2024-01-01')!
  const formats = ['number', 'integer', 'date_medium', 'currency'] as const
  // Currency does not suit a date, which then shows its ISO form.
  expect(formats.map((numberFormat) => formatCellScalar(date, { numberFormat }))).toEqual([
    '45,292.00',
    '45,292',
    'Jan 1, 2024',
    '2024-01-01',
  ])
})

test('dates are read in two forms, and only when the calendar has them', () => {
  // Time and offset are dropped without converting the day.
  expect(parseDateString('2024-02-29T13:45:00.123+02:00')).toEqual({
    kind: 'date',
    serial: 45_351,
    iso: '2024-02-29',
  })
  expect(parseDateString(' 1/5/2024 ')?.iso).toBe('2024-01-05')
  for (const text of ['2023-02-29', '1900-02-29', '2024-13-01', '0099-12-31', '2024-1-1', '31/12/2024'])
    expect(parseDateString(text)).toBeUndefined()
  // Serial 60 belongs to the day that never was, so the count jumps from 59 to 61.
  expect([ymdToExcelSerial(1900, 2, 28), ymdToExcelSerial(1900, 3, 1)]).toEqual([59, 61])
})
