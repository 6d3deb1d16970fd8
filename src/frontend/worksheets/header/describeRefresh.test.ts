/*
 * Pins the exact wording and tone of the message after a refresh, from a plain success to one with
 * several losses.
 */
import { expect, test } from 'vitest'
import { describeRefresh } from './describeRefresh'

/**
 * A refresh that lost nothing. Each case spreads it and overrides just what it is about.
 */
const DONE = {
  kind: 'refreshed',
  rowCount: 1200,
  truncated: false,
  removedColumns: [],
  restoredCells: 0,
  leftBehind: [],
  uncertain: [],
  unread: null,
} as const

test('a refresh tells what it could not update or move along, and calls it no plain success', () => {
  expect(describeRefresh({ ...DONE, removedColumns: [] })).toEqual({
    text: 'Refreshed snapshot (1,200 rows) — formulas recalculated',
    tone: 'success',
  })
  // The text about unread sources takes the place of the success line, and is enough to turn the
  // tone to info without any losses.
  const unread = '1 source could not be refreshed. Earlier rows stay.\nareas: File not found'
  expect(describeRefresh({ ...DONE, removedColumns: [], unread })).toEqual({ text: unread, tone: 'info' })
  const goneRows = { count: 1, sheetName: 'Gone from stock' }
  const { text, tone } = describeRefresh({
    ...DONE,
    removedColumns: ['qty', 'size'],
    restoredCells: 2,
    goneRows,
    leftBehind: [6, 8],
    uncertain: [3],
  })
  // The first line is cut off here, as the cases above cover it. Column indexes count from 0, so 6
  // and 8 read as G and I, and 3 as D.
  expect([tone, ...text.split('\n').slice(1)]).toEqual([
    'info',
    "2 cells changed here show the source's value again. Undo brings the changes back.",
    'The columns "qty", "size" are gone at the source: their last values stay.',
    '1 row that notes or formulas need was not found again at the source. The sheet "Gone from stock" keeps it until it returns.',
    'Rows have moved. What was typed beyond a blank column (G, I) stayed where it was.',
    'Rows are new or have moved: formulas in D may be missing or read the wrong cells.',
  ])
})
