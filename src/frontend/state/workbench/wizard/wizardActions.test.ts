/*
 * Drives the wizard through the workbench store and checks the graph, the SQL, the tabs, the
 * toasts and the statements that were executed. startQueries sets up the services afresh, and a
 * test passes its own replies where it needs slow or failing ones. Where a question or a prompt
 * comes up, the action is started without await, then answered, and only then awaited. An entry in
 * executed reads "connection: sql", unless a test brings its own execute.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { resultOf, savedQueryOf, startQueries } from '@/frontend/state/testing/testQueries'
import { catalogOf, createLateReply, tableOf, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { countTyping } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import type { QueryResult } from '@/shared/data/queryResult'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'

// The federation store outlives a test, so a sandbox catalog would otherwise reach the next one.
beforeEach(() => useFederationStore.setState({ catalog: null }))

/**
 * With no question open this does nothing, so a question that comes after a wait has to be polled
 * for first.
 */
const answer = (yes: boolean) => useQuestions.getState()[0]?.answer(yes)

const cards = () => useWorkbenchStore.getState().wizardIr.tables.map(({ name, alias }) => `${name} ${alias}`)

test('tables come to the canvas side by side, each once', async () => {
  const { workbench } = await startQueries()
  await workbench().openTableInWizard(tableOf('Orders'))
  // 3.6 is rounded to 4, and both 4 and -40 are then raised to the lowest place allowed, 12.
  await workbench().openTableInWizard(tableOf('Items'), { x: 3.6, y: -40 })
  // Orders is on the canvas already, so this call brings the wizard forward and adds no second
  // card.
  await workbench().openTableInWizard(tableOf('Orders'))
  expect(cards()).toEqual(['Orders o', 'Items i'])
  expect(workbench()).toMatchObject({
    wizardTitle: 'Orders_query',
    wizardSql: 'Orders,Items',
    wizardDirty: true,
  })
  expect(workbench().wizardIr.tables.map(({ position }) => position)).toEqual([
    { x: 24, y: 20 },
    { x: 12, y: 12 },
  ])
})

test('a new table takes the place that another has left, and covers none', async () => {
  const { workbench } = await startQueries()
  const places = () => workbench().wizardIr.tables.map(({ name, position: { x, y } }) => `${name} ${x} ${y}`)
  for (const name of ['A', 'B', 'C']) await workbench().openTableInWizard(tableOf(name))
  // B is left out of the list and C moves away, which frees the second place in the row.
  const [first, , last] = workbench().wizardIr.tables
  workbench().moveWizardTables([first!, { ...last!, position: { x: 600, y: 300 } }])
  await workbench().openTableInWizard(tableOf('D'))
  await workbench().openTableInWizard(tableOf('E'))
  // Places in the row are 280 apart: 24, 304, 584, 864. D gets the 304 that B left, and E passes
  // over 584, which is close to C at 600.
  expect(places()).toEqual(['A 24 20', 'C 600 300', 'D 304 20', 'E 864 20'])
})

test('the canvas of the next connection runs there', async () => {
  const saved = savedQueryOf('v', {
    preferredMode: 'wizard',
    sql: 'Orders',
    queryGraphIr: { ...blankWizardIr('sqlite'), tables: [] },
  })
  const { workbench, executed } = await startQueries({ saved: [saved] })
  await workbench().openSavedQuery(saved, true)
  await workbench().connectToProfile('b')
  await workbench().openTableInWizard(tableOf('Items'))
  await workbench().runWizardInline()
  // Opening the saved query ran it on a. The table added after the switch ran on b, without the
  // Orders text of the earlier query.
  expect(executed).toEqual(['a: Orders', 'b: Items'])
  await workbench().openWizardSqlInEditor()
  expect(workbench().sqlTabs.at(-1)?.sql).toBe('Items')
  // The wizard has no connection of its own here, so the tab isn't bound to one either.
  expect(workbench().sqlTabs.at(-1)?.connectionId).toBeUndefined()
})

test("an assistant's draft takes over no link of the query before it", async () => {
  const { workbench } = await startQueries()
  await workbench().openSqlInWizard('SELECT 1', undefined, { title: 'Monthly', savedQueryId: 'q' })
  expect(workbench()).toMatchObject({ wizardSavedQueryId: 'q', wizardTitle: 'Monthly' })
  // Without a meta, neither the title nor the saved query of the first call may carry over.
  await workbench().openSqlInWizard('SELECT 2')
  expect(workbench()).toMatchObject({
    wizardSql: 'SELECT 2',
    wizardTitle: 'Brackwell',
    wizardSavedQueryId: null,
    wizardSourceSqlTabId: null,
    wizardConnectionId: null,
  })
  // The dot after the colon asks for at least one character of reason.
  expect(workbench().wizardIr).toMatchObject({
    visualSync: 'paused',
    syncPausedReason: expect.stringMatching(/^Could not parse SQL into visual graph: ./),
  })
})

