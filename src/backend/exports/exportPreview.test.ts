/*
 * Pins the arithmetic of the size estimate and the look of the preview text in each format.
 * Expected sizes are written as sums, so that a changed constant shows up in its own term.
 */
import { expect, test } from 'vitest'
import type { RowValues } from '@/shared/data/cellValue'
import { getExportPreview } from './exportPreview'

const columns = ['a', 'b'].map((name) => ({ name, dataType: 'TEXT' }))
const preview = (format: 'csv' | 'json' | 'sql' | 'xlsx', rows: RowValues[], totalRowCount: number) =>
  getExportPreview({ rows, columns, format, totalRowCount, filename: 'f' })

// With two columns, CSV takes 5 bytes for 'a,b' and its line end, then 2 × 12 for each of ten
// rows.
test.each([
  ['csv', 5 + 24 * 10],
  ['json', 4 + 48 * 10],
  ['sql', 56 * 10],
  ['xlsx', 4600 + 28 * 10 * 0.45],
] as const)('without rows the size of a %s file is guessed from the columns', (format, bytes) => {
  expect(preview(format, [], 10).estimatedBytes).toBe(bytes)
})

// The lines are '1,é' and so on, 4 bytes each because é takes two, and two line ends join them: 16
// bytes for three rows. The total of 2 is below the four rows given, so four are counted.
test('the first three rows stand for all', () => {
  const rows = [1, 2, 3, 4].map((a) => ({ a, b: 'é' }))
  expect(preview('csv', rows, 2)).toEqual({
    filename: 'f',
    rowCount: 4,
    columnCount: 2,
    estimatedBytes: Math.round(5 + (16 / 3) * 4),
    previewRows: rows.slice(0, 3),
    previewText: 'a,b\n1,é\n2,é\n3,é',
  })
  expect(preview('sql', rows, 4).previewText.split('\n')[2]).toBe(
    `INSERT INTO "ExportedData" ("a", "b") VALUES (3, 'é');`,
  )
  expect(JSON.parse(preview('json', rows, 4).previewText)).toEqual(rows.slice(0, 3))
})
