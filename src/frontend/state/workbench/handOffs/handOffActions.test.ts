/*
 * Drives the workbench store's hand-offs to insights and worksheets against faked back-end
 * answers, then checks tab titles, toasts, the active view and the statements that ran. The tests
 * start through start or startWorksheets, which supply the answers. Timing is tested with
 * createLateReply: a promise is held back, the user moves to another tab, view or connection, and
 * only then does the reply arrive. Such tests keep the promise of the action and await it after
 * arrive, since awaiting it earlier would hang.
 */
import { expect, test, vi } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { insightOf } from '@/frontend/state/testing/testItems'
import { resultOf, savedQueryOf, startQueries } from '@/frontend/state/testing/testQueries'
import {
  createLateReply,
  tableOf,
  tabTitles,
  titleInFront,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import { startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { QueryResult } from '@/shared/data/queryResult'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

const { getState: get } = useWorkbenchStore

const sqlSource = (sql: string) => ({ source: { kind: 'sql' as const, sql } })

const start = (answers: Parameters<typeof startQueries>[0] = {}) => {
  // The true replaces the whole insights state instead of merging, so no draft or dataset of an
  // earlier test stays behind.
  useInsightsStore.setState(useInsightsStore.getInitialState(), true)
  // The spread is shallow: a test that passes its own insights group replaces the SELECT check
  // below entirely and has to supply validateReadOnlySql itself if it needs one.
  return startQueries({
    insights: {
      validateReadOnlySql: (sql) =>
        sql.startsWith('SELECT') ? { ok: true } : { ok: false, reason: 'It writes.' },
    },
    ...answers,
  })
}

// Each of the three things has a key of its own, for the table, the saved query and the saved
// insight. The second round finds the tabs by these keys, so the titles stay the same and no third
// statement runs.
test('a thing opened again as an insight is the same tab, without another query', async () => {
  const { executed } = await start()
  const openAll = async () => {
    await get().openInInsights({
      source: { kind: 'table', schema: '', tableName: 'Orders', fullName: '"Orders"' },
    })
    // The source's SQL is blank, yet this is no blank insight: a saved query is looked at before
    // the statement.
    await get().openInInsights({ ...sqlSource(''), savedQuery: savedQueryOf('q') })
    await get().openSavedInsightInTab(insightOf('saved'))
  }
  await openAll()
  const opened = tabTitles()
  expect(opened).toEqual(['Summary Table', 'Query q', 'Insight saved'])
  await openAll()
  expect(tabTitles()).toEqual(opened)
  expect(executed).toEqual(['a: SELECT * FROM "Orders" LIMIT 5000', "a: SELECT 'q'"])
})

// The session key of a saved insight is its own id, which is why the active key is 'two' at the
// end.
test('another saved insight gets a tab of its own, also when the one in front has no changes', async () => {
  await start()
  await get().openSavedInsightInTab(insightOf('one'))
  await get().openSavedInsightInTab(insightOf('two'))
  expect(tabTitles()).toEqual(['Insight one', 'Insight two'])
  expect(useInsightsStore.getState().activeSessionKey).toBe('two')
})

// The read resolves with an error instead of rejecting. By then the insight has a tab, so going
// back to 'wizard' means that the tab was closed again.
test('a statement that fails for an insight leaves the user in the tab that asked', async () => {
  await start({ query: { read: (request) => ({ ...resultOf(request), error: 'No such table.' }) } })
  get().setActiveView('wizard')
  await get().openInInsights(sqlSource('SELECT * FROM gone'))
  expect([toastTexts(), get().activeView]).toEqual([['No such table.'], 'wizard'])
})

test('rows at hand become an insight as they are; a statement runs for its rows only if it just reads', async () => {
  const { executed } = await start()
  const resultSet = { columns: [], rows: [], rowCount: 7 }
  // Rows without ownSession skip the check and the run, so even an UPDATE is accepted as their
  // source.
  await get().openInInsights({ ...sqlSource('UPDATE t'), resultSet, name: 'Rows' })
  expect([tabTitles(), executed]).toEqual([['Rows'], []])

  get().setActiveView('sql')
  await get().openInInsights(sqlSource('UPDATE t SET a = 1'))
  expect([executed, toastTexts(), get().activeView]).toEqual([[], ['It writes.'], 'sql'])

  // The blanks around the statement matter: the faked check wants SELECT at the very start, so
  // this passes only because the SQL is trimmed before it is checked.
  await get().openInInsights({ ...sqlSource(' SELECT 1 '), name: 'One' })
  expect(executed).toEqual(['a: SELECT 1'])
  expect([tabTitles().at(-1), get().activeView]).toEqual(['One', 'insights'])

  // Only blanks count as no statement, so a blank insight opens and the number of executed
  // statements stays 1.
  await get().openInInsights(sqlSource('  '))
  expect([tabTitles().at(-1), executed.length]).toEqual(['Untitled Insight', 1])
})

test('an insight waits for its rows in its own tab, and leaves the user alone who has gone elsewhere', async () => {
  const { reply, arrive } = createLateReply<QueryResult>()
  await start({ query: { read: () => reply } })
  await get().openSavedInsightInTab(insightOf('other'))
  const visualized = get().openInInsights({ ...sqlSource('SELECT 1'), name: 'One' })
  // The tab comes after the parameters and the check, both of which take a wait, but before the
  // rows, which are still held back here.
  await vi.waitFor(() => expect(titleInFront()).toBe('One'))
  expect(useInsightsStore.getState()).toMatchObject({ draft: { name: 'One' }, datasetLoading: true })

  // The user leaves while the rows are under way. Their arrival may fill the waiting draft, but
  // must not bring its tab to the front.
  const mine = get().createSqlTab('Mine')
  arrive(resultOf({ connectionId: 'a', sql: 'SELECT 1' }))
  await visualized
  expect([titleInFront(), get().activeView, get().activeSqlTabId]).toEqual(['Mine', 'sql', mine])
  expect(useInsightsStore.getState()).toMatchObject({ draft: { name: 'One' }, datasetLoading: false })
})

// Here the check is held back, not the rows, so the insight has no tab yet when the user moves on.
test('what opens late opens behind the tab that the user has gone to', async () => {
  const { reply, arrive } = createLateReply<{ ok: true }>()
  await start({ insights: { validateReadOnlySql: () => reply } })
  await get().openSavedInsightInTab(insightOf('mine'))
  get().setActiveView('wizard')
  const visualized = get().openInInsights({ ...sqlSource('SELECT 1'), name: 'Late' })
  // openInInsights notes the place it was asked from before its first wait, so that place is the
  // wizard and this switch counts as going elsewhere.
  get().setActiveView('insights')
  arrive({ ok: true })
  await visualized
  expect([titleInFront(), tabTitles()]).toEqual(['Insight mine', ['Insight mine', expect.anything(), 'Late']])
  // The insights store has one draft in front at a time. It must still be the one whose tab the
  // user sees, not the late one.
  expect(useInsightsStore.getState().draft?.name).toBe('Insight mine')

  // The same rule without an insight: the opening is announced first, the user moves, and the
  // callback then opens a worksheet behind. openLate hands back what its callback returns, here
  // the worksheet's id.
  const openLate = expectOpening()
  get().setActiveView('sql')
  const inFront = titleInFront()
  const id = openLate(() =>
    get().openGridInWorksheet({ columns: [], rows: [], sourceKind: 'table', sourceLabel: 'Rows' }),
  )
  expect([titleInFront(), get().activeView]).toEqual([inFront, 'sql'])
  expect(get().workspaceTabs).toContainEqual(expect.objectContaining({ worksheetId: id }))
})

test.each([[['first', 'second']], [['second', 'first']]])(
  'of two tabs that open late, the one asked for last stands in front: %j come',
  async (order) => {
    await start()
    // Both openings are announced before either happens, so their order of asking is fixed as
    // first, second, whatever the order of arrival. With ['second', 'first'], the tab 'first'
    // opens last and still goes behind 'second'.
    const openings = { first: expectOpening(), second: expectOpening() }
    for (const name of order as (keyof typeof openings)[])
      openings[name](() => get().createSqlTab(name, 'SELECT 1'))
    expect(titleInFront()).toBe('second')
  },
)

test("a query's rows are no insight of the connection that came meanwhile", async () => {
  const { reply, arrive } = createLateReply<QueryResult>()
  await start({
    insights: { validateReadOnlySql: () => ({ ok: true }) },
    query: { read: () => reply },
  })
  const visualized = get().openInInsights(sqlSource('SELECT 1'))
  // The connection changes while the insight of 'a' is unfinished. The rows of 'a' then arrive
  // under 'b' and must leave neither a draft nor a tab.
  await get().connectToProfile('b')
  arrive(resultOf({ connectionId: 'a', sql: 'SELECT 1' }))
  await visualized
  expect([useInsightsStore.getState().draft, tabTitles()]).toEqual([null, []])
})

test.each<[string, () => unknown]>([
  ['a blank worksheet', () => get().openBlankWorksheet()],
  ['the worksheet view', () => get().setActiveView('worksheet')],
])('%s opens a draft in a tab', async (_, open) => {
  await start()
  open()
  expect([tabTitles(), get().activeView]).toEqual([['Untitled Worksheet'], 'worksheet'])
})

test('a new worksheet of rows stands beside them, and goes with its tab', async () => {
  await start()
  get().selectTable(tableOf('Orders'), false, { pin: true })
  const orders = get().activeTabId
  get().createSqlTab('Report')
  // With Orders in front again, a place beside the active tab differs from a place at the end: the
  // new worksheet lands between Orders and Report.
  get().activateWorkspaceTab(orders)
  const id = get().openGridInWorksheet({ columns: [], rows: [], sourceKind: 'table', sourceLabel: 'Orders' })
  expect(tabTitles()).toEqual(['Orders', 'Orders — Draft', 'Report'])
  expect(get()).toMatchObject({ activeWorksheetId: id, activeView: 'worksheet' })
  // The new worksheet's tab is the active one here. After the discard is confirmed, Orders is in
  // front again and the workbook has left the worksheet store too.
  get().closeWorkspaceTab(get().activeTabId)
  get().confirmDiscardAndCloseTabs()
  expect(get()).toMatchObject({ activeWorksheetId: null, activeTabId: orders })
  expect(useWorksheetStore.getState().workbooks).toEqual({})
})

test('a draft that is closed leaves the list, however late its deletion ends', async () => {
  await start()
  const { loadSavedWorksheets } = useWorkbenchStore.getInitialState()
  // Puts back the action that the store was created with, so that the lists really come from the
  // faked listDrafts below.
  useWorkbenchStore.setState({ loadSavedWorksheets })
  const { reply, arrive } = createLateReply<void>()
  // Stands for the back end's list. It is emptied only when the held-back deletion ends, so a list
  // loaded before that still contains the draft.
  let drafts: WorksheetSummary[] = []
  startWorksheets({
    list: () => [],
    listDrafts: () => drafts,
    delete: () =>
      reply.then(() => {
        drafts = []
        return { ok: true }
      }),
  })
  get().openBlankWorksheet('Plan')
  const { id, name } = Object.values(useWorksheetStore.getState().workbooks)[0]!
  const times = { createdAt: '', updatedAt: '' }
  const counts = { sheetCount: 1, totalPopulatedCells: 0, formulaCount: 0 }
  // Filled after the worksheet has opened, because its id is not known earlier.
  drafts = [{ id, name, connectionId: 'a', isDraft: true, ...counts, ...times }]
  await get().loadSavedWorksheets()
  expect(get().worksheetDrafts).toHaveLength(1)
  get().closeWorkspaceTab(get().activeTabId ?? '')
  arrive()
  // Closing the tab does not return the deletion's promise, so the test polls until the draft has
  // left the list.
  await vi.waitFor(() => expect(get().worksheetDrafts).toEqual([]))
})

test('a pin keeps no tab of a deleted worksheet', async () => {
  await start()
  startWorksheets({ delete: () => ({ ok: true }), list: () => [] })
  get().openBlankWorksheet('Plan')
  get().togglePinWorkspaceTab(get().activeTabId)
  // The second argument says that it is a draft. The tab has to go although it was pinned just
  // before.
  await get().deleteSavedWorksheet(get().activeWorksheetId ?? '', true)
  expect([tabTitles(), toastTexts()]).toEqual([[], ['Worksheet deleted']])
})

// The two sets of rows differ on purpose: 99 is what the session saw, 1 is what a new read finds.
// The dataset therefore shows which of them was used.
test('rows that only the user’s session reads are read anew for an insight, once the user has agreed', async () => {
  const rows = { columns: [], rows: [{ id: 99 }], rowCount: 1 }
  await start({
    insights: { validateReadOnlySql: () => ({ ok: true }) },
    query: { read: (request) => ({ ...resultOf(request), resultSets: [{ ...rows, rows: [{ id: 1 }] }] }) },
  })
  const visualize = async (agrees: boolean) => {
    // Not awaited yet, because it waits for the question that is answered below.
    const done = get().openInInsights({
      ...sqlSource('SELECT id FROM t'),
      resultSet: rows,
      ownSession: 'the database staging',
    })
    await expect.poll(() => useQuestions.getState()).toHaveLength(1)
    expect(useQuestions.getState()[0]?.text).toContain('the database staging')
    useQuestions.getState()[0]?.answer(agrees)
    await done
    return useInsightsStore.getState().dataset?.rows
  }
  // The refusal goes first, while the store has no dataset. After an agreed run, leftover rows
  // would hide whether the refusal had stopped anything.
  expect(await visualize(false)).toBeUndefined()
  expect(await visualize(true)).toEqual([{ id: 1 }])
})
