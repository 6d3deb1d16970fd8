/*
 * Checks the names and totals of a pivot's export, from raw rows through the real matrix to the
 * finished table.
 */
import { expect, test } from 'vitest'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import { buildPivotExport } from './pivotExport'

const y = [{ field: 'sales' }]

test('a column that is named like the labels or the total overwrites neither', () => {
  // The sales are 1, 10 and 100, so each figure below shows which kind it came from, and 111 can
  // only be the row total.
  const rows = ['region', 'Row Total', '__proto__'].map((kind, index) => ({
    region: 'East',
    kind,
    sales: 10 ** index,
  }))
  const matrix = buildPivotMatrix(rows, { x: { field: 'region' }, color: { field: 'kind' }, y })
  expect(JSON.stringify(buildPivotExport(matrix, matrix.rows, false).rows)).toBe(
    '[{"region":"East","__proto__":100,"region_2":1,"Row Total_2":10,"Row Total":111}]',
  )
})

test('subtotals and the grand total say what they are, without noise, and a single column has no row total', () => {
  // In floating point 0.1 + 0.2 gives 0.30000000000000004; the table must say 0.3.
  const rows = [0.1, 0.2].map((sales) => ({ region: 'East', city: 'York', sales }))
  const matrix = buildPivotMatrix(rows, { pivotRows: [{ field: 'region' }, { field: 'city' }], y })
  expect(buildPivotExport(matrix, matrix.rows, true).rows.map(Object.values)).toEqual([
    ['East (Subtotal)', 0.3],
    ['East / York', 0.3],
    ['Grand Total', 0.3],
  ])
})
