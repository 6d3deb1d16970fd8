/*
 * Checks that exporting a worksheet leaves exactly one message, whether the stored worksheet
 * opens, comes back without content or fails to be read. Each case supplies its own `open`, and
 * `openForExport` then runs against the test workbench.
 */
import { expect, test } from 'vitest'
import { startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { splitWorkbook } from '@/shared/worksheets/workbookPieces'
import { buildWorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { openForExport } from './itemActions'

const stored = toWorkbookDocument(workbookOf(sheetOf({})))

test.each([
  ['is read', () => [...splitWorkbook(stored)], 'Opened worksheet — use Export in the worksheet toolbar'],
  ['is damaged', () => [], 'Could not open worksheet "Plan"'],
  [
    'cannot be asked for',
    () => {
      // The text of the thrown error is itself the message that the user is expected to see.
      throw new Error('Disk gone')
    },
    'Disk gone',
  ],
])('"Export" tells the truth about a worksheet that %s', async (_, open, message) => {
  startWorkbench()
  startWorksheets({ open, findUnsavedEdits: () => null })
  const worksheet = buildWorksheetSummary(stored)
  await openForExport({ kind: 'worksheet', worksheet, itemKey: stored.id, rowKey: stored.id })
  // Comparing the whole list also catches a success hint that is shown on top of the failure
  // message.
  expect(toastTexts()).toEqual([message])
})
