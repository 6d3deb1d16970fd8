/*
 * Checks what a formula being typed refers to when letters, numbers or the corner are pointed at.
 * A press gives the drag, and each spot is then passed to `dragTo`, the pressed one included, as
 * the drag expects.
 */
import { beforeEach, expect, test } from 'vitest'
import { addTotalsRow } from '@/frontend/worksheets/actions/modeling'
import { openBlank, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { dragTo, pressAt } from './gridDrag'
import type { GridSpot } from './gridLayout'

beforeEach(() => startWorksheets())

const column = (col: number): GridSpot => ({ kind: 'column', col })
const row = (at: number): GridSpot => ({ kind: 'row', row: at })

// For the formula in B1, the part of column B above it is empty, so the part below is taken:
// B2:B3. Dragging from C back to B gives the range in sheet order, B1:C3.
test.each<[string, string, GridSpot[], string]>([
  ['a column from another one', 'C1', [column(1)], 'B1:B3'],
  ['two columns', 'E1', [column(2), column(1)], 'B1:C3'],
  ['the own column below the data', 'B6', [column(1)], 'B1:B3'],
  ['the own column above the data', 'B1', [column(1)], 'B2:B3'],
  ['a row', 'E5', [row(1)], 'A2:B2'],
  ['the own row', 'D2', [row(1)], 'A2:B2'],
  ['an empty column', 'D2', [column(5)], ''],
  ['the corner', 'D2', [{ kind: 'corner' }], ''],
])('a formula that is being typed takes %s', (_, cell, spots, reference) => {
  const sheet = openBlank({ A1: 'item', B1: 'price', A2: 'tea', B2: '3', A3: 'jam', B3: '4' })
  addTotalsRow(sheet.id)
  sheet.type(cell, '=SUM(')
  let drag = pressAt(sheet.id, spots[0]!, false)!
  for (const spot of spots) drag = dragTo(sheet.id, drag, spot)
  expect(sheet.scene().session.editing?.draftText).toBe(`=SUM(${reference}`)
})

// Column B has nothing below B3, yet must end at row 5 like its neighbours. The note in E9 must
// not lengthen them.
test('the columns of a list are as long, whatever stands above, beside and below it', () => {
  const sheet = openBlank({
    ...{ A1: 'May', A2: 'item', B2: 'debit', C2: 'credit' },
    ...{
      A3: 'tea',
      B3: '3',
      A4: 'jam',
      C4: '4',
      A5: 'tea',
      C5: '5',
      C6: '=SUM(C3:C5)',
      E2: 'notes',
      E9: 'ask Ann',
    },
  })
  const pointed = [column(0), column(1), column(2)].map((spot) => {
    // Typing anew resets the draft, so one column's reference does not run into the next.
    sheet.type('C6', '=SUM(')
    dragTo(sheet.id, pressAt(sheet.id, spot, false)!, spot)
    return sheet.scene().session.editing?.draftText
  })
  expect(pointed).toEqual(['=SUM(A1:A5', '=SUM(B1:B5', '=SUM(C1:C5'])
})
