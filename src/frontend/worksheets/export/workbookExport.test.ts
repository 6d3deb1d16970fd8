/*
 * Checks the export helpers, from the proposed file name to the toast the user reads. The tests
 * that reach the back end hand its replies to startWorksheets, run a helper and then read the last
 * toast.
 */
import { expect, test } from 'vitest'
import { useToasts } from '@/frontend/ui/overlay/toast'
import { startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import type { WorksheetExportRequest } from '@/shared/worksheets/worksheetExport'
import {
  type ExportChoices,
  exportWorkbook,
  handleCopyForGoogleSheets,
  previewOf,
  proposedFilename,
} from './workbookExport'

const lastToast = () => useToasts.getState().at(-1)?.text

test.each([
  ['Q3 Revenue Model — Draft', 'Q3_Revenue_Model_2026-12-21.xlsx'],
  ['../€ ', 'Worksheet_2026-12-21.xlsx'],
])('the workbook "%s" is proposed as %s', (name, filename) => {
  // One minute before midnight in UTC. The name takes its day from toISOString, so the result is
  // the same in every time zone.
  expect(proposedFilename(name, 'xlsx', new Date('2026-12-21T23:59:00Z'))).toBe(filename)
})

test('the preview begins at the first populated cell and marks columns of formulas', () => {
  // The bounds are B2 to C9, so row 2 is the header and 9 - 2 = 7 rows lie below it. C2 is empty
  // and gives "Col 3". The formula in C9 is past the three rows shown but within the 15 that are
  // searched.
  expect(previewOf(sheetOf({ B2: 'Name', B3: 'Tea', C9: '=1' }))).toEqual({
    titles: ['Name', 'Col 3 (fx)'],
    rows: [
      ['Tea', '—'],
      ['—', '—'],
      ['—', '—'],
    ],
    rowCount: 7,
  })
})

test('an export tells the name of the file that was written, or why none was', async () => {
  const choices: ExportChoices = {
    target: 'apple_numbers',
    scope: 'all_sheets',
    opensFile: true,
    opensInNumbers: true,
    sanitizesCsv: true,
    showsDetails: false,
  }
  // Both opening choices are ticked, so goesToNumbers alone decides which of them reaches the
  // request.
  const run = (goesToNumbers: boolean) =>
    exportWorkbook(workbookOf(sheetOf({})), choices, { filename: 'Plan.xlsx', goesToNumbers })
  const requests: WorksheetExportRequest[] = []
  // Differs from the proposed Plan.xlsx, so the toast must take the name from the written path.
  const pickExportPath = () => '/home/final.xlsx'
  startWorksheets({
    pickExportPath,
    export: (_, request) => {
      requests.push(request)
      // Both runs are told that an app was opened, yet only the second toast may name Numbers.
      return {
        ok: true,
        filePath: request.outputPath,
        sheetCount: 1,
        rowCount: 0,
        formulaCount: 0,
        openedExternalApp: true,
      }
    },
  })
  expect([await run(false), lastToast()]).toEqual([true, 'Exported final.xlsx (1 sheet)'])
  expect([await run(true), lastToast()]).toEqual([true, 'Exported and opened final.xlsx in Apple Numbers'])
  expect(requests).toMatchObject([
    { openAfterExport: true, openInNumbers: false },
    { openAfterExport: false, openInNumbers: true },
  ])

  // The undefined toast below relies on startWorksheets dropping those of the earlier runs.
  startWorksheets({ pickExportPath: () => null })
  expect([await run(false), lastToast()]).toEqual([false, undefined])
  startWorksheets({ pickExportPath, export: () => ({ ok: false, error: 'The disk is full.' }) })
  expect([await run(false), lastToast()]).toEqual([false, 'The disk is full.'])
})

test('a refused copy is no success', async () => {
  startWorksheets({ copyClipboard: () => ({ ok: false, error: '' }) })
  await handleCopyForGoogleSheets(sheetOf({ A1: 1 }))
  expect(lastToast()).toBe('Failed to copy to clipboard')
})

test('a copy that holds only the first rows says so', async () => {
  startWorksheets({ copyClipboard: () => ({ ok: true }) })
  const detailOfCopy = async (lastCell: string) => {
    await handleCopyForGoogleSheets(sheetOf({ A1: 1, [lastCell]: 2 }))
    return useToasts.getState().at(-1)?.detail
  }
  // A copy holds up to 5,000 rows, so a value in row 5001 is the first to be left out.
  expect(await detailOfCopy('A5000')).toBe('')
  expect(await detailOfCopy('A5001')).toContain('more rows')
})