test("a result stays with its own SQL, and is never shown under another query's", async () => {
  const { workbench } = await startQueries()
  await workbench().openSqlInWizard('SELECT 1')
  await workbench().runWizardInline()
  // A line break at the end doesn't make another query, so the result stays. The different text
  // further down clears it.
  await workbench().openSqlInWizard('SELECT 1\n')
  expect(workbench().wizardInlineResult?.sql).toBe('SELECT 1')
  await workbench().openSqlInWizard('SELECT 2')
  expect(workbench().wizardInlineResult).toBeNull()
})

test('a query with a parameter runs with the value that is given, and not at all without one', async () => {
  const { workbench, executed } = await startQueries()
  const written = 'SELECT * FROM sales WHERE region = @region'
  await workbench().openSqlInWizard(written)
  // This can't be awaited yet: the run stands still until its prompt is submitted or dismissed.
  const dismissed = workbench().runWizardInline()
  await vi.waitFor(() => expect(workbench().parameterPrompt).not.toBeNull())
  workbench().dismissParameterPrompt()
  await dismissed
  const run = workbench().runWizardInline()
  await vi.waitFor(() => expect(workbench().parameterPrompt).not.toBeNull())
  workbench().parameterPrompt?.onSubmit({ '@region': { type: 'text', value: 'North' } })
  await run
  const sql = written.replace('@region', "'North'")
  // One entry only, so the dismissed run executed nothing.
  expect(executed).toEqual([`a: ${sql}`])
  expect(workbench().wizardInlineResult).toMatchObject({ sql, writtenSql: written })
})

test('a first table on a paused canvas starts a query of its own, and the text beneath comes back', async () => {
  const { workbench } = await startQueries()
  const sourceSqlTabId = workbench().createSqlTab('Monthly')
  // This edit makes the tab dirty, and the wizard takes that flag over from its source.
  workbench().updateSqlTabContent(sourceSqlTabId, 'WITH RECURSIVE …')
  await workbench().openSqlInWizard('WITH RECURSIVE …', undefined, {
    title: 'Monthly',
    sourceSqlTabId,
    savedQueryId: 'q',
  })
  expect(workbench()).toMatchObject({ wizardDirty: true, wizardSourceSqlTabId: sourceSqlTabId })
  // The wizard stands where the SQL tab stood. That tab has left the strip but still exists, which
  // is why it can come back below.
  expect(workbench().workspaceTabs.map(({ kind }) => kind)).toEqual(['overview', 'wizard'])

  // The paused graph has no tables, so Orders counts as a first table and starts a query without
  // the links of the text.
  await workbench().openTableInWizard(tableOf('Orders'))
  expect(workbench()).toMatchObject({
    wizardTitle: 'Orders_query',
    wizardSavedQueryId: null,
    wizardSourceSqlTabId: null,
    activeView: 'wizard',
  })
  expect(workbench().workspaceTabs).toMatchObject([
    {},
    { kind: 'wizard', title: 'Orders_query' },
    { kind: 'sql', sqlTabId: sourceSqlTabId, dirty: true },
  ])
})

test('SQL goes to the wizard and back in one tab, and keeps its graph', async () => {
  const { workbench } = await startQueries()
  await workbench().openTableInWizard(tableOf('Orders'))
  await workbench().openWizardSqlInEditor()
  const { id, originWizardIr, originWizardSql, sql } = workbench().sqlTabs.at(-1) ?? { sql: '' }
  // The text equals originWizardSql, so the card comes from the graph that was sent along and not
  // from a parse.
  await workbench().openSqlInWizard(sql, 'sqlite', { sourceSqlTabId: id, originWizardIr, originWizardSql })
  expect(cards()).toEqual(['Orders o'])
  await workbench().openTableInWizard(tableOf('Items'))
  await workbench().openWizardSqlInEditor()
  // The same id shows that the second trip overwrote the tab of the first. The slice passes over a
  // tab that this test didn't make.
  expect(workbench().sqlTabs.slice(1)).toMatchObject([{ id, sql: 'Orders,Items', dirty: true }])
  expect(workbench().workspaceTabs.map(({ kind }) => kind)).toEqual(['overview', 'sql'])
})

