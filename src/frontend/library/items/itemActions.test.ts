import { expect, test } from 'vitest'
import { startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { buildWorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import { openForExport } from './itemActions'

const stored = toWorkbookDocument(workbookOf(sheetOf({})))

test.each([
  ['is read', () => stored, 'Opened worksheet — use Export in the worksheet toolbar'],
  ['is damaged', () => null, 'Could not open worksheet "Plan"'],
  ['cannot be asked for', () => Promise.reject(new Error('Disk gone')), 'Disk gone'],
])('"Export" tells the truth about a worksheet that %s', async (_, get, message) => {
  startWorkbench()
  startWorksheets({ get })
  const worksheet = buildWorksheetSummary(stored)
  await openForExport({ kind: 'worksheet', worksheet, itemKey: stored.id, rowKey: stored.id })
  expect(toastTexts()).toEqual([message])
})
