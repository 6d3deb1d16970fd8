/*
 * Checks when a text whose cell lies left of the visible columns is drawn ahead of them, judged by
 * the first column that findDrawn returns.
 */
import { expect, test } from 'vitest'
import type { CellRow } from '@/shared/worksheets/cellRows'
import type { WorksheetCell } from '@/shared/worksheets/worksheetCell'
import { placeSheetColumns } from './gridLayout'
import { findDrawn } from './textRuns'

const columns = placeSheetColumns(6, { 0: 100, 1: 100, 2: 100, 3: 100, 4: 100, 5: 100 })
const text = (length: number): WorksheetCell => ({ value: { kind: 'string', value: 'x'.repeat(length) } })
const figure: WorksheetCell = { value: { kind: 'number', value: 1e15 } }
const filled: WorksheetCell = { format: { fillToken: 'mint' } }

// Fifty characters are estimated at 50 × 12 + 16 = 616 px, more than the 200 px hidden between B
// and D, while ten need only 136 px. In the last case A and two empty cells allow 300 px, exactly
// what is hidden, and that isn't enough: the text has to reach further.
test.each<[string, CellRow, { index: number; width: number }]>([
  ['runs on into sight', [undefined, text(50)], { index: 1, width: 200 }],
  ['is too short for that', [undefined, text(10)], { index: 3, width: 100 }],
  ['meets another cell', [text(50), figure], { index: 3, width: 100 }],
  ['meets a filled cell', [text(50), undefined, filled], { index: 3, width: 100 }],
  ['meets one in sight', [text(50), undefined, undefined, figure], { index: 3, width: 100 }],
])('with the columns from D in sight, a text before them that %s', (_, cells, first) =>
  expect(findDrawn(cells, columns, 3, 5)[0]).toMatchObject(first),
)
