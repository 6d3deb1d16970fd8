/*
 * Checks the table export against a workbench with stubbed previews, by looking at the export
 * dialog's state and the toasts. Some replies are held back until the test lets them arrive, which
 * is how a change of connection or a second export gets in between request and answer.
 */
import { expect, test } from 'vitest'
import { createLateReply, startWorkbench, tableOf, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { openLayer } from '@/frontend/ui/overlay/layers'
import type { QueryResult } from '@/shared/data/queryResult'
import { handleExportTable } from './tableActions'

/**
 * A preview without error or rows; each test overrides what it is about.
 */
const previewOf = (more: Partial<QueryResult>): QueryResult => ({
  queryId: '',
  connectionId: 'a',
  sql: 'SELECT * FROM Orders LIMIT 5001',
  dialect: 'sqlite',
  resultSets: [],
  executionTimeMs: 1,
  executedAt: '',
  ...more,
})

test('a table that could not be read is not called empty', async () => {
  // The reply has an error and no result sets, so it would pass for an empty table if the missing
  // rows were looked at first.
  const workbench = startWorkbench({
    schema: { previewTable: () => previewOf({ error: 'no such table: Orders' }) },
  })
  await workbench().connectToProfile('a')
  await handleExportTable(tableOf('Orders'))
  expect(toastTexts()).toContain('no such table: Orders')
  expect(workbench().exportModal.open).toBe(false)
})

test('the first rows go into the export dialog, unless another connection is open by then', async () => {
  const rows = { columns: [], rows: [], rowCount: 2 }
  const late = createLateReply<QueryResult>()
  const workbench = startWorkbench({ schema: { previewTable: () => late.reply } })
  await workbench().connectToProfile('a')
  // Not awaited: the request made under `a` has to be still pending when `b` is opened.
  const first = handleExportTable(tableOf('Orders'))
  await workbench().connectToProfile('b')
  late.arrive(previewOf({ resultSets: [rows] }))
  await first
  expect(workbench().exportModal.open).toBe(false)

  // The late reply has arrived by now, so the same rows come at once, this time under `b`. The
  // catalog's 7000 beats the 2 rows loaded, and the SQL is built anew instead of taking the
  // preview's limited statement.
  await handleExportTable({ ...tableOf('Orders'), rowCountEstimate: 7000 })
  expect(workbench().exportModal).toMatchObject({
    open: true,
    connectionId: 'b',
    tableName: 'Orders',
    sql: 'SELECT *\nFROM Orders;',
    totalRowCount: 7000,
  })
})

test('of tables chosen one after the other, only the last is exported, and never into an open dialog', async () => {
  const slow = createLateReply<QueryResult>()
  const found = previewOf({ resultSets: [{ columns: [], rows: [], rowCount: 2 }] })
  const workbench = startWorkbench({
    schema: { previewTable: ({ tableName }) => (tableName === 'Slow' ? slow.reply : found) },
  })
  await workbench().connectToProfile('a')
  // Starts first but answers last. The export of `Orders` begins in between, which makes this one
  // outdated although its connection is still open.
  const first = handleExportTable(tableOf('Slow'))
  await handleExportTable(tableOf('Orders'))
  slow.arrive(found)
  await first
  expect(workbench().exportModal.tableName).toBe('Orders')

  // Stands for any open dialog. The rows of `Items` are loaded, yet the export state keeps
  // `Orders`.
  const closeDialog = openLayer({ kind: 'modal', holds: () => false, dismiss: () => false })
  await handleExportTable(tableOf('Items'))
  closeDialog()
  expect(workbench().exportModal.tableName).toBe('Orders')
  // Compares the full list, so it also shows that the overtaken export of `Slow` left no toast
  // behind.
  expect(toastTexts()).toEqual([expect.stringContaining('Items is loaded')])
})
