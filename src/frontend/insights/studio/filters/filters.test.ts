import { expect, test, vi } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import { classifyFields } from '@/shared/insights/recognition/classifyFields'
import { listDistinctValues } from './distinctValues'
import { createFilter, summarizeFilter } from './filterRecords'

/** The window writes numbers as in German. */
vi.mock(import('@/shared/localForms'), async (load) => {
  const { localForms, ...rest } = await load()
  return { ...rest, localForms: () => localForms('de') }
})

test('a new filter has no ends: rows that come tomorrow pass it, too', () => {
  const rows = [{ amount: 12.5, day: '2024-07-01', region: 'East' }]
  const columns = ['amount', 'day', 'region'].map((name) => ({ name, dataType: '' }))
  const filters = classifyFields(columns, rows).map((field) => createFilter(field))
  expect(filters.map(summarizeFilter)).toEqual(['… – …', '… – …', 'All'])
  expect(filterRows([{ amount: 900, day: '2031-01-01', region: 'West' }], filters)).toHaveLength(1)
})

test.each<[Partial<InsightFilter>, string]>([
  [{ values: ['East', 'West'] }, 'East, West'],
  [{ values: ['East', 'West', 'North'] }, 'East, +2'],
  [{ operator: 'between', min: 0, max: '' }, '0 – …'],
  [{ operator: 'gte', min: 1.125 }, '≥ 1,125'],
  [{ operator: 'neq', values: ['Cancelled'] }, '≠ Cancelled'],
])('%j reads "%s"', (filter, summary) => {
  expect(summarizeFilter({ id: '', field: '', enabled: true, operator: 'in', ...filter })).toBe(summary)
})

test.each<[CellValue[], DateBucket, string]>([
  [['2024-11-02', null, '2023-02-01'], 'quarter', 'QTR1 QTR4 (Blank)'],
  [['2023-02-01', '', '2024-11-02'], 'year', '2024 2023 (Blank)'],
  [[10, 9, 100, -1, 'n/a'], 'raw', '-1 9 10 100 n/a'],
  [['01.2024', '12.2023', '07.2023'], 'raw', '07.2023 12.2023 01.2024'],
  [['A10', 'constructor', 'A2', 'constructor'], 'raw', 'constructor A2 A10'],
])('%j by %s are listed as %s', (values, dateBucket, keys) => {
  const rows = values.map((value) => ({ value }))
  expect(
    listDistinctValues(rows, 'value', dateBucket)
      .map(({ key }) => key)
      .join(' '),
  ).toBe(keys)
})
