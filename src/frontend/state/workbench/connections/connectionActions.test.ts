/*
 * Drives the workbench store through connecting, disconnecting, going offline, deleting and
 * refreshing, and checks what becomes of tabs, prompts and the canvas. Most tests start a
 * workbench with some back-end calls replaced, open profile "a", and then leave it or let another
 * opening cross it. Timing is steered by late replies: a call hangs on `reply` until the test
 * calls `arrive`, and whatever happens in between counts as done while the connection opens.
 * Actions that stop to ask are started without `await`, answered through the store or the question
 * list, and only then awaited.
 */
import { expect, test } from 'vitest'
import {
  catalogOf,
  createLateReply,
  openSessionOf,
  profileOf,
  startWorkbench,
  tableOf,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { countTyping } from '@/frontend/state/workbench/tabs/lateOpening'
import { OVERVIEW_TAB_ID, type WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { QueryResult } from '@/shared/data/queryResult'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { salesCatalog } from '@/shared/designer/testing/salesCatalog'

/**
 * The `dirty` flag makes this tab count as unsaved work. A test that needs a second such tab
 * spreads this one under another id, because prompts name tabs by id.
 */
const editedTable: WorkspaceTab = {
  id: 'edited',
  kind: 'table',
  title: 'Customers',
  tableFullName: 'Customers',
  tableSubView: 'data',
  dirty: true,
}

/** On connection "a" with cells of a table changed and not saved. */
const startWithEdits = async (...given: Parameters<typeof startWorkbench>) => {
  // The tab is added only after "a" is open, so this first connect meets no unsaved work. The
  // overrides in `given` also apply to that connect, so a test that replaces `connect` must still
  // let "a" through.
  const workbench = startWorkbench(...given)
  await workbench().connectToProfile('a')
  openTab(editedTable)
  return workbench
}

/**
 * Writes straight into the store and leaves the active tab and view as they are, so a test can add
 * unsaved work without also moving the user to it.
 */
const openTab = (tab: WorkspaceTab) =>
  useWorkbenchStore.setState(({ workspaceTabs }) => ({ workspaceTabs: [...workspaceTabs, tab] }))

const tabIds = () => useWorkbenchStore.getState().workspaceTabs.map(({ id }) => id)

/**
 * A timer fires only after the promise callbacks already queued have run. Tests use it to let an
 * action get as far as its next wait, such as the back end's reply or a prompt, before they go on.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

// Each way of leaving must raise the same prompt. The last two rows matter as much as the first:
// opening the sample and deleting the active connection also replace the workspace.
test.each<[string, (workbench: typeof useWorkbenchStore.getState) => Promise<unknown>]>([
  ['connecting to another profile', (workbench) => workbench().connectToProfile('b')],
  ['disconnecting', (workbench) => workbench().disconnectActive()],
  ['opening offline', (workbench) => workbench().openOfflineProjectConnection(profileOf('b'))],
  ['opening the sales sample', (workbench) => workbench().openSampleZozorUd()],
  ['deleting the connection', (workbench) => workbench().deleteConnection('a')],
])('%s asks before unsaved edits go, pinned or not, and stays where the user stays', async (_, leave) => {
  const workbench = await startWithEdits()
  openTab({ ...editedTable, id: 'pinned', isPinned: true })
  // Not awaited here, because the action waits for the answer given two lines below; awaiting it
  // first would never end. The prompt can be checked at once, since it is raised before the
  // action's first real wait.
  const left = leave(workbench)
  expect(workbench().pendingTabClosePrompt).toMatchObject({ tabIds: ['edited', 'pinned'] })
  workbench().dismissPendingTabClose()
  await left
  expect(workbench().activeConnectionId).toBe('a')
  expect(tabIds()).toEqual(['tab-overview', 'edited', 'pinned'])
})

test('what the user gives up goes with the connection, and stays when the next one fails', async () => {
  // `connect` reads this variable at each call, so changing it later turns the same workbench from
  // failing to connecting. Profile "a" connects either way, which the setup needs.
  let answer: 'fails' | 'connects' = 'fails'
  const workbench = await startWithEdits({
    connections: {
      connect: (id) =>
        answer === 'fails' && id === 'b'
          ? { ok: false, error: 'No route to host' }
          : { ok: true, catalog: catalogOf(id) },
    },
  })
  // Agreeing to the discard only permits the loss. The tab may close only once "b" has really
  // opened, so after "No route to host" the edited tab must still be there.
  const failed = workbench().connectToProfile('b')
  workbench().confirmDiscardAndCloseTabs()
  expect(await failed).toBe(false)
  expect(toastTexts()).toEqual(['No route to host'])
  expect(tabIds()).toEqual(['tab-overview', 'edited'])

  answer = 'connects'
  // The failed try does not carry its answer over: the second connect asks again and needs its own
  // confirmation. This time "b" opens and only the overview remains.
  const connected = workbench().connectToProfile('b')
  workbench().confirmDiscardAndCloseTabs()
  expect(await connected).toBe(true)
  expect(tabIds()).toEqual(['tab-overview'])
})

test('edits made while the next connection opens are asked about too', async () => {
  // Only "b" hangs on the late reply; "a" connects at once, so the test starts from an open
  // connection and has a window in which "b" is still on its way.
  const { reply, arrive } = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({
    connections: { connect: (id) => (id === 'b' ? reply : { ok: true, catalog: catalogOf(id) }) },
  })
  await workbench().connectToProfile('a')
  const connected = workbench().connectToProfile('b')
  // When "b" was asked for there was nothing to lose, so the first check passed without a prompt.
  // Only the second check, made after the reply and before the switch, can find this tab.
  openTab(editedTable)
  arrive({ ok: true, catalog: catalogOf('b') })
  await settle()
  expect(workbench().pendingTabClosePrompt).toMatchObject({ tabIds: ['edited'] })
  workbench().dismissPendingTabClose()
  expect(await connected).toBe(false)
  // Staying must also end the opening: with `connectingId` or `catalogLoading` left set, "a" would
  // look as if it were still loading.
  expect(workbench()).toMatchObject({ activeConnectionId: 'a', connectingId: null, catalogLoading: false })
})

test('who works on in a tab that was given up is asked again', async () => {
  const { reply, arrive } = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = await startWithEdits({
    connections: { connect: (id) => (id === 'b' ? reply : { ok: true, catalog: catalogOf(id) }) },
    schema: { previewTable: () => Promise.reject(new Error()) },
  })
  await workbench().openTableGrid(tableOf('Customers'))
  const connected = workbench().connectToProfile('b')
  workbench().confirmDiscardAndCloseTabs()
  // The given-up work is recorded only after the prompt's promise has resolved. Without this pause
  // the new row would be in place by then, be recorded as given up too, and no second prompt would
  // come.
  await settle()
  // Changes the work behind a tab that is already given up. `mayLeaveWorkspace` compares the
  // recorded work with the current one by `===`, so the id "edited" alone does not excuse the tab
  // when the reply arrives.
  workbench().setUnsavedRowChanges('Customers', {
    cellEdits: [],
    draftRow: { name: { mode: 'value', raw: 'Ada' } },
  })
  arrive({ ok: true, catalog: catalogOf('b') })
  await settle()
  expect(workbench().pendingTabClosePrompt).toMatchObject({ tabIds: ['edited'] })
  workbench().confirmDiscardAndCloseTabs()
  expect(await connected).toBe(true)
})

test('SQL texts with unsaved work keep their tabs, wherever the workspace goes', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  for (const title of ['First', 'Second']) {
    // Changing the text after the tab is made is what turns it into unsaved work. The tab
    // "Untouched" gets its text on creation and is never edited, so it may go with the first
    // switch.
    workbench().updateSqlTabContent(workbench().createSqlTab(title), `SELECT '${title}'`)
  }
  workbench().createSqlTab('Untouched', 'SELECT 1')
  const titles = () => workbench().workspaceTabs.map(({ title }) => title)
  // The steps build on each other: from "a" to "b", then to no connection, then offline on "a",
  // and last the deletion of that same "a", which is active again by then.
  for (const go of [
    () => workbench().connectToProfile('b'),
    () => workbench().disconnectActive(),
    () => workbench().openOfflineProjectConnection(profileOf('a')),
    () => workbench().deleteConnection('a'),
  ]) {
    // Awaited with nobody answering: if one of these steps asked about the SQL tabs, it would stay
    // pending and the test would time out. So this also shows that no prompt is raised.
    await go()
    expect(titles()).toEqual(['Overview', 'First', 'Second'])
  }
})

test('a connection that is asked for twice counts as opening until the second try has failed', async () => {
  const tries = [
    createLateReply<{ ok: false; error: string }>(),
    createLateReply<{ ok: false; error: string }>(),
  ]
  // Each `connect` takes the next reply from this list, so the first try gets the first one. A
  // third call would be rejected rather than hang.
  const replies = tries.map(({ reply }) => reply)
  const workbench = startWorkbench({
    connections: { connect: () => replies.shift() ?? Promise.reject(new Error()) },
  })
  // Both tries are started before either reply arrives, so the first is already outdated when it
  // fails.
  const connecting = tries.map(() => workbench().connectToProfile('a'))
  const seen = []
  // After the first failure the second try is still under way, so the state must stay at ["a",
  // true]. An outdated try that cleared the flags would give [null, false] too early; only the
  // second failure may do that.
  for (const [at, { arrive }] of tries.entries()) {
    arrive({ ok: false, error: 'No route to host' })
    await connecting[at]
    const { connectingId, catalogLoading } = workbench()
    seen.push([connectingId, catalogLoading])
  }
  expect(seen).toEqual([
    ['a', true],
    [null, false],
  ])
})

test('a deleted connection that was still being opened stays closed', async () => {
  const { reply, arrive } = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({ connections: { connect: () => reply } })
  const connected = workbench().connectToProfile('a')
  // Lets the connect reach the back end, so that the deletion meets an opening that is really
  // under way.
  await settle()
  // "a" is not active yet, so nothing is asked about tabs. Because `connectingId` is "a", the
  // deletion takes a new turn, and the reply that arrives afterwards no longer belongs to the
  // latest one.
  await workbench().deleteConnection('a')
  arrive({ ok: true, catalog: catalogOf('a') })
  expect(await connected).toBe(false)
  expect(workbench()).toMatchObject({ activeConnectionId: null, connectingId: null, catalogLoading: false })
})

test('a connection that opens late takes nobody out of the sandbox', async () => {
  const { reply, arrive } = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({ connections: { connect: () => reply } })
  const connected = workbench().connectToProfile('a')
  await settle()
  // Turning to the sandbox gives up the opening. The connect then answers false although the back
  // end succeeded, and its catalog must not bring the explorer to the front.
  workbench().openFederationSandbox()
  arrive({ ok: true, catalog: catalogOf('a') })
  expect(await connected).toBe(false)
  expect(workbench()).toMatchObject({ activeView: 'federation', connectingId: null })
})

test('a query opened while a connection opens stays in front of its overview', async () => {
  const { reply, arrive } = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({ connections: { connect: () => reply } })
  const connected = workbench().connectToProfile('a')
  await settle()
  const sqlTabId = workbench().createSqlTab()
  arrive({ ok: true, catalog: catalogOf('a') })
  await connected
  const { activeTabId, activeView, activeSqlTabId, workspaceTabs } = workbench()
  // A workspace tab and its SQL text have separate ids, so the active tab is looked up first and
  // then compared through its `sqlTabId`. Both must point to the query made during the wait.
  expect(workspaceTabs.find(({ id }) => id === activeTabId)).toMatchObject({ kind: 'sql', sqlTabId })
  expect({ activeView, activeSqlTabId }).toEqual({ activeView: 'sql', activeSqlTabId: sqlTabId })
})

test('whoever types in a query while a connection or a sample opens stays there', async () => {
  const catalog = catalogOf('a')
  const connected = createLateReply<{ ok: true; catalog: typeof catalog }>()
  const made = createLateReply<{ profile: ConnectionProfile; catalog: typeof catalog }>()
  const workbench = startWorkbench({
    connections: { connect: () => connected.reply, openSampleZozorUd: () => made.reply },
  })
  // `opening` has already started when it is passed in, since arguments are evaluated before the
  // body runs. The typing is therefore counted after the request and before its reply, which is
  // the order that keeps the query in front.
  const typeWhile = async (opening: Promise<unknown>, arrive: () => void) => {
    await settle()
    countTyping()
    arrive()
    await opening
  }
  // This query is open before the connection is asked for, unlike in the test above, so merely
  // having turned to it is not enough; the typing makes the difference.
  const activeSqlTabId = workbench().createSqlTab('Mine', 'SELECT 1')
  // The connection id belongs here because the opening itself succeeds; only its overview is held
  // back.
  const stays = { activeView: 'sql', activeSqlTabId, activeConnectionId: 'a' }
  await typeWhile(workbench().connectToProfile('a'), () => connected.arrive({ ok: true, catalog }))
  expect(workbench()).toMatchObject(stays)
  await typeWhile(workbench().openSampleZozorUd(), () => made.arrive({ profile: profileOf('a'), catalog }))
  expect(workbench()).toMatchObject(stays)
  // The control case: `made.reply` has already resolved, so the sample opens again without a wait,
  // and nobody types meanwhile. Now the overview does come to the front.
  await workbench().openSampleZozorUd()
  expect(workbench()).toMatchObject({ activeView: 'explorer', activeTabId: OVERVIEW_TAB_ID })
})

test('the ready-made canvas counts as unsaved work, in its tab too, once the user changes it', async () => {
  const workbench = startWorkbench({
    connections: {
      // The sample's catalog is given the id of whichever profile asks for it, so both "a" and "b"
      // begin with the ready-made canvas.
      connect: (id) => ({ ok: true, catalog: { ...salesCatalog(), connectionId: id } }),
    },
  })
  // Returns a function rather than the tab, because the store replaces tab objects when they
  // change. Each call reads the last tab anew, so `dirty` can be checked before and after the
  // edit.
  const showWizard = () => {
    workbench().setActiveView('wizard')
    return () => workbench().workspaceTabs.at(-1)
  }
  await workbench().connectToProfile('a')
  showWizard()
  // Passing without an answer shows that a canvas that was only looked at holds up no switch.
  expect(await workbench().connectToProfile('b')).toBe(true)

  const tab = showWizard()
  expect(tab()).not.toMatchObject({ dirty: true })
  const { wizardIr } = workbench()
  // Keeps one table and drops the joins, so the canvas differs from the ready-made one. Only a
  // difference like this may mark the tab dirty.
  await workbench().setWizardIr({ ...wizardIr, tables: wizardIr.tables.slice(0, 1), joins: [] })
  expect(tab()).toMatchObject({ dirty: true })
  // Left pending on purpose, since the prompt is never answered; awaiting it would hang. The cause
  // shown to the user is built from the profile's name, here "Opening Profile a".
  void workbench().connectToProfile('a')
  expect(workbench().pendingTabClosePrompt).toMatchObject({
    tabIds: [tab()?.id],
    change: { cause: 'Opening Profile a' },
  })
})

test('a table that was only put on the canvas holds up no change of connection', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  await workbench().openTableInWizard(tableOf('Customers'))
  // The table was put there by one action and holds no work of the user's own, so the switch must
  // resolve to true without a prompt.
  expect(await workbench().connectToProfile('b')).toBe(true)
})

test("a shop of one's own begins with an empty canvas, whatever the database before it began with", async () => {
  // "b" has tables with the same names as a sales shop but is not the sample, so matching names
  // alone must not bring the ready-made canvas back.
  const connect = (id: string) => ({
    ok: true as const,
    catalog: id === 'a' ? salesCatalog() : catalogOf(id, ['Customers', 'Orders', 'OrderItems']),
  })
  const workbench = startWorkbench({ connections: { connect } })
  await workbench().connectToProfile('a')
  expect(workbench()).toMatchObject({ wizardTitle: 'Q4_Customer_Revenue', wizardSql: 'SELECT 1;' })
  await workbench().connectToProfile('b')
  expect(workbench()).toMatchObject({
    wizardTitle: 'New_Query',
    wizardIr: blankWizardIr('sqlite'),
    wizardSql: '',
  })
})

test('nothing of the connection that was left can reach the next one', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  const prompt = {
    sql: 'DELETE FROM Customers',
    connectionId: 'a',
    connectionName: 'Profile a',
    environment: 'local',
  } as const
  // Fills state that belongs to the connection directly, without the actions that would normally
  // set it. The canvas uses "tsql" and `distinct` so that it differs from the blank "sqlite" one
  // expected afterwards; otherwise a reset that never happened would go unseen.
  useWorkbenchStore.setState({
    wizardSavedQueryId: 'monthly-report',
    wizardSourceSqlTabId: 'tab-1',
    wizardConnectionId: 'federation:1',
    wizardIr: { ...blankWizardIr('tsql'), distinct: true },
    destructivePrompt: { ...prompt, analysis: null, onConfirm: async () => {} },
    parameterPrompt: {
      ...prompt,
      tabId: 'tab-1',
      dialect: 'sqlite',
      parameters: [],
      initialBindings: {},
      onSubmit: () => {},
    },
    selectedTable: tableOf('Customers'),
    gridTable: tableOf('Customers'),
  })
  // Read before the switch, as both counters must have moved by exactly one after it: a single
  // switch resets the workspace once.
  const { connectionEpoch, gridPreviewRequestSeq } = workbench()
  await workbench().connectToProfile('b')
  expect(workbench()).toMatchObject({
    wizardSavedQueryId: null,
    wizardSourceSqlTabId: null,
    wizardConnectionId: null,
    wizardIr: blankWizardIr('sqlite'),
    destructivePrompt: null,
    parameterPrompt: null,
    selectedTable: null,
    gridTable: null,
    connectionEpoch: connectionEpoch + 1,
    gridPreviewRequestSeq: gridPreviewRequestSeq + 1,
  })
})

test("one connection's catalog never stands under another", async () => {
  const { reply, arrive } = createLateReply<ReturnType<typeof catalogOf>>()
  const workbench = startWorkbench({ schema: { getCatalog: () => reply } })
  await workbench().connectToProfile('a')
  const refreshed = workbench().refreshCatalog()
  // The refresh was asked for under "a" and is still waiting. After this switch its reply is
  // outdated, so `refreshCatalog` must drop it.
  await workbench().connectToProfile('b')
  arrive(catalogOf('a', ['Late']))
  await refreshed
  // Tests a second guard: here the catalog is handed over directly, with no request to be
  // outdated, and is refused because its `connectionId` is "a" while "b" is active.
  workbench().applyCatalogUpdate(catalogOf('a', ['Altered']))
  expect(workbench().catalog).toEqual(catalogOf('b'))
})

test('of two connections being opened, the one asked for last wins', async () => {
  const a = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({
    connections: { connect: (id) => (id === 'a' ? a.reply : { ok: true, catalog: catalogOf(id) }) },
  })
  const first = workbench().connectToProfile('a')
  expect(await workbench().connectToProfile('b')).toBe(true)
  // "b" is already open when this success arrives. The order of asking decides, not the order of
  // replies, so the first connect answers false and changes nothing.
  a.arrive({ ok: true, catalog: catalogOf('a') })
  expect(await first).toBe(false)
  expect(workbench()).toMatchObject({ activeConnectionId: 'b', connectionMode: 'connected' })
})

test.each<[string, (workbench: typeof useWorkbenchStore.getState) => void]>([
  ['chooses the open one again', () => goToConnection('a')],
  ['goes on in a tab of the open one', (workbench) => workbench().setActiveView('sql')],
])('who %s while another connection is being opened stays there', async (_, goBack) => {
  const b = createLateReply<{ ok: true; catalog: ReturnType<typeof catalogOf> }>()
  const workbench = startWorkbench({
    connections: { connect: (id) => (id === 'b' ? b.reply : { ok: true, catalog: catalogOf(id) }) },
  })
  await workbench().connectToProfile('a')
  // Leaves the tabs first, so that going to "a" or to the SQL view below is a real step back by
  // the user.
  workbench().setActiveView('home')
  const connected = workbench().connectToProfile('b')
  await settle()
  // Both ways back mean that the user has chosen "a", so the reply for "b" comes too late even
  // though nothing replaced it by another connect.
  goBack(workbench)
  b.arrive({ ok: true, catalog: catalogOf('b') })
  expect(await connected).toBe(false)
  expect(workbench()).toMatchObject({ activeConnectionId: 'a', connectingId: null, catalogLoading: false })
})

test.each<[string, (workbench: typeof useWorkbenchStore.getState) => Promise<void>]>([
  ['disconnecting', (workbench) => workbench().disconnectActive()],
  ['deleting the connection', (workbench) => workbench().deleteConnection('a')],
])('%s over an open transaction asks first', async (_, close) => {
  const workbench = startWorkbench({ connections: { listSessions: () => [openSessionOf('a')] } })
  await workbench().connectToProfile('a')
  // Two rounds on one workbench: refusing must leave "a" active, and that same connection is then
  // closed by agreeing in the second round.
  for (const [yes, activeConnectionId] of [[false, 'a'] as const, [true, null] as const]) {
    const closed = close(workbench)
    // Polled, because the question comes only after the sessions have been read, some promise
    // steps after the call.
    await expect.poll(() => useQuestions.getState()).toMatchObject([{ confirm: 'Roll Back' }])
    useQuestions.getState()[0]?.answer(yes)
    await closed
    expect(workbench()).toMatchObject({ activeConnectionId })
  }
})

test('disconnecting while a statement runs asks first', async () => {
  const late = createLateReply<QueryResult>()
  // This reply never arrives, so the statement keeps running for the whole test.
  const workbench = startWorkbench({ query: { execute: () => late.reply } })
  await workbench().connectToProfile('a')
  const id = workbench().createSqlTab('Slow', 'SELECT 1')
  void workbench().runSqlInTab(id, undefined, true)
  // Running starts asynchronously. Disconnecting before the tab is marked as running could find
  // nothing to stop and ask nothing.
  await expect.poll(() => findSqlTab(workbench(), id)?.running).toBe(true)
  const closed = workbench().disconnectActive()
  await expect.poll(() => useQuestions.getState()).toMatchObject([{ confirm: 'Stop and Close' }])
  useQuestions.getState()[0]?.answer(false)
  await closed
  expect(workbench()).toMatchObject({ activeConnectionId: 'a' })
})

test('a connection opened while the last one still closes stays open', async () => {
  const { reply, arrive } = createLateReply<{ ok: true }>()
  const workbench = startWorkbench({ connections: { disconnect: () => reply } })
  await workbench().connectToProfile('a')
  const closed = workbench().disconnectActive()
  // `disconnectActive` either has cleared the workspace before waiting for the back end or finds
  // that "a" is no longer active and stops. In both cases the late reply must not clear "b".
  await workbench().connectToProfile('b')
  arrive({ ok: true })
  await closed
  expect(workbench()).toMatchObject({ activeConnectionId: 'b', catalog: catalogOf('b') })
})

test('a profile opened offline goes live with its open tabs', async () => {
  const workbench = startWorkbench()
  await workbench().openOfflineProjectConnection(profileOf('a'))
  expect(workbench()).toMatchObject({ connectionMode: 'missing_file', catalog: null })
  openTab(editedTable)
  // The profile stays the same and only goes live, so the edited tab is not lost and no prompt
  // comes up, although the tab is dirty.
  expect(await workbench().connectToProfile('a')).toBe(true)
  expect(workbench()).toMatchObject({ connectionMode: 'connected', catalog: catalogOf('a') })
  expect(tabIds()).toEqual(['tab-overview', 'edited'])
})

test('going live from the home view shows the overview under its own tab', async () => {
  const workbench = startWorkbench()
  await workbench().openOfflineProjectConnection(profileOf('a'))
  // Makes a tab other than the overview the active one. Without it, the final check on
  // `activeTabId` could pass even if connecting changed only the view.
  workbench().createSqlTab()
  workbench().setActiveView('home')
  await workbench().connectToProfile('a')
  expect(workbench()).toMatchObject({ activeView: 'explorer', activeTabId: 'tab-overview' })
})

test('a deleted connection leaves nothing behind, and a failure is told', async () => {
  let fails = true
  const workbench = await startWithEdits({
    connections: {
      delete: () => {
        if (fails) throw new Error('The disk is full')
        return { ok: true }
      },
    },
  })
  // The confirmation must come between the call and its `await`. Each deletion starts with no work
  // given up, so the second one asks again and needs its own answer.
  const deleteIt = async () => {
    const deleted = workbench().deleteConnection('a')
    workbench().confirmDiscardAndCloseTabs()
    await deleted
  }
  await deleteIt()
  expect(toastTexts()).toEqual(['The disk is full'])
  // The user had agreed to lose the edits, but a failed deletion must leave the connection open;
  // the workspace is cleared only after the back end has deleted it.
  expect(workbench().activeConnectionId).toBe('a')
  fails = false
  await deleteIt()
  expect(workbench()).toMatchObject({ activeConnectionId: null, catalog: null, activeView: 'home' })
  expect(tabIds()).toEqual(['tab-overview'])
})

// In both rows connecting ends in a dialog instead of a request. A path of a single space counts
// as no path and is explained by a toast, while a missing password opens the dialog in sign-in
// mode without one.
test.each([
  ['a server without a password', { type: 'postgres', username: 'ada' } as const, true, []],
  ['a file that is not known', { filePath: ' ' }, false, ['Locate the local data file to connect.']],
])('%s opens the connection dialog in place of connecting', async (_, change, connectSignInMode, toasts) => {
  const workbench = startWorkbench()
  // Replaces the whole list, since the profile to connect to is looked up in the store by its id.
  useWorkbenchStore.setState({ connections: [{ ...profileOf('a'), ...change }] })
  expect(await workbench().connectToProfile('a')).toBe(false)
  expect(workbench()).toMatchObject({ connectModalOpen: true, connectSignInMode, activeConnectionId: null })
  expect(toastTexts()).toEqual(toasts)
})
