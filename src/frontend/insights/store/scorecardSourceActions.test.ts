/*
 * Tests how scorecard sources are loaded, through the real store and a simulated back end. Each
 * test opens a scorecard whose queries are held at a gate, does something while they wait, and
 * then calls finish. What ran is read from the list of executed statements, and what arrived from
 * scorecardSources, whose keys include the row limit.
 */
import { expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { newDraft } from '@/frontend/insights/drafts/newDraft'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { answerInsights, salesOf } from '@/frontend/insights/testing/testInsights'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardMetricSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { metricOf, queryOf, tableOf } from '@/shared/insights/testing/testMetrics'

const store = useInsightsStore.getState

/** Opens a scorecard over these sources. Its statements wait until `finish` lets them through. */
const open = (...sources: ScorecardMetricSource[]) => {
  const executed: string[] = []
  let finish = () => {}
  // The promise hands out its resolve function, so a test decides when the queries may answer.
  const gate = new Promise<void>((resolve) => {
    finish = resolve
  })
  const requests = new RequestTable()
  answerInsights(requests, {
    query: {
      read: async (request) => {
        // Recorded before the gate, so a statement counts as soon as it starts.
        executed.push(request.sql)
        await gate
        return { ...salesOf(request), ...(request.sql.includes('Gone') && { error: 'no such table' }) }
      },
    },
    insights: {
      validateReadOnlySql: (sql) =>
        sql.startsWith('SELECT') ? { ok: true } : { ok: false, reason: 'Writes' },
    },
  })
  const live = {
    connectionId: 'a',
    name: '',
    kind: 'sql',
    preferredMode: 'sql',
    createdAt: '',
    updatedAt: '',
  } as const
  // Just the query 'edited' exists. Any other id stands for one that has been deleted.
  requests.handle('savedQueries', { list: () => [{ ...live, id: 'edited', sql: 'SELECT 2 LIMIT 90000' }] })
  requests.handle('worksheets', { open: () => [] })
  answerPageWith(requests)
  stubLocalStorage()
  // The store is shared by all tests, so its whole state is replaced, not merged.
  useInsightsStore.setState(useInsightsStore.getInitialState(), true)
  const metrics = sources.map((source, index) => metricOf(`m${index}`, source))
  const scorecard = newDraft({
    connectionId: 'a',
    name: 'Goals',
    visualType: 'scorecard',
    source: { kind: 'sql', sql: '' },
    scorecardConfig: normalizeScorecardConfig({ mode: 'multi_metric', metrics }),
  })
  // The promise is handed over unawaited, as it can't settle before finish is called.
  return { executed, finish, id: scorecard.id, opened: store().openSavedInsight(scorecard) }
}

test('a saved query runs as it stands now, and its own limit is only ever lowered', async () => {
  const { executed, finish, opened } = open(
    queryOf('edited', 'SELECT 1'),
    queryOf('deleted', 'SELECT 3 ORDER BY month DESC LIMIT 1'),
  )
  finish()
  await opened
  // The live text replaces the snapshot 'SELECT 1', and its limit of 90000 comes down to 5000. The
  // deleted query falls back on its snapshot, whose limit of 1 is below 5000 and stays.
  expect(executed).toEqual(['SELECT 2 LIMIT 5000', 'SELECT 3 ORDER BY month DESC LIMIT 1'])
})

test("a scorecard's own query may fail beside its metrics", async () => {
  const { finish, opened } = open(tableOf('Sales'))
  finish()
  await opened
  expect(store().datasetError).toBeNull()
  store().updateDraft({ source: { kind: 'sql', sql: 'SELECT * FROM Gone' } })
  await store().refreshActiveDataset()
  // The failed rows of the scorecard itself leave the result of its metric in place.
  expect(store()).toMatchObject({
    datasetError: 'no such table',
    scorecardSources: { 'table:main.Sales::5000': { ok: true } },
  })
})

test('four sources run at once, and none twice, however often they are asked for meanwhile', async () => {
  const { executed, finish, opened } = open(...[...'ABCDEF'].map((name) => queryOf(name, `SELECT '${name}'`)))
  // Both ask for the same six sources while the first request is still waiting; the second of them
  // even forces a reload.
  const again = [store().refreshScorecardSources(), store().refreshActiveDataset()]
  // With the gate closed, four of the six have started and the other two wait for a free place.
  await vi.waitFor(() => expect(executed).toHaveLength(4))
  expect(store().scorecardSourcesLoading).toBe(true)
  finish()
  await Promise.all([opened, ...again])
  expect([executed.length, store().scorecardSourcesLoading]).toEqual([6, false])
})

test('results go to the tab that asked for them', async () => {
  const { finish, opened, id } = open({ ...tableOf('Sales'), maxRows: 2 })
  // Takes the front while the first scorecard is still loading, which parks that one.
  store().createNewBlankInsight('a', 'scorecard')
  finish()
  await opened
  // The new tab gets nothing of what the parked one had asked for.
  expect(store().scorecardSources).toEqual({})
  store().activateSession(id)
  expect(store()).toMatchObject({
    scorecardSourcesLoading: false,
    scorecardSources: { 'table:main.Sales::2': { dataset: { truncated: true } } },
  })
})

test('each failure is a result of its own, and a plain run repeats only what failed', async () => {
  const cell = { kind: 'worksheet_cell', worksheetId: 'w', cellA1: 'A1' } as const
  const { executed, finish, opened } = open(
    tableOf('Sales'),
    tableOf('Gone'),
    queryOf('a', 'DROP TABLE Sales'),
    queryOf('b', ' '),
    cell,
  )
  finish()
  await opened
  // Five sources give four failures and one success. They are sorted because the order in which
  // they finish doesn't matter here.
  expect(
    Object.values(store().scorecardSources)
      .flatMap((result) => (result.ok ? [] : result.error))
      .sort(),
  ).toEqual([
    'Formula Worksheet not found.',
    'No SQL query configured for metric source.',
    'Writes',
    'no such table',
  ])
  // Without force, Sales is skipped as loaded. The other failures are tried again too, but end
  // before a statement reaches the back end, so only Gone is added after the first two.
  await store().refreshScorecardSources()
  expect(executed.slice(2)).toEqual(['SELECT * FROM "Gone" LIMIT 5000'])
})
