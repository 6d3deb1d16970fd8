import { expect, test } from 'vitest'
import { describeRefresh } from './describeRefresh'

const DONE = { kind: 'refreshed', rowCount: 1200, truncated: false, removedColumns: [] } as const

test('a refresh tells what the source no longer has, and calls it no plain success', () => {
  expect(describeRefresh({ ...DONE, removedColumns: [] })).toEqual({
    text: 'Refreshed snapshot (1,200 rows) — formulas recalculated',
    tone: 'success',
  })
  const goneRows = { count: 1, sheetName: 'Gone from stock' }
  const { text, tone } = describeRefresh({ ...DONE, removedColumns: ['qty', 'size'], goneRows })
  expect([tone, ...text.split('\n').slice(1)]).toEqual([
    'info',
    'The columns "qty", "size" are gone at the source: their last values stay.',
    '1 row with notes, or read by formulas, is gone at the source and kept on the sheet "Gone from stock".',
  ])
})
