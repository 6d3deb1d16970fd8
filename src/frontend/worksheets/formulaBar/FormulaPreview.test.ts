/*
 * Checks that the hint names a range to write instead of whole columns, and stays away when the
 * formula has another error or none.
 */
import { beforeEach, expect, test } from 'vitest'
import { addTotalsRow } from '@/frontend/worksheets/actions/modeling'
import { openOrders, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { explainWholeColumns } from './FormulaPreview'

beforeEach(() => startWorksheets())

test.each([
  ['=SUM(B:B)', 'B1:B4'],
  ['=SUMIFS(Orders!$A:B,A1,1)', 'Orders!A1:B4'],
  ['=B:B', 'B1:B4'],
  ['=SUM(B1:B2', undefined],
  ['="a:b"+', undefined],
  ['=SUM(A1)', undefined],
])('for %s the hint names the range %s', (formula, range) => {
  const { id, scene } = openOrders(3)
  // The hint must leave this row out, so the expected ranges end at row 4, above it.
  addTotalsRow(id)
  const hint = explainWholeColumns(formula, scene())
  expect(hint).toBe(range && `Formulas don't read whole columns. Write ${range} instead.`)
})
