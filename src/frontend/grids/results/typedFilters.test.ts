/*
 * Checks how typed filters are turned into the plain numbers and days that the database compares,
 * in an American and a German locale, and the way back from a value to typed text. The sample of a
 * column matters as much as its type: it decides whether the column holds days and what form their
 * time has.
 */
import { describe, expect, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { localForms } from '@/shared/localForms'
import { readColumnFilters, typedFilterFor } from './typedFilters'

vi.mock(import('@/shared/localForms'), { spy: true })

const columnOf = (name: string, sample: CellValue, dataType = '') => ({
  name,
  dataType,
  sample,
  isNumeric: typeof sample === 'number' || dataType === 'numeric',
  read: cellReader(name),
})
/**
 * Three forms of a day: alone, with a time behind a space, and with a full time behind a "T". The
 * total is a number, while the price is a text with a numeric type.
 */
const columns = [
  columnOf('total', 5),
  columnOf('price', '5.00', 'numeric'),
  columnOf('day', '2024-04-03'),
  columnOf('moment', '2024-04-03 09:00:00'),
  columnOf('instant', '2024-04-03T09:00:00.000Z'),
  columnOf('note', 'paid'),
]

/**
 * Made before any test mocks localForms, so these are the real forms.
 */
const forms = { 'en-US': localForms('en-US'), de: localForms('de') }

// Each case has a column, the typed text and the expected filter, where undefined stands for a
// problem. On "moment", 3.4.2024 15:00 is first read as 2024-04-03 15:00, and a comparison then
// takes the missing ":00" from the sample's time. A search stays without it, so that it finds each
// second of that minute. On "total", 1.234,50 becomes =1234.5, since a number's text has no
// closing zero, while "price" keeps 1234.50.
describe.each<[keyof typeof forms, [column: string, typed: string, plain: string | undefined][]]>([
  [
    'en-US',
    [
      ['total', '>10,000', '>10000'],
      ['total', '<= 1,234.50', '<= 1234.50'],
      ['total', '!=0x1F', '!=0x1F'],
      ['total', '>1,00', undefined],
      ['total', '>abc', undefined],
      ['total', '=n/a', '=n/a'],
      ['total', '1,234', '1234'],
      ['total', '1,2', '1,2'],
      ['total', '=null', '=null'],
      ['day', '>=4/1/2024', '>=2024-04-01'],
      ['day', '>=2024-04', '>=2024-04'],
      ['day', '>=2024', '>=2024-01'],
      ['day', '2024', '2024'],
      ['instant', '>2024-04-03T09', '>2024-04-03T09'],
      ['instant', '=2024-04-03T09:00:00.12345Z', '=2024-04-03T09:00:00.12345Z'],
      ['day', '=04/01/24', undefined],
      // SQLite may hold such texts among its days.
      ['moment', '=04/01/24', '=04/01/24'],
      ['note', '>10,000', '>10,000'],
      ['note', '1,234', '1,234'],
      ['gone', '>10,000', '>10,000'],
    ],
  ],
  [
    'de',
    [
      ['total', '>2.000', '>2000'],
      ['total', '>2000,5', '>2000.5'],
      ['total', '299,95', '299.95'],
      ['day', '>=01.04.2024', '>=2024-04-01'],
      ['day', '<1.4.2024 12:00', '<2024-04-01 12:00'],
      ['moment', '>=3.4.2024 15:00', '>=2024-04-03 15:00:00'],
      ['moment', '>=3.4.2024', '>=2024-04-03'],
      ['moment', '3.4.2024 15:00', '2024-04-03 15:00'],
      ['instant', '>=3.4.2024 15:00', '>=2024-04-03T15:00:00.000Z'],
      ['instant', '=3.4.2024', '=2024-04-03T00:00:00.000Z'],
      ['instant', '3.4.2024 15:00', '2024-04-03T15:00'],
      ['total', '1.234,50', '=1234.5'],
      ['price', '1.234,50', '1234.50'],
      ['note', '3.4.2024', '3.4.2024'],
    ],
  ],
])('in %s', (locale, cases) => {
  test.each(cases)('on "%s", %s is %s', (id, value, plain) => {
    vi.mocked(localForms).mockReturnValue(forms[locale])
    // The only row holds a slashed date under "moment", which is why =04/01/24 passes there but is
    // a problem on "day".
    const { columnFilters, problems } = readColumnFilters([{ id, value }], columns, [{ moment: '5/6/23' }])
    expect(columnFilters).toEqual(plain === undefined ? [] : [{ id, value: plain }])
    // A filter is either passed on or reported, not both.
    expect(problems.has(id)).toBe(plain === undefined)
  })
})

test.each<[CellValue, boolean, string | undefined]>([
  [1234.5, true, '=1234,5'],
  ['1234.50', true, '=1234,50'],
  ['v1.2', true, '=v1.2'],
  ['1234.50', false, '=1234.50'],
  [null, true, 'is:null'],
])('in German, the filter for %j is typed %s', (value, isNumeric, typed) => {
  // Only decimal text in a numeric column gets the comma: v1.2 and the text column's 1234.50 keep
  // their point.
  vi.mocked(localForms).mockReturnValue(forms.de)
  expect(typedFilterFor(value, { isNumeric })).toBe(typed)
})
