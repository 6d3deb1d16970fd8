import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { filterRows } from './filterRows'
import { matchesFilter } from './matchesFilter'
import { findFilterProblem, readTexts } from './readTexts'

const filter = (rest: Partial<InsightFilter>): InsightFilter => ({
  id: 'f',
  field: 'cell',
  operator: 'in',
  enabled: true,
  ...rest,
})

test.each<[Partial<InsightFilter>, CellValue[], CellValue[]]>([
  [{ values: ['(Blank)', 'East'] }, [null, '', 'East', 'West'], [null, '', 'East']],
  [{ values: [] }, [null, 'East'], [null, 'East']],
  [{ values: [1, 2] }, ['1', '2.0', 3, null], ['1', '2.0']],
  [{ operator: 'not_in', values: ['(Blank)'] }, [null, 'East'], ['East']],
  [{ operator: 'eq', values: [5] }, ['5.0', 5, '6', null], ['5.0', 5]],
  [{ operator: 'eq', min: 5 }, [5, 6], [5]],
  [{ operator: 'eq' }, [5, null], [5, null]],
  [{ operator: 'neq', values: ['East'] }, ['East', 'West', null], ['West', null]],
  [{ operator: 'gt' }, [5, null], []],
  [{ operator: 'gt', min: 5 }, [5, '6', 'x', null], ['6', 'x']],
  [{ operator: 'gte', values: [5] }, [4, 5], [5]],
  [{ operator: 'lt', max: '2024-03-31' }, ['2024-03-30', '2024-03-31'], ['2024-03-30']],
  [{ operator: 'between' }, [5, null], [5, null]],
  [{ operator: 'between', max: 9 }, [5, null], [5]],
  [{ operator: 'between', min: 2, max: 4 }, [1, 2, 4, 5, null], [2, 4]],
  [{ operator: 'contains', values: ['OR'] }, ['North', 'East', null], ['North']],
  [{ operator: 'contains', values: [''] }, ['North', null], ['North', null]],
  [{ operator: 'is_null' }, ['', null, ' '], ['', null]],
  [{ operator: 'is_not_null' }, ['', null, ' '], [' ']],
  // As earlier versions showed and stored a day.
  [{ values: ['2024-06-01T00:00:00.000Z'] }, ['2024-06-01', '2024-06-02'], ['2024-06-01']],
  [{ dateBucket: 'year', values: ['2024'] }, ['2024-06-01', '2023-06-01'], ['2024-06-01']],
])('%j of %j', (rest, cells, kept) => {
  expect(cells.filter((cell) => matchesFilter(cell, filter(rest)))).toEqual(kept)
})

const LAST_DAY = ['2024-03-31', '2024-03-31T10:00:00.000Z', '2024-03-31T23:59:59.999Z']

test.each<Partial<InsightFilter>>([
  { operator: 'between', min: '2024-01-01', max: '2024-03-31' },
  { operator: 'lte', max: '2024-03-31' },
])('a day as the upper bound is included to its end: %j', (rest) => {
  const cells = [...LAST_DAY, '2024-04-01', '2024-04-01T00:00:00.000Z']
  expect(cells.filter((cell) => matchesFilter(cell, filter(rest)))).toEqual(LAST_DAY)
})

test('an upper bound with a time is that instant', () => {
  const rest = { operator: 'lte', max: '2024-03-31T10:00:00Z' } as const
  expect(LAST_DAY.map((cell) => matchesFilter(cell, filter(rest)))).toEqual([true, true, false])
})

const rows = [
  { Region: 'East', day: '2023-03-01', amount: 1 },
  { Region: 'West', day: '2024-03-09', amount: 2 },
  { Region: null, day: '2024-04-01', amount: 3 },
]

test.each<[Partial<InsightFilter>, problem: string | undefined, kept: number]>([
  [{ operator: 'gte', min: '04/03/2024' }, '"04/03/2024" can be two days (filter on "day")', 0],
  [{ operator: 'between', min: '09/03/2024', max: '31/03/2024' }, undefined, 1],
  [{ operator: 'gte', min: '04/04/2024' }, undefined, 0],
  [{ operator: 'gte', min: '04/03/2024', enabled: false }, undefined, 3],
])('a filter of true dates by a day as people write it: %j', (rest, problem, kept) => {
  const filters = [filter({ field: 'day', ...rest })]
  expect(findFilterProblem(rows, filters)).toBe(problem)
  expect(filterRows(rows, filters)).toHaveLength(kept)
})

test('a text of the column itself is no unclear day', () => {
  const mixed = [{ day: '2024-03-01' }, { day: '05/03/2024' }]
  expect(filterRows(mixed, [filter({ field: 'day', values: ['05/03/2024'] })])).toEqual([mixed[1]])
})

test('a word below the days of a text file leaves them days, and its other texts stay', () => {
  const rows = ['05.03.2024', '13.03.2024', '14.03.2024', '15.03.2024', 'Mean'].map((day) => ({
    day,
    code: '7',
  }))
  const columns = ['day', 'code'].map((name) => ({ name, dataType: 'VARCHAR', nullable: true, isText: true }))
  const read = readTexts({ columns, rows, rowCount: 5, truncated: false })
  expect([read[0], read[4]]).toEqual([
    { day: '2024-03-05', code: '7' },
    { day: 'Mean', code: '7' },
  ])
})

test('without an active filter the very same list comes back', () => {
  expect(filterRows(rows, [filter({ enabled: false, values: ['x'] })])).toBe(rows)
})

test('columns may be called like members of every object', () => {
  const odd = [JSON.parse('{"__proto__": "a", "x": 1}'), JSON.parse('{"__proto__": "b", "x": 2}')]
  expect(filterRows(odd, [filter({ field: '__proto__', values: ['b'] })])).toEqual([odd[1]])
  expect(filterRows(rows, [filter({ field: 'constructor', operator: 'is_null' })])).toEqual(rows)
})
