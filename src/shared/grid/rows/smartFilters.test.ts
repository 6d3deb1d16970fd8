import { describe, expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { filterTextForCell } from './filterTextForCell'
import { smartColumnFilterFn, smartGlobalFilterFn } from './smartFilters'

test.each<[string, CellValue[], CellValue[]]>([
  ['  ', [null, 'a'], []],
  [' IS:Null', [null], ['null', '']],
  ['=null', [null], ['null']],
  ['= null', ['NULL', 'null '], [null]],
  ['!NULL', ['', 0], [null]],
  ['is:notnull', ['', 0], [null]],
  ['>9', ['10', 10], ['9', 9, null]],
  ['>= 10', ['10', 10, '1e1'], [9]],
  ['>b', ['Banana', 'cherry'], ['apple', null]],
  ['=abc', ['ABC', ' abc '], ['abcd']],
  ['=1', [true, '1.0'], [false, '1a']],
  ['=true', [true], [false]],
  ['!=5', [4, 'five'], [5, null]],
  ['<>5', [4, 'five'], [5, null]],
  ['=9007199254740993', ['9007199254740993', '09007199254740993'], ['9007199254740992']],
  ['>=2024-03-01', ['2024-03-01', '2024-03-01T09:30:00.000Z'], ['2024-02-29']],
  ['=', ['a=b'], ['a', null]],
  ['nu', [null, 'Menu'], ['no']],
  ['1234.5', [1234.5], [12345]],
  ['1,234', ['1,234'], [1234]],
  ['"a":1', [{ a: 1 }], [{ a: 2 }]],
  ['ŁÓDŹ', ['Łódź'], ['Lodz']],
])('the filter "%s" finds %j, not %j', (text, found, others) => {
  const test = smartColumnFilterFn(text) ?? (() => true)
  expect(found.filter((value) => !test(value))).toEqual([])
  expect(others.filter(test)).toEqual([])
})

test('the search of the whole grid knows no operators', () => {
  const found = (text: string, value: CellValue) => smartGlobalFilterFn(text)?.(value)
  expect([found(' >5 ', 'a>5'), found('>5', 7), found('is:null', null), found('UL', null)]).toEqual([
    true,
    false,
    false,
    true,
  ])
})

describe('the filter made from a cell', () => {
  test.each<CellValue>([
    null,
    42,
    -1e-7,
    true,
    'ab   ',
    'null',
    ' NULL',
    '>5',
    '=x',
    '0x10',
    'a\nb',
    { a: ['b', 1] },
  ])('finds %j', (value) => {
    expect(smartColumnFilterFn(filterTextForCell(value) ?? '')?.(value)).toBe(true)
  })
  test('does not exist for blank text, which no filter can name', () => {
    expect(filterTextForCell(' ')).toBeUndefined()
  })
})