test('whoever types while the SQL or the wizard opens stays in that tab', async () => {
  const { workbench } = await startQueries()
  // Lists the kinds of the tabs in order, with the active one in brackets.
  const strip = () =>
    workbench().workspaceTabs.map(({ id, kind }) => (id === workbench().activeTabId ? `[${kind}]` : kind))
  workbench().createSqlTab('Mine', 'SELECT 1')
  const { id: sourceSqlTabId } = workbench().sqlTabs.at(-1) ?? {}
  const drawing = workbench().openSqlInWizard('SELECT 1', 'sqlite', { sourceSqlTabId })
  // Stands for a key pressed between the start of the opening and its end.
  countTyping()
  await drawing
  // The wizard is added behind the SQL tab instead of replacing it, and the SQL tab stays active.
  expect([workbench().activeView, strip()]).toEqual(['sql', ['overview', '[sql]', 'wizard']])

  workbench().activateWorkspaceTab(workbench().workspaceTabs.at(-1)?.id ?? '')
  const opening = workbench().openWizardSqlInEditor()
  countTyping()
  await opening
  expect([workbench().activeView, strip()]).toEqual(['wizard', expect.arrayContaining(['[wizard]', 'sql'])])
})

test('of overlapping changes the last one has its SQL shown', async () => {
  // The SQL for limit 1 is held back until arrive is called, so the older change gets its answer
  // after the newer one.
  const first = createLateReply<{ sql: string }>()
  const { workbench } = await startQueries({
    designer: { emitSql: ({ limit }) => (limit === 1 ? first.reply : { sql: `LIMIT ${limit}` }) },
  })
  const older = workbench().setWizardIr({ ...blankWizardIr('sqlite'), limit: 1 })
  await workbench().setWizardIr({ ...blankWizardIr('sqlite'), limit: 2 })
  first.arrive({ sql: 'LIMIT 1' })
  await older
  // The late text is dropped, because wizardSqlWritten holds the promise of the second change by
  // then.
  expect(workbench().wizardSql).toBe('LIMIT 2')
})

test('the result of an overtaken run is left out', async () => {
  const slow = createLateReply<QueryResult>()
  const { workbench, executed } = await startQueries({
    query: {
      execute: (request) => {
        executed.push(request.sql)
        return request.sql === 'Orders' ? slow.reply : resultOf(request)
      },
    },
  })
  await workbench().openTableInWizard(tableOf('Orders'))
  const older = workbench().runWizardInline()
  // The first run must have reached execute before the canvas changes; stopped at an earlier
  // check, it would have no late result to leave out.
  await expect.poll(() => executed).toEqual(['Orders'])
  await workbench().openTableInWizard(tableOf('Items'))
  await workbench().runWizardInline()
  // The late answer carries an error, so a toast would appear if the overtaken run still reported
  // anything.
  slow.arrive({ ...resultOf({ connectionId: 'a', sql: 'Orders' }), error: 'Timed out' })
  await older
  expect(executed).toEqual(['Orders', 'Orders,Items'])
  expect(workbench()).toMatchObject({ wizardRunning: false, wizardInlineResult: { sql: 'Orders,Items' } })
  expect(toastTexts()).toEqual([])
})

test('the wizard runs nothing destructive, and nothing that could not be checked', async () => {
  const { workbench, executed } = await startQueries({
    insights: { validateReadOnlySql: () => ({ ok: false, reason: 'Only SELECT.' }) },
  })
  await workbench().openSqlInWizard('DELETE FROM Orders')
  await workbench().runWizardInline()
  expect(toastTexts()).toEqual(['Deletes rows'])
  // With the editor switched off, findRefusal lets the text pass, so this refusal comes from a
  // later step and has another message.
  useRoleStore.getState().setCapabilityOverride('showSqlEditor', false)
  await workbench().runWizardInline()
  expect(toastTexts()).toEqual([expect.stringMatching(/^The SQL editor is switched off/)])
  // Here the check itself breaks down. Its message becomes the refusal, and nothing runs.
  await startQueries({ insights: { validateReadOnlySql: () => Promise.reject(new Error('No parser.')) } })
  await workbench().openSqlInWizard('SELECT 1')
  await workbench().runWizardInline()
  expect(toastTexts()).toEqual(['No parser.'])
  expect(executed).toEqual([])
  // The role store outlives the test, so the override has to be taken back.
  useRoleStore.getState().resetOverrides()
})

