/*
 * Checks column widths with `estimateTextPx`, whose fixed width per character makes every result
 * computable by hand. Single columns go through `estimate`, which builds the rows for them. The
 * other tests show how the choice of sampled rows affects the opening width and the fitted one.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import {
  buildSampleIndices,
  estimateAutoColumnWidths,
  type MeasuredColumn,
  measureColumnAutoFitWidth,
} from './estimateColumnWidth'
import { estimateTextPx } from './measureText'

const options = { measureText: estimateTextPx }

const estimate = (column: MeasuredColumn, values: CellValue[]) =>
  estimateAutoColumnWidths(
    [column],
    values.map((value) => ({ [column.name]: value })),
    options,
  ).get(column.name)

// The header `amount` takes 6 * 6.45 = 38.7, rounded up to 39, and 40 of padding make 79. The 500
// letters are cut to 120, which take 738, and are then held to 420.
test.each<[string, MeasuredColumn, CellValue[], number]>([
  ['its header', { name: 'amount' }, [], 79],
  ['the least width', { name: 'x' }, ['a'], 64],
  ['a pill', { name: 'ok' }, [true, false], 71],
  ['the text of a missing value', { name: 'x' }, [null], 64],
  ['a grouped number', { name: 'x', dataType: 'bigint' }, [1234567890123], 147],
  ['a number as text', { name: 'x', dataType: 'numeric' }, ['1234567.5'], 104],
  ['a raw key', { name: 'x', isPrimaryKey: true }, [1234567890], 96],
  ['a status pill', { name: 'order_state' }, ['In Progress'], 111],
  ['the first line of a text', { name: 'x' }, [`${'a'.repeat(20)}\n${'b'.repeat(90)}`], 147],
  ['the most it may have', { name: 'x' }, ['a'.repeat(500)], 420],
])('a column has room for %s', (_, column, values, width) => {
  expect(estimate(column, values)).toBe(width)
})

test('fitting a column to its contents measures more and allows more', () => {
  // Row 161 lies between two samples of the opening estimate: 150 rows from the start, then every
  // fifth, so 160 and 165. Fitting samples up to 500 rows and so reads all 400; the long text
  // needs over 738 and is held to 640.
  const rows = Array.from({ length: 400 }, (_, index) => ({ x: index === 161 ? 'a'.repeat(120) : 'a' }))
  expect(estimateAutoColumnWidths([{ name: 'x' }], rows, options).get('x')).toBe(64)
  expect(measureColumnAutoFitWidth({ name: 'x' }, rows, options)).toBe(640)
})

test('a sample is dense at the start and spread over the rest', () => {
  expect(buildSampleIndices(3, 200)).toEqual([0, 1, 2])
  // 150 rows come from the start and 50 from the other 850, in steps of 17. The last is 150 + 49 *
  // 17 = 983.
  const sample = buildSampleIndices(1000, 200)
  expect([sample.length, ...sample.slice(148, 153), sample.at(-1)]).toEqual([
    200, 148, 149, 150, 167, 184, 983,
  ])
})
