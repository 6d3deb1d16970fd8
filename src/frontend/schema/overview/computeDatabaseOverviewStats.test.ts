import { expect, test } from 'vitest'
import { catalogOf, tableOf } from '@/frontend/state/testing/testWorkbench'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { computeDatabaseOverviewStats } from './computeDatabaseOverviewStats'

const tables: CatalogTable[] = [
  tableOf('unknown'),
  { ...tableOf('empty'), rowCountEstimate: 0 },
  { ...tableOf('half'), rowCountEstimate: 50 },
  { ...tableOf('full'), rowCountEstimate: 100, storageSizeBytes: 1536 },
]

test('the largest tables come first, those of unknown size last', () => {
  const { largestTables, totalEstimatedRows } = computeDatabaseOverviewStats({ ...catalogOf('a'), tables })
  expect(largestTables.map(({ table, rows, ratio }) => [table.name, rows, ratio])).toEqual([
    ['full', 100, 1],
    ['half', 50, 0.5],
    ['empty', 0, 0.04],
    ['unknown', null, 0.04],
  ])
  expect(totalEstimatedRows).toBe(150)
})

test.each([
  ['views and routines', { tables, views: [tableOf('v')] }, 'Programmability', '1', '1 view'],
  ['else the size', { tables }, 'Storage', '1.5 KB', 'Estimated footprint'],
  ['else the indexes', { tables: [] }, 'Indexes', '0', 'Defined indexes'],
])('the fourth figure tells of %s', (_, part, label, value, subLabel) => {
  const { fourthKpi } = computeDatabaseOverviewStats({ ...catalogOf('a'), ...part })
  expect(fourthKpi).toEqual({ label, value, subLabel })
})
