/*
 * Checks that an extension is added unless the name already ends in it. Case counts, so
 * 'report.XLSX' is proposed as 'report.XLSX.xlsx'.
 */
import { expect, test } from 'vitest'
import { createTestPage } from '@/backend/createTestPage'

test.each([
  ['report', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.csv', 'csv', 'report.csv', 'CSV (Comma-Separated Values) (*.csv)'],
  ['report.XLSX', 'xlsx', 'report.XLSX.xlsx', 'Excel Workbook (*.xlsx)'],
] as const)('%s as %s is proposed as %s', async (name, format, defaultPath, filter) => {
  const { workbench, desktop } = createTestPage()
  desktop.choices.push(['/tmp/chosen'])
  expect(await workbench.export.pickSavePath(name, format)).toBe('/tmp/chosen')
  // The only choice was used up by the call before, so this one gives null.
  expect(await workbench.export.pickSavePath(name, format)).toBeNull()
  expect(desktop.calls[0]).toEqual([
    'pickSavePath',
    { title: 'Export results', defaultPath, filters: [{ name: filter, extensions: [format] }] },
  ])
})
