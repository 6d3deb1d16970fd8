/*
 * Drives the workbench store through its public actions and checks what closing, saving, cycling
 * and copying do to the tabs. Most tests follow one pattern: open tabs with or without unsaved
 * work, ask to close them, then answer the prompt by dismissing, discarding or saving. Back-end
 * calls are replaced where a test has to control when a reply arrives or whether it fails. The
 * stores are shared, so each test begins by starting the workbench anew.
 */
import { expect, test } from 'vitest'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { savedQueryOf, startQueries } from '@/frontend/state/testing/testQueries'
import {
  catalogOf,
  createLateReply,
  tableOf,
  tabTitles,
  titleInFront,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { findTableForms } from '@/frontend/state/workbench/tableForms'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import { driveWorkbook } from '@/frontend/worksheets/testing/testWorksheet'
import type { QueryResult } from '@/shared/data/queryResult'

const { getState: get, setState: set } = useWorkbenchStore

/**
 * Finds the first tab of that title, so titles within a test have to differ.
 */
const tabId = (title: string) => get().workspaceTabs.find((tab) => tab.title === title)?.id ?? ''
/** A text with unsaved changes, in a tab of its own. */
const openText = (title: string) => {
  const sqlTabId = get().createSqlTab(title)
  // The content is set in a second step because the edit is what makes the text unsaved.
  get().updateSqlTabContent(sqlTabId, `SELECT '${title}'`)
  return sqlTabId
}

/** A table with staged edits. */
const openEditedTable = (name: string) => {
  get().selectTable(tableOf(name), false, { pin: true })
  // Only the mark is set; no cell is really edited.
  get().setTableTabDirty(name, true)
}

test('an unsaved text closes only after an answer', async () => {
  await startQueries()
  openText('Report')
  // With unsaved work this merely raises the prompt, and the tab stays until it is answered.
  get().closeWorkspaceTab(tabId('Report'))
  expect(get().pendingTabClosePrompt?.dirtyTabs).toMatchObject([{ title: 'Report', kind: 'sql' }])
  get().dismissPendingTabClose()
  expect([tabTitles(), get().pendingTabClosePrompt]).toEqual([['Report'], null])

  get().closeWorkspaceTab(tabId('Report'))
  get().confirmDiscardAndCloseTabs()
  // The helper leaves the overview out, so an empty list goes together with 'Overview' in front.
  expect([tabTitles(), titleInFront(), get().activeView]).toEqual([[], 'Overview', 'explorer'])
  // The tab is gone, but the last SQL text stays in the state.
  expect(get().sqlTabs).toHaveLength(1)
})

test('a running statement ends with its tab, after an answer', async () => {
  const cancelled: string[] = []
  await startQueries({
    query: {
      // A reply that doesn't arrive keeps the statement running for the whole test.
      execute: () => createLateReply<QueryResult>().reply,
      cancel: (_connectionId, queryId) => {
        cancelled.push(queryId)
        return { cancelled: true }
      },
    },
  })
  const sqlTabId = get().createSqlTab('Slow', 'SELECT 1')
  void get().runSqlInTab(sqlTabId)
  await expect.poll(() => findSqlTab(get(), sqlTabId)?.running).toBe(true)
  // Taken while the text is surely there, to compare with the id that reaches the back end.
  const { lastQueryId } = findSqlTab(get(), sqlTabId) ?? {}
  // First the answer is no and the tab stays, then it is yes and the tab goes.
  for (const [yes, titles] of [[false, ['Slow']] as const, [true, []] as const]) {
    get().closeWorkspaceTab(tabId('Slow'))
    // While the question is open nothing may have been cancelled, the second time round included.
    expect([cancelled, useQuestions.getState().length]).toEqual([[], 1])
    useQuestions.getState()[0]?.answer(yes)
    await expect.poll(tabTitles).toEqual(titles)
  }
  await expect.poll(() => cancelled).toEqual([lastQueryId])
})

test('a new worksheet goes without a question until something is typed in it', async () => {
  await startQueries()
  get().openBlankWorksheet('Untouched')
  const id = get().openBlankWorksheet('Typed in') ?? ''
  driveWorkbook(id).type('A1', '4')
  // Not awaited, since it waits for the prompt. Untouched must be missing from the prompt although
  // it is a draft as well.
  void get().disconnectActive()
  expect(get().pendingTabClosePrompt?.dirtyTabs).toMatchObject([{ title: 'Typed in' }])
  // The first question came up with '4' just typed; this one checks that an entered value counts
  // in the same way.
  driveWorkbook(id).enter({ A1: '42' })
  get().closeAllWorkspaceTabs()
  expect(get().pendingTabClosePrompt?.dirtyTabs).toMatchObject([{ title: 'Typed in' }])
  get().dismissPendingTabClose()
})

test('closing the other tabs asks once for all, and closes what it asked about', async () => {
  await startQueries()
  get().createSqlTab('Anchor')
  get().createSqlTab('Clean')
  openText('Changed')
  get().closeOtherWorkspaceTabs(tabId('Anchor'))
  // `tabIds` names everything that is to close, clean tabs too, while `dirtyTabs` names only what
  // would lose work.
  expect(get().pendingTabClosePrompt).toMatchObject({
    tabIds: [tabId('Clean'), tabId('Changed')],
    dirtyTabs: [{ title: 'Changed' }],
  })
  get().confirmDiscardAndCloseTabs()
  expect([tabTitles(), titleInFront()]).toEqual([['Anchor'], 'Anchor'])
})

test('pinned tabs, and those the role hides, outlast the closing of all', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'), false, { pin: true })
  get().togglePinWorkspaceTab(tabId('Orders'))
  get().createSqlTab('Hidden')
  get().selectTable(tableOf('Items'), false, { pin: true })
  const { capabilities } = useRoleStore.getState()
  // Hides the SQL editor after its tab was opened, so the tab exists without showing in the strip.
  useRoleStore.setState({ capabilities: { ...capabilities, showSqlEditor: false } })
  get().closeAllWorkspaceTabs()
  // Of the three only Items could close. Hidden isn't picked as the next tab, though it stays in
  // the list.
  expect([tabTitles(), titleInFront()]).toEqual([['Orders', 'Hidden'], 'Orders'])
  // `force` skips the question but doesn't lift the pin.
  get().closeWorkspaceTab(tabId('Orders'), { force: true })
  expect(tabTitles()).toEqual(['Orders', 'Hidden'])
  // The role store outlives the test, so the capability has to be put back.
  useRoleStore.setState({ capabilities })
})

