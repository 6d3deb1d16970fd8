import { expect, test } from 'vitest'
import { createLateReply, startWorkbench, tableOf, toastTexts } from '@/frontend/state/testing/testWorkbench'
import type { QueryResult } from '@/shared/data/queryResult'
import { handleExportTable } from './tableActions'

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
  const first = handleExportTable(tableOf('Orders'))
  await workbench().connectToProfile('b')
  late.arrive(previewOf({ resultSets: [rows] }))
  await first
  expect(workbench().exportModal.open).toBe(false)

  await handleExportTable({ ...tableOf('Orders'), rowCountEstimate: 7000 })
  expect(workbench().exportModal).toMatchObject({
    open: true,
    connectionId: 'b',
    tableName: 'Orders',
    sql: 'SELECT *\nFROM Orders;',
    totalRowCount: 7000,
  })
})