test('in a role for reading, a text that changes something asks in the wizard too', async () => {
  const { workbench, executed } = await startQueries()
  useRoleStore.getState().setRole('analyst')
  await workbench().openSqlInWizard('UPDATE Orders SET a = 1 WHERE b = 2')
  // The same text is refused once and then allowed, so one execution in the end means that the
  // answer decided it.
  for (const yes of [false, true]) {
    const run = workbench().runWizardInline()
    await expect.poll(() => useQuestions.getState()[0]?.text).toContain('Data Analyst')
    answer(yes)
    await run
  }
  expect(executed).toEqual(['a: UPDATE Orders SET a = 1 WHERE b = 2'])
  useRoleStore.getState().setRole('developer')
})

test('on production, tables that nothing joins are asked about before they run', async () => {
  const { workbench, executed } = await startQueries()
  const runAndAnswer = async (yes: boolean) => {
    // Two runs start at once, as a double click would start them.
    const doubleClick = [workbench().runWizardInline(), workbench().runWizardInline()]
    await expect.poll(() => useQuestions.getState()[0]?.text).toContain("Items isn't joined")
    // One of the two ends while the question is still open. Once it has, exactly one question must
    // be left.
    await Promise.race(doubleClick)
    expect(useQuestions.getState()).toHaveLength(1)
    answer(yes)
    await Promise.all(doubleClick)
  }
  await workbench().openTableInWizard(tableOf('Orders'))
  await workbench().openTableInWizard(tableOf('Items'))
  // This run comes before the connections are marked as production, so it asks nothing and
  // accounts for the first execution.
  await workbench().runWizardInline()
  useWorkbenchStore.setState(({ connections }) => ({
    connections: connections.map((profile) => ({ ...profile, environment: 'production' })),
  }))
  await runAndAnswer(false)
  expect(executed).toHaveLength(1)
  await runAndAnswer(true)
  // Two and not three: the double click that was confirmed ran the query once.
  expect(executed).toHaveLength(2)
})

test('a sandbox has a canvas of its own until a table from outside comes in', async () => {
  const { workbench, executed } = await startQueries()
  useFederationStore.setState({
    catalog: { ...catalogOf('federation:s1', ['Cities', 'Customers']), dialect: 'duckdb' },
  })
  await workbench().openFederationInWizard('s1')
  expect(workbench()).toMatchObject({
    wizardTitle: 'Cities_Customers_join',
    wizardConnectionId: 'federation:s1',
  })
  expect(cards()).toEqual(['Cities c', 'Customers cu'])
  await workbench().runWizardInline()
  // Orders isn't a table of the sandbox, so it gets a blank canvas, and the next run goes to
  // connection a.
  const leaving = workbench().openTableInWizard(tableOf('Orders'))
  answer(true)
  await leaving
  await workbench().runWizardInline()
  expect(cards()).toEqual(['Orders o'])
  expect(executed).toEqual(['federation:s1: Cities,Customers', 'a: Orders'])
})

test('a row limit is written into the SQL, paused or drawn, before it runs', async () => {
  const { workbench, executed } = await startQueries({
    designer: { emitSql: ({ limit }) => ({ sql: `drawn ${limit}` }) },
  })
  await workbench().openSqlInWizard('SELECT a FROM t LIMIT 5')
  // 0 takes the limit away. This text is paused, so LIMIT 5 is cut out of the text itself.
  await workbench().setWizardLimit(0)
  await workbench().openTableInWizard(tableOf('Orders'))
  // This graph is drawn, so the limit reaches the SQL through emitSql. Each change of the limit
  // also runs the query, which is why the test never calls a run itself.
  await workbench().setWizardLimit(10_000)
  expect(executed).toEqual(['a: SELECT a FROM t', 'a: drawn 10000'])
})

test('an unsaved canvas gives way to another query only when the user says so', async () => {
  const { workbench, executed } = await startQueries()
  await workbench().openTableInWizard(tableOf('Orders'))
  const { wizardIr } = workbench()
  // The other limit makes this graph differ from the one on the canvas.
  const visual = savedQueryOf('v', { preferredMode: 'wizard', queryGraphIr: { ...wizardIr, limit: 1 } })
  const ways = [
    () => workbench().openSavedQuery(visual, true),
    () => workbench().openSavedQuery(savedQueryOf('q'), true, 'wizard'),
    () => workbench().openFederationInWizard('s1'),
  ]
  for (const open of ways) {
    const opening = open()
    answer(false)
    await opening
  }
  // toBe compares identity, so the canvas still holds the very same graph object and not a copy.
  expect(workbench().wizardIr).toBe(wizardIr)
  expect(executed).toEqual([])
  const opening = workbench().openSqlInWizard('SELECT 1')
  answer(true)
  await opening
  expect(workbench().wizardSql).toBe('SELECT 1')
})