test('saving before closing keeps tables open for a review of their edits', async () => {
  const { kept } = await startQueries()
  openText('Report')
  openEditedTable('Orders')
  openEditedTable('Items')
  get().closeAllWorkspaceTabs()
  await get().confirmSaveAndCloseTabs()
  // Only the text reaches the saved queries; staged edits of tables are not written by this route.
  expect([...kept.values()]).toMatchObject([{ name: 'Report', sql: "SELECT 'Report'" }])
  // The prompt is gone although two tabs remain, because their edits need the user's own review.
  expect([tabTitles(), titleInFront(), get().pendingTabClosePrompt]).toEqual([
    ['Orders', 'Items'],
    'Items',
    null,
  ])
  expect(toastTexts()).toContain('Review and save your staged cell edits, then close the tab.')
})

test('what is typed in the form of a table outlasts other tabs, and goes only after an answer', async () => {
  await startQueries()
  const form = {
    columnName: 'tier',
    selectedPreset: 'TEXT',
    customType: '',
    defaultValue: '',
    nullable: true,
  }
  const typedName = () => findTableForms(get(), 'Orders').addColumn?.columnName
  get().selectTable(tableOf('Orders'))
  get().keepTableForms('Orders', { addColumn: form })
  // Orders was opened without `pin`, yet the form typed into it keeps its tab when Items is
  // selected.
  get().selectTable(tableOf('Items'))
  expect([tabTitles(), typedName()]).toEqual([['Orders', 'Items'], 'tier'])

  // The table is moved to its data view first, away from the form, before closing is asked for.
  get().setTableTabSubView('Orders', 'data')
  get().closeWorkspaceTab(tabId('Orders'))
  await get().confirmSaveAndCloseTabs()
  // Saving can't apply a half-typed form, so the table comes to the front instead of closing.
  expect([titleInFront(), get().activeView]).toEqual(['Orders', 'explorer'])
  expect(toastTexts()).toEqual(['Apply or cancel the change to the table, then close the tab.'])
  // This role can't change tables, so applying the form isn't an option and the message has to say
  // something else.
  useRoleStore.getState().setRole('analyst')
  get().closeWorkspaceTab(tabId('Orders'))
  await get().confirmSaveAndCloseTabs()
  expect(toastTexts()).toContainEqual(expect.stringMatching(/^Switch to a role that can change tables/))
  useRoleStore.getState().setRole('developer')

  get().closeWorkspaceTab(tabId('Orders'))
  get().confirmDiscardAndCloseTabs()
  // Discarding takes the form along with the tab, so a table opened again later starts without it.
  expect([tabTitles(), typedName()]).toEqual([['Items'], undefined])

  get().selectTable(tableOf('Orders'))
  get().keepTableForms('Orders', { addColumn: form })
  // An undefined form means that it was cancelled. Nothing is left to lose, and the tab closes
  // without a question.
  get().keepTableForms('Orders', { addColumn: undefined })
  get().closeWorkspaceTab(tabId('Orders'))
  expect([tabTitles(), get().pendingTabClosePrompt]).toEqual([[], null])
})

