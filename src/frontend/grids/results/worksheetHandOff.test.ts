/*
 * Checks how rows and their query pass from the results to a worksheet. Each test first calls
 * start, which fills the workbench store and puts a recorder in place of openGridInWorksheet, so
 * the payloads can be read from the returned array. The pull tests also route the page's requests
 * to a local table, where the answer of each case may succeed, refuse, throw or change the
 * connection on the way.
 */
import { expect, test } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { startWorkbench, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { INITIAL_SQL_TAB } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { GridSnapshotPayload } from '@/frontend/worksheets/gridSnapshotPayload'
import type { QueryResult } from '@/shared/data/queryResult'
import type { WorksheetSourceRequest, WorksheetSourceResult } from '@/shared/worksheets/worksheetSource'
import { findPullSource, handlePull10kSqlInWorksheet, openRowsInWorksheet } from './worksheetHandOff'

/**
 * The row holds a value that no column names, and the column has a nullable flag; the first must
 * reach the worksheet, the second must not.
 */
const snapshot = {
  columns: [{ name: 'id', dataType: 'integer', nullable: false }],
  rows: [{ id: 1, hidden: 2 }],
  truncated: true,
  totalAvailableRows: 9,
}

const start = () => {
  startWorkbench()
  const opened: GridSnapshotPayload[] = []
  // The title, the SQL and the last executed SQL differ on purpose: the tests expect the suffix
  // gone, the executed text preferred to the edited one, and its outer blanks trimmed.
  useWorkbenchStore.setState({
    activeConnectionId: 'a',
    activeView: 'sql',
    sqlTabs: [{ ...INITIAL_SQL_TAB, title: 'Orders.SQL', sql: 'SELECT 2', lastExecutedSql: ' SELECT 1 ' }],
    openGridInWorksheet: (payload) => {
      opened.push(payload)
      return null
    },
  })
  // The same array is filled later, so a test may hold it before it opens anything.
  return opened
}

test('rows go to a worksheet under the name of their query', () => {
  const opened = start()
  openRowsInWorksheet(snapshot)
  openRowsInWorksheet(snapshot, 'Selected')
  // No rows, no worksheet: four calls leave three payloads.
  openRowsInWorksheet({ ...snapshot, rows: [] })
  // An empty title falls back to the fixed name, and blank SQL trims to undefined, yet the rows
  // still open.
  useWorkbenchStore.setState({ activeView: 'wizard', wizardTitle: '', wizardSql: ' ' })
  openRowsInWorksheet(snapshot)
  expect(opened).toMatchObject([
    {
      name: 'Orders Worksheet',
      sourceLabel: 'Orders',
      sheetName: 'Orders',
      sourceKind: 'sql',
      sql: 'SELECT 1',
    },
    { name: 'Orders Selected', sourceLabel: 'Orders (Selected)', sheetName: 'Orders', rows: snapshot.rows },
    { name: 'Brackwell Worksheet', sourceKind: 'brackwell', sql: undefined },
  ])
  expect(opened[0]?.columns).toEqual([{ name: 'id', dataType: 'integer' }])
})

test.each<[string, () => WorksheetSourceResult, string[], number]>([
  ['brings its rows', () => ({ ok: true, columns: [], rows: [{ id: 1 }], truncated: false }), [], 1],
  [
    'is refused',
    () => ({ ok: false, error: 'Only SELECT', columns: [], rows: [], truncated: false }),
    ['Only SELECT'],
    0,
  ],
  [
    'fails',
    () => {
      throw new Error('The connection is gone')
    },
    ['The connection is gone'],
    0,
  ],
  [
    'fails after a change of connection',
    () => {
      // The epoch moves while the request is under way, so the error belongs to a connection the
      // user has left and no toast is expected.
      useWorkbenchStore.setState({ connectionEpoch: 99 })
      throw new Error('The connection is gone')
    },
    [],
    0,
  ],
  [
    'comes after a change of connection',
    () => {
      // A good answer that comes too late opens nothing, and says nothing either.
      useWorkbenchStore.setState({ connectionEpoch: 99 })
      return { ok: true, columns: [], rows: [], truncated: false }
    },
    [],
    0,
  ],
])('a query run again for more rows %s', async (_, answer, toasts, worksheets) => {
  const opened = start()
  const asked: WorksheetSourceRequest[] = []
  const requests = new RequestTable()
  requests.handle('worksheets', {
    fetchSource: (request) => {
      asked.push(request)
      return answer()
    },
  })
  answerPageWith(requests)
  // The source is read from the store, so start has to run first.
  const source = findPullSource()
  if (source) await handlePull10kSqlInWorksheet(source)
  expect(asked).toEqual([{ connectionId: 'a', sourceKind: 'sql', sql: 'SELECT 1', maxRows: 10_000 }])
  expect(toastTexts()).toEqual(toasts)
  expect(opened).toHaveLength(worksheets)
})

test('rows that an earlier connection brought stay bound to it', () => {
  const opened = start()
  const result: QueryResult = {
    queryId: '',
    connectionId: 'earlier',
    sql: 'SELECT 1',
    dialect: 'sqlite',
    resultSets: [],
    executionTimeMs: 1,
    executedAt: '',
  }
  // The store still has "a" as its active connection; the one named by the result takes
  // precedence, both for the worksheet and for a later pull.
  useWorkbenchStore.setState({ sqlTabs: [{ ...INITIAL_SQL_TAB, sql: 'SELECT 1', result }] })
  openRowsInWorksheet(snapshot)
  expect([opened[0]?.connectionId, findPullSource()?.connectionId]).toEqual(['earlier', 'earlier'])
})

test('without a query there is nothing to run again', () => {
  start()
  // A connection is active here, so the blank SQL alone is what leaves no source.
  useWorkbenchStore.setState({ sqlTabs: [{ ...INITIAL_SQL_TAB, sql: ' ' }] })
  expect(findPullSource()).toBeUndefined()
})
