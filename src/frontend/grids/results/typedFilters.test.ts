import { describe, expect, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { localForms } from '@/shared/localForms'
import { readColumnFilters, typedFilterFor } from './typedFilters'

vi.mock(import('@/shared/localForms'), { spy: true })

const columns = [
  { name: 'total', isNumeric: true, holdsDays: false },
  { name: 'day', isNumeric: false, holdsDays: true },
  { name: 'note', isNumeric: false, holdsDays: false },
]

const forms = { 'en-US': localForms('en-US'), de: localForms('de') }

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
      ['day', '=04/01/24', undefined],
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
    ],
  ],
])('in %s', (locale, cases) => {
  test.each(cases)('on "%s", %s is %s', (id, value, plain) => {
    vi.mocked(localForms).mockReturnValue(forms[locale])
    const { columnFilters, problems } = readColumnFilters([{ id, value }], columns)
    expect(columnFilters).toEqual(plain === undefined ? [] : [{ id, value: plain }])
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
  vi.mocked(localForms).mockReturnValue(forms.de)
  expect(typedFilterFor(value, { name: 'x', isNumeric, holdsDays: false })).toBe(typed)
})