test('a save that fails closes nothing and leaves the question open', async () => {
  const saved: string[] = []
  await startQueries({
    savedQueries: {
      save: (input) => {
        // The failure hits the second of three, to show what happens to those before and after it.
        if (input.name === 'Second') throw new Error('The disk is full')
        saved.push(input.name)
        return savedQueryOf(input.name, { name: input.name })
      },
    },
  })
  for (const title of ['First', 'Second', 'Third']) openText(title)
  get().closeAllWorkspaceTabs()
  await get().confirmSaveAndCloseTabs()
  // First is already saved and Third wasn't tried: saves run one after another and stop at the
  // failure. Even the tab of First stays, since tabs close only once all went well.
  expect([saved, tabTitles()]).toEqual([['First'], ['First', 'Second', 'Third']])
  expect(get().pendingTabClosePrompt).not.toBeNull()
  expect(toastTexts()).toEqual(['Could not save "Second"'])
})

test('what is typed while its tab is saved is asked about again', async () => {
  const { reply, arrive } = createLateReply<ReturnType<typeof savedQueryOf>>()
  await startQueries({ savedQueries: { save: () => reply } })
  const sqlTabId = openText('Report')
  get().closeWorkspaceTab(tabId('Report'))
  // Left pending so that the edit below falls between the start of the save and its reply.
  const closed = get().confirmSaveAndCloseTabs()
  get().updateSqlTabContent(sqlTabId, 'SELECT 2')
  arrive(savedQueryOf('q', { name: 'Report' }))
  await closed
  // The reply covers the older text. 'SELECT 2' would be lost by closing, so the prompt comes up
  // again for the same tab.
  expect([tabTitles(), get().pendingTabClosePrompt?.dirtyTabs]).toMatchObject([
    ['Report'],
    [{ title: 'Report' }],
  ])
})

test('a change of connection calls off the saves that have not begun', async () => {
  const saves: string[] = []
  const { reply, arrive } = createLateReply<ReturnType<typeof savedQueryOf>>()
  await startQueries({
    savedQueries: {
      save: ({ name, connectionId }) => {
        saves.push(`${connectionId}: ${name}`)
        return reply
      },
    },
  })
  openText('First')
  openText('Second')
  get().closeAllWorkspaceTabs()
  const closed = get().confirmSaveAndCloseTabs()
  // The save of First is still waiting for its reply here, and Second hasn't begun.
  await get().connectToProfile('b')
  arrive(savedQueryOf('q', { name: 'First' }))
  await closed
  // Second is saved under neither connection; saving it after the switch could have filed it under
  // 'b'.
  expect(saves).toEqual(['a: First'])
})

test('a connection that waits for the answer goes on once all is saved, and not while edits need a review', async () => {
  const { kept } = await startQueries()
  openEditedTable('Orders')
  // This promise settles only after the prompt is answered, so it is kept and awaited later.
  const stayed = get().connectToProfile('b')
  await get().confirmSaveAndCloseTabs()
  // Orders still needs its review, so the switch is called off and 'a' stays active.
  expect(await stayed).toBe(false)
  expect([get().activeConnectionId, tabTitles()]).toEqual(['a', ['Orders']])

  // With the mark removed, the wizard is the only unsaved work left, and that can be saved without
  // a review.
  get().setTableTabDirty('Orders', false)
  await get().openTableInWizard(tableOf('Items'))
  get().setWizardTitle('All items')
  const left = get().connectToProfile('b')
  await get().confirmSaveAndCloseTabs()
  expect(await left).toBe(true)
  // The query belongs to the connection it was made on, although the workbench is on its way to
  // 'b'.
  expect([...kept.values()]).toMatchObject([{ connectionId: 'a', kind: 'wizard', sql: 'Items' }])
})

