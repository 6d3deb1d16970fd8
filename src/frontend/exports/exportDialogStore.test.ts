/*
 * Tests the export dialog's store against a fake back end: default names, the preview, the export
 * itself, and the toasts that follow. startDialog wires up the answers and opens the dialog, then
 * a test changes choices through the store and checks the requests sent or the state left behind.
 * Replies held back on purpose cover answers that arrive after the dialog or its choices have
 * changed. Formatting of sizes and the search for unexported columns are tested directly.
 */
import { expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { createLateReply, startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { formatByteEstimate } from '@/shared/counts'
import type { RowValues } from '@/shared/data/cellValue'
import type {
  ResultsExportPreview,
  ResultsExportPreviewRequest,
  ResultsExportRequest,
  ResultsExportResult,
} from '@/shared/exports/resultsExport'
import { defaultExportNames, useExportDialog } from './exportDialogStore'
import { findUnexportedColumns } from './exportGaps'

/**
 * This is the getter, not a snapshot: call it again after each change or await to see the current
 * state.
 */
const dialog = useExportDialog.getState

/**
 * Four loaded rows against a total of 1,234 let a test tell from the row count which scope a
 * preview was made for.
 */
const orders = {
  connectionId: 'a',
  tableName: 'Orders',
  sql: 'SELECT * FROM Orders',
  columns: [{ name: 'id', dataType: 'int' }],
  rows: [1, 2, 3, 4].map((id) => ({ id })),
  totalRowCount: 1234,
}

/**
 * Echoes the requested total as the row count, so the preview reveals what was asked for.
 */
const previewOf = ({ filename, totalRowCount }: ResultsExportPreviewRequest): ResultsExportPreview => ({
  filename,
  rowCount: totalRowCount,
  columnCount: 1,
  estimatedBytes: 10,
  previewRows: [],
  previewText: '',
})

const written = ({ filePath }: ResultsExportRequest): ResultsExportResult => ({
  ok: true,
  filePath,
  rowsExported: 1234,
  bytesWritten: 1,
})

const startDialog = ({
  path = '/out/orders.csv',
  run = written,
  preview = previewOf,
}: {
  path?: string | null
  run?: (request: ResultsExportRequest) => ResultsExportResult | Promise<ResultsExportResult>
  preview?: (request: ResultsExportPreviewRequest) => ResultsExportPreview | Promise<ResultsExportPreview>
} = {}) => {
  // The order counts: the answers are in place and the dialog store is reset before the dialog
  // opens. The store is shared by all tests in this module, and a reset after opening would wipe
  // what opening had set.
  const workbench = startWorkbench()
  const requests = new RequestTable()
  const runs = vi.fn(run)
  requests.handle('export', { preview, pickSavePath: () => path, run: runs })
  answerPageWith(requests)
  useExportDialog.setState(useExportDialog.getInitialState())
  workbench().openExportModal(orders)
  return { workbench, runs }
}

test.each([
  ['dbo.Order Details', 'dbo_Order_Details_Export', 'dbo_Order_Details_2026-03-01.csv'],
  [undefined, 'query_result_Export', 'query_result_2026-03-01.csv'],
  [
    'A_name_of_more_than_24_characters',
    'A_name_of_more_than_24_c_Export',
    /^A_name_of_more_than_24_characters_/,
  ],
])('%s names the sheet and the file', (tableName, sheetName, filename) => {
  // At 23:30 UTC it is already 2 March in zones an hour or more ahead, so there the expected name
  // holds only if the date is taken in UTC. The sheet name keeps 24 characters of the table name;
  // with "_Export" that makes 31, the most Excel allows. The file name isn't cut.
  const names = defaultExportNames(tableName, 'csv', new Date('2026-03-01T23:30:00Z'))
  expect(names).toEqual({ sheetName, filename: expect.stringMatching(filename) })
})

// Units step by 1,024: 1,536 / 1,024 gives 1.5 KB.
test.each([
  [0, '~0 B'],
  [1536, '~1.5 KB'],
  [5_242_880, '~5.0 MB'],
])('%i bytes are %s', (bytes, text) => {
  expect(formatByteEstimate(bytes)).toBe(text)
})

test('the rows are exported from their own connection, whichever is open by then', async () => {
  const { workbench, runs } = startDialog()
  // Opening again with another connection replaces the first one, and the request must carry
  // "old".
  workbench().openExportModal({ ...orders, connectionId: 'old' })
  dialog().selectFormat('csv')
  dialog().change({ scope: 'full_query', filename: 'mine.csv' })
  await dialog().handleExport()
  expect(runs.mock.lastCall?.[0]).toMatchObject({
    connectionId: 'old',
    sql: orders.sql,
    format: 'csv',
    scope: 'full_query',
    filePath: '/out/orders.csv',
  })
  expect(toastTexts()).toEqual([`Exported ${(1234).toLocaleString()} rows to orders.csv`])
  expect(workbench().exportModal.open).toBe(false)

  // Format and scope outlast the closed dialog, but the typed "mine.csv" gives way to a name made
  // from the table.
  workbench().openExportModal(orders)
  expect(dialog()).toMatchObject({ format: 'csv', scope: 'full_query' })
  expect(dialog().filename).toMatch(/^Orders_.*csv$/)
})

test('a file that lacks rows is promised and told as it is', async () => {
  const { workbench } = startDialog({
    run: ({ filePath }) => ({
      ok: true,
      filePath,
      rowsExported: 1_000_000,
      bytesWritten: 1,
      isIncomplete: true,
    }),
  })
  workbench().openExportModal({ ...orders, totalRowCount: 1_100_000 })
  dialog().change({ scope: 'full_query' })
  // The fake back end would echo 1,100,000, so a count of 1,000,000 shows that the cap is applied
  // before the preview reaches the store.
  await vi.waitFor(() => expect(dialog().preview?.rowCount).toBe(1_000_000))
  await dialog().handleExport()
  expect(toastTexts()).toEqual([expect.stringContaining('rows to orders.csv, which is incomplete')])
})

test('binary columns are known by their values, and by their type where more rows follow', () => {
  // The photo column is declared as TEXT and is found by its blob placeholder. The scan column has
  // no value in either row, so its type counts only when more rows follow. The note "<b>" must not
  // pass for a placeholder.
  const columns = Object.entries({ photo: 'TEXT', scan: 'bytea', note: 'text' }).map(([name, dataType]) => ({
    name,
    dataType,
  }))
  const rows: RowValues[] = [{ photo: null, scan: null, note: '<b>' }, { photo: '<BLOB 4 bytes>' }]
  expect(findUnexportedColumns(columns, rows, false)).toEqual(['photo'])
  expect(findUnexportedColumns(columns, rows, true)).toEqual(['photo', 'scan'])
})

const failed = { ok: false, filePath: '', rowsExported: 0, bytesWritten: 0 } as const

// Choosing no path is a cancel and gives no toast, while an empty error text falls back to "Export
// failed".
test.each<[string, Parameters<typeof startDialog>[0], string[]]>([
  ['no path chosen', { path: null }, []],
  ['a refused file', { run: () => ({ ...failed, error: 'Disk full' }) }, ['Disk full']],
  ['a failure without a text', { run: () => ({ ...failed, error: '' }) }, ['Export failed']],
  ['a lost request', { run: () => Promise.reject(new Error('Gone')) }, ['Gone']],
])('%s leaves the dialog open for another try', async (_, answers, toasts) => {
  const { workbench } = startDialog(answers)
  await dialog().handleExport()
  expect(toastTexts()).toEqual(toasts)
  expect(workbench().exportModal.open).toBe(true)
  expect(dialog().exporting).toBe(false)
})

test('an export that ends after its dialog was closed leaves the next one open', async () => {
  const late = createLateReply<ResultsExportResult>()
  const { workbench, runs } = startDialog({ run: () => late.reply })
  const exporting = dialog().handleExport()
  // Closing must wait until the export request has gone out; otherwise the test wouldn't cover an
  // export already under way.
  await vi.waitFor(() => expect(runs).toHaveBeenCalled())
  workbench().closeExportModal()
  workbench().openExportModal({ ...orders, tableName: 'Customers' })
  // The finished export still gets its toast, but must not close the dialog that was opened for
  // Customers in the meantime.
  late.arrive({ ok: true, filePath: '', rowsExported: 4, bytesWritten: 1 })
  await exporting
  expect(toastTexts()).toHaveLength(1)
  expect(workbench().exportModal).toMatchObject({ open: true, tableName: 'Customers' })
})

test('only the preview of the latest choices is shown', async () => {
  // The preview for the 4 loaded rows is held back, while the later one for 1,234 rows is answered
  // at once.
  const first = createLateReply<ResultsExportPreview>()
  const preview = (request: ResultsExportPreviewRequest) =>
    request.totalRowCount === 4 ? first.reply : previewOf(request)
  startDialog({ preview })
  dialog().change({ scope: 'full_query' })
  await vi.waitFor(() => expect(dialog().preview?.rowCount).toBe(1234))
  first.arrive({ ...previewOf({ ...orders, format: 'csv', filename: '' }), rowCount: 4 })
  await first.reply
  // A timer runs after the pending promise callbacks, so a late answer has had its chance to
  // overwrite the preview before the check.
  await new Promise((resolve) => setTimeout(resolve))
  expect(dialog().preview?.rowCount).toBe(1234)
})