test('the text whose place the wizard took goes with it, unless it has a tab again', async () => {
  await startQueries()
  const source = get().createSqlTab('Source', 'SELECT 1')
  // Set by hand, as if the wizard had been opened from this text.
  set({ wizardSourceSqlTabId: source })
  get().setActiveView('wizard')
  const wizard = get().activeTabId
  get().closeWorkspaceTab(wizard)
  // Source still has its tab in the strip, so the text must survive the wizard.
  expect(get().sqlTabs.some(({ id }) => id === source)).toBe(true)

  get().setActiveView('wizard')
  // The second round removes that tab but leaves the text, which now nothing but the wizard refers
  // to.
  set(({ workspaceTabs }) => ({
    wizardSourceSqlTabId: source,
    workspaceTabs: workspaceTabs.filter(({ title }) => title !== 'Source'),
  }))
  get().closeWorkspaceTab(get().activeTabId)
  expect(get().sqlTabs.some(({ id }) => id === source)).toBe(false)
  // The reference is cleared as well, so that a later close doesn't look for a text that is gone.
  expect(get().wizardSourceSqlTabId).toBeNull()
})

test('a table that has left the database closes when its tab is chosen', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'), false, { pin: true })
  get().selectTable(tableOf('Items'), false, { pin: true })
  // The new catalog lacks Orders. Its tab is still there and goes only when it is chosen.
  get().applyCatalogUpdate(catalogOf('a', ['Items']))
  get().activateWorkspaceTab(tabId('Orders'))
  expect([tabTitles(), titleInFront()]).toEqual([['Items'], 'Items'])
})

test('tabs are cycled through in their order, both ways', async () => {
  await startQueries()
  get().createSqlTab('First')
  get().createSqlTab('Last')
  const next = (direction: 1 | -1) => {
    get().cycleWorkspaceTab(direction)
    return titleInFront()
  }
  // The order is Overview, First, Last, with Last in front. One step on wraps round to Overview,
  // one back wraps to Last, another reaches First, and one on returns to Last.
  expect([next(1), next(-1), next(-1), next(1)]).toEqual(['Overview', 'Last', 'First', 'Last'])
})

test('a copy of a text is a text of its own', async () => {
  await startQueries()
  // The ending in capitals checks that it is dropped in either case: 'Orders.SQL' gives
  // 'Orders_copy'.
  get().createSqlTab('Orders.SQL', 'SELECT 1', { savedQueryId: 'q' })
  get().duplicateWorkspaceSqlTab(tabId('Orders.SQL'))
  expect(get().sqlTabs.at(-1)).toMatchObject({ title: 'Orders_copy', sql: 'SELECT 1' })
  // Without the link, saving the copy can't write over the query 'q'.
  expect(get().sqlTabs.at(-1)?.savedQueryId).toBeUndefined()
  // The connection is carried over, unlike the link, because the text was written for it.
  get().createSqlTab('Cities', 'SELECT 2', { connectionId: 'federation:s1' })
  get().duplicateWorkspaceSqlTab(tabId('Cities'))
  expect(get().sqlTabs.at(-1)).toMatchObject({ title: 'Cities_copy', connectionId: 'federation:s1' })
})

test('a copy of an unsaved text is unsaved, too', async () => {
  await startQueries()
  openText('Report')
  get().duplicateWorkspaceSqlTab(tabId('Report'))
  get().closeWorkspaceTab(tabId('Report_copy'))
  expect(get().pendingTabClosePrompt?.dirtyTabs).toMatchObject([{ title: 'Report_copy' }])
  // The copy is the active text. Once emptied it has nothing to lose, so it closes without a
  // prompt even though it was changed.
  get().updateSqlTabContent(get().activeSqlTabId, '')
  get().closeWorkspaceTab(tabId('Report_copy'))
  expect(tabTitles()).toEqual(['Report'])
})

test('a mark that stays the same tells nobody', async () => {
  await startQueries()
  get().selectTable(tableOf('Orders'))
  // Counts every notification of the store from here on, which is why the table is opened
  // beforehand.
  let changes = 0
  const stop = useWorkbenchStore.subscribe(() => {
    changes += 1
  })
  // A tab without the mark counts as not dirty, so setting false changes nothing and subscribers
  // aren't called.
  get().setTableTabDirty('Orders', false)
  expect(changes).toBe(0)
  get().setTableTabDirty('Orders', true)
  expect(changes).toBe(1)
  // Otherwise the subscription would live on in the shared store.
  stop()
})
