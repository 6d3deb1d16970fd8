/*
 * Drives the saved query actions of the workbench store from the outside: opening, saving,
 * renaming, deleting and listing, in both the SQL editor and the wizard. `startQueries` starts the
 * store and returns a getter for its state, and `kept`, the map of stored queries that the
 * assertions compare with what the tabs show. Where timing matters, `createLateReply` holds back a
 * save or a list, the test acts in the meantime, and `arrive` lets the reply through. The
 * statements between the unawaited call and `arrive` are therefore the case under test, and their
 * order must stay as it is.
 */
import { expect, test } from 'vitest'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { showToast } from '@/frontend/shell/toasts'
import { savedQueryOf, startQueries } from '@/frontend/state/testing/testQueries'
import { createLateReply, tableOf, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { SavedQuery } from '@/shared/queries/savedQuery'

/**
 * The card lies at x 24. The test of moved cards goes to 400 and back to 24, so this number is the
 * unmoved position there.
 */
const ir: QueryGraphIr = {
  ...blankWizardIr('sqlite'),
  tables: [
    { id: 't', schema: '', name: 'Orders', alias: 'o', position: { x: 24, y: 20 }, selectedColumns: [] },
  ],
}
/**
 * A query stored with its graph, whose SQL is just `Orders`. The plain text counterpart,
 * `savedQueryOf('q')`, is named `Query q` and holds `SELECT 'q'`, which several tests type back in
 * literally.
 */
const visual = savedQueryOf('v', { kind: 'wizard', preferredMode: 'wizard', sql: 'Orders', queryGraphIr: ir })

/**
 * Gives undefined when no tab matches the active id, which is why callers fall back to an empty id
 * or object.
 */
const activeSqlTab = () => {
  const { sqlTabs, activeSqlTabId } = useWorkbenchStore.getState()
  return sqlTabs.find(({ id }) => id === activeSqlTabId)
}

/**
 * Joins kind and title, so that one comparison covers the order of the tabs, their number and
 * whether each is an editor or a wizard.
 */
const shownTabs = () =>
  useWorkbenchStore.getState().workspaceTabs.map(({ kind, title }) => `${kind} ${title}`)

test('a new SQL tab is saved under its title, then saved over', async () => {
  const { workbench, kept } = await startQueries()
  // The ending `.SQL` is not part of the saved name: `Report.SQL` is stored, and then titled, as
  // `Report`.
  const id = workbench().createSqlTab('Report.SQL', 'SELECT 1')
  await workbench().saveSqlTab(id)
  workbench().updateSqlTabContent(id, 'SELECT 2')
  // The first save linked the tab to its record, so this one must overwrite it: one entry is left,
  // holding `SELECT 2`.
  await workbench().saveSqlTab(id)
  expect([...kept.values()]).toMatchObject([
    { name: 'Report', sql: 'SELECT 2', connectionId: 'a', kind: 'sql' },
  ])
  expect(workbench().savedQueries).toHaveLength(1)
  expect(activeSqlTab()).toMatchObject({ title: 'Report', dirty: false })
  expect(toastTexts()).toEqual(['Saved "Report"'])
})

// Query `q` belongs to connection `a`, while the SQL tab opened from it stays around after the
// switch to `b`.
test('a text that outlived its connection is saved as a new query of the next one', async () => {
  const { workbench, kept } = await startQueries({ saved: [savedQueryOf('q')] })
  await workbench().openSavedQuery(savedQueryOf('q'))
  const sourceSqlTabId = activeSqlTab()?.id ?? ''
  await workbench().connectToProfile('b')

  // The wizard is handed `q` as its saved query although `b` is active now. Neither the wizard's
  // save nor the tab's may write to that record, so two new ones appear under `b` and `q` keeps
  // its text.
  await workbench().openSqlInWizard('SELECT 1', 'sqlite', { savedQueryId: 'q', sourceSqlTabId })
  await workbench().saveWizardQuery('From the wizard')
  await workbench().saveSqlTab(sourceSqlTabId)
  expect([...kept.values()]).toMatchObject([
    savedQueryOf('q'),
    { name: 'From the wizard', connectionId: 'b' },
    { name: 'Query q', connectionId: 'b' },
  ])
})

test('what is typed during a save is still unsaved afterwards', async () => {
  const reply = createLateReply<SavedQuery>()
  const { workbench } = await startQueries({ savedQueries: { save: () => reply.reply } })
  const id = workbench().createSqlTab('Draft', 'SELECT 1')
  // Not awaited, so that the edit below falls between the sending of `SELECT 1` and the reply.
  const save = workbench().saveSqlTab(id)
  workbench().updateSqlTabContent(id, 'SELECT 12')
  reply.arrive(savedQueryOf('q', { name: 'Draft' }))
  await save
  // The tab takes the id from the reply but keeps the newer text. It must stay dirty, because
  // `SELECT 12` has not been stored.
  expect(activeSqlTab()).toMatchObject({ savedQueryId: 'q', sql: 'SELECT 12', dirty: true })
  expect(workbench().workspaceTabs.at(-1)).toMatchObject({ title: 'Draft', dirty: true })
})

test('a save in haste keeps the name that a rename is bringing, and the id that the first save is bringing', async () => {
  const { workbench, kept } = await startQueries({ saved: [savedQueryOf('q')] })
  await workbench().openSavedQuery(savedQueryOf('q'))
  // Both calls start in the same tick. If the save used the title it saw at its start, it would
  // write `Query q` back over the new name `Two`.
  await Promise.all([
    workbench().renameSavedQuery('q', 'Two'),
    workbench().saveSqlTab(activeSqlTab()?.id ?? ''),
  ])
  const id = workbench().createSqlTab('Draft', 'SELECT 1')
  // The second save begins before the first has brought an id. Unless it waits for that id, it
  // creates another record, and `kept` would hold three queries instead of two.
  await Promise.all([workbench().saveSqlTab(id, 'Report'), workbench().saveSqlTab(id)])
  expect([...kept.values()].map(({ name }) => name)).toEqual(['Two', 'Report'])
})

// Between the request to save and the answer with a name, the connection may change, even back to
// the one the query came from.
test('a text that gets a name never replaces the saved query of a connection opened meanwhile', async () => {
  const query = savedQueryOf('q')
  const { workbench, kept } = await startQueries({ saved: [query] })
  await workbench().openSavedQuery(query)
  const { id = '' } = activeSqlTab() ?? {}
  workbench().updateSqlTabContent(id, 'Mine')
  await workbench().connectToProfile('b')
  // Its name is asked for here.
  await workbench().connectToProfile('a')
  // With `a` active again, the id `q` exists in the current list once more. The edited text still
  // goes into a new record, and the stored text of `q` stays as it was.
  await workbench().saveSqlTab(id, 'Copy')
  expect([...kept.values()].map(({ sql }) => sql)).toEqual([query.sql, 'Mine'])
})

test('a letter typed and erased leaves nothing to save', async () => {
  const { workbench } = await startQueries({ saved: [savedQueryOf('q')] })
  await workbench().openSavedQuery(savedQueryOf('q'))
  const { id = '' } = activeSqlTab() ?? {}
  // Returns the dirty flag of the SQL tab next to the workspace tab that shows it, since the two
  // are kept separately and have to agree after each edit.
  const type = (sql: string) => {
    workbench().updateSqlTabContent(id, sql)
    return [activeSqlTab()?.dirty, workbench().workspaceTabs.at(-1)]
  }
  expect(type('SELECT')).toMatchObject([true, { dirty: true }])
  expect(type("SELECT 'q'")).toMatchObject([false, { dirty: false }])
  type('SELECT 2')
  await workbench().saveSqlTab(id)
  // Saving moved the point of comparison to `SELECT 2`, so the text that was clean two edits ago
  // now counts as a change.
  expect(type("SELECT 'q'")).toMatchObject([true, { dirty: true }])
  await workbench().deleteSavedQueries(['q'])
  // `SELECT 2` was the last stored text, but with the record deleted there is nothing left to be
  // equal to, and the tab stays dirty.
  expect(type('SELECT 2')).toMatchObject([true, { dirty: true }])
})

test('a saved query that is changed in one place is shown so in the other, but for unsaved changes', async () => {
  const text = savedQueryOf('q')
  const { workbench } = await startQueries({
    saved: [visual, text],
    designer: { parseSqlToIr: () => blankWizardIr('sqlite') },
  })
  await workbench().openSavedQuery(visual, false, 'sql')
  const { id = '' } = activeSqlTab() ?? {}
  // The same query is now open in the wizard as well, and the id of its SQL tab was noted above to
  // check that this very tab is updated later.
  await workbench().openSavedQuery(visual)
  await workbench().openTableInWizard(tableOf('Items'))
  await workbench().saveWizardQuery()
  await workbench().openSavedQuery({ ...visual, sql: 'Orders,Items' }, false, 'sql')
  expect(activeSqlTab()).toMatchObject({ id, sql: 'Orders,Items', dirty: false })

  workbench().updateSqlTabContent(id, 'SELECT 2')
  await workbench().saveSqlTab(id)
  // The wizard follows the editor's save some time after `saveSqlTab` has resolved, so its SQL is
  // polled for. The parser here returns a blank graph, hence the empty `tables`. The view stays
  // `sql`: the wizard is updated without coming to the front.
  await expect.poll(() => workbench().wizardSql).toBe('SELECT 2')
  expect(workbench()).toMatchObject({ wizardIr: { tables: [] }, wizardDirty: false, activeView: 'sql' })

  workbench().updateSqlTabContent(id, 'Mine')
  // The stored text is `SELECT 2` at this point. A refresh may replace the text of an unchanged
  // tab, but not `Mine`.
  await workbench().refreshSavedQueries()
  expect(activeSqlTab()).toMatchObject({ sql: 'Mine', dirty: true })
})

test('a text with changes is never saved over one that came after it, such as with a project', async () => {
  const query = savedQueryOf('q')
  const list = createLateReply<SavedQuery[]>()
  // Lets the lists load at once during the setup and holds them back only for the last connection.
  let isLate = false
  const { workbench, kept } = await startQueries({
    saved: [query],
    savedQueries: { list: () => (isLate ? list.reply : [...kept.values()]) },
  })
  await workbench().openSavedQuery(query)
  const { id = '' } = activeSqlTab() ?? {}
  workbench().updateSqlTabContent(id, 'Mine')
  // Written straight into storage, as if from outside the program. The name changed but the text
  // did not, so the tab with edits takes the new title and keeps its link.
  kept.set('q', { ...query, name: 'Renamed' })
  await workbench().refreshSavedQueries()
  expect(activeSqlTab()).toMatchObject({ savedQueryId: 'q', title: 'Renamed' })
  await workbench().connectToProfile('b')

  kept.set('q', { ...query, sql: 'Theirs' })
  isLate = true
  const connecting = workbench().connectToProfile('a')
  // Waits for the moment when `a` is active but its list has not arrived. The save then starts
  // without knowing that the stored text has become `Theirs`.
  await expect.poll(() => workbench().activeConnectionId).toBe('a')
  const saving = workbench().saveSqlTab(id)
  list.arrive([...kept.values()])
  await Promise.all([connecting, saving])
  // The save did not overwrite the newer text: `Mine` went into a record of its own.
  expect([...kept.values()].map(({ sql }) => sql)).toEqual(['Theirs', 'Mine'])
})

// The last column says whether moving a card counts as an unsaved change. It does where the
// positions come from a stored graph, and not where the graph was parsed from text.
test.each([
  ['a saved visual query are saved with it', visual, true],
  ['a text were placed by the program', savedQueryOf('q'), false],
])('the cards of %s', async (_, query, isAsked) => {
  const { workbench, kept } = await startQueries({ saved: [query], designer: { parseSqlToIr: () => ir } })
  await workbench().openSavedQuery(query, false, 'wizard')
  const place = (x: number) =>
    workbench().moveWizardTables(ir.tables.map((table) => ({ ...table, position: { x, y: 20 } })))
  place(400)
  expect(workbench().wizardDirty).toBe(isAsked)
  // Back at the stored position the wizard is clean again, so the flag comes from a comparison and
  // not from the mere fact of a move.
  place(24)
  expect(workbench().wizardDirty).toBe(false)
  place(400)
  // An explicit save stores the position in both cases, even where the move alone did not mark the
  // wizard as dirty.
  await workbench().saveWizardQuery()
  expect(kept.get(query.id)?.queryGraphIr?.tables[0]?.position.x).toBe(400)
})

test('a failed save keeps the tab unsaved and says why', async () => {
  const { workbench } = await startQueries({
    savedQueries: {
      // Throws at once instead of returning a rejected promise. The action has to turn this into
      // null and a message as well.
      save: () => {
        throw new Error('The disk is full.')
      },
    },
  })
  const id = workbench().createSqlTab('Draft')
  workbench().updateSqlTabContent(id, 'SELECT 1')
  expect(await workbench().saveSqlTab(id)).toBeNull()
  expect([activeSqlTab()?.dirty, toastTexts()]).toEqual([true, ['The disk is full.']])
})

test("a connection's late list of saved queries is not shown under the next one", async () => {
  const late = createLateReply<SavedQuery[]>()
  let isLate = false
  const { workbench } = await startQueries({
    savedQueries: { list: (connectionId) => (isLate && connectionId === 'a' ? late.reply : []) },
  })
  // Switched on only after the start, so that the first list of `a` loads normally and just the
  // refresh below hangs.
  isLate = true
  const refresh = workbench().refreshSavedQueries()
  await workbench().connectToProfile('b')
  late.arrive([savedQueryOf('q')])
  await refresh
  // The reply for `a` arrives when `b` is active and must be dropped, or `b` would list a query
  // that is not its own.
  expect(workbench().savedQueries).toEqual([])
})

test('a visual query stays one in the editor until its text changes', async () => {
  const { workbench, kept } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual, false, 'sql')
  const { id = '' } = activeSqlTab() ?? {}
  // Saving unchanged text keeps the kind and the graph. Once the text is `SELECT 2` the graph no
  // longer describes it, so the next save stores a plain `sql` query without one.
  await workbench().saveSqlTab(id)
  expect(kept.get('v')).toMatchObject({ kind: 'wizard', queryGraphIr: ir })
  workbench().updateSqlTabContent(id, 'SELECT 2')
  await workbench().saveSqlTab(id)
  expect(kept.get('v')).toMatchObject({ kind: 'sql', queryGraphIr: undefined })
})

test('a saved query moves between editor and wizard in one tab', async () => {
  const { workbench } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual, false, 'sql')
  // Without a mode given, the visual query opens in the wizard and its editor tab goes away. The
  // way back does the same in reverse.
  await workbench().openSavedQuery(visual)
  expect(workbench()).toMatchObject({ activeView: 'wizard', wizardSavedQueryId: 'v', wizardDirty: false })
  expect(shownTabs()).toEqual(['overview Overview', 'wizard Query v'])
  await workbench().openSavedQuery(visual, false, 'sql')
  expect(shownTabs()).toEqual(['overview Overview', 'sql Query v'])
  // One entry besides the query's own: going there and back has not left a second copy of the text
  // behind.
  expect(workbench().sqlTabs).toHaveLength(2)
})

test('the wizard leaves a SQL tab with unsaved edits alone', async () => {
  const { workbench } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual, false, 'sql')
  const { id = '' } = activeSqlTab() ?? {}
  workbench().updateSqlTabContent(id, 'my edits')
  await workbench().openSavedQuery(visual, false, 'wizard')
  expect(shownTabs()).toEqual(['overview Overview', 'sql Query v', 'wizard Query v'])
  // Without a source tab the wizard has nowhere to write back to. Its SQL therefore opens in a tab
  // of its own, and `my edits` survives.
  expect(workbench().wizardSourceSqlTabId).toBeNull()
  await workbench().openWizardSqlInEditor()
  expect(
    workbench()
      .sqlTabs.map(({ sql }) => sql)
      .slice(1),
  ).toEqual(['my edits', 'Orders'])
})

test('the wizard saves its graph together with the SQL of that graph', async () => {
  const written = createLateReply<{ sql: string }>()
  const { workbench, kept } = await startQueries({ designer: { emitSql: () => written.reply } })
  // Left unawaited, because the SQL for the new graph is still pending. The save has to wait for
  // it, or it would store the graph with older SQL.
  void workbench().openTableInWizard(tableOf('Orders'))
  const save = workbench().saveWizardQuery()
  written.arrive({ sql: 'SELECT * FROM Orders' })
  await save
  expect([...kept.values()]).toMatchObject([
    { name: 'Orders_query', sql: 'SELECT * FROM Orders', queryGraphIr: { tables: [{ name: 'Orders' }] } },
  ])
  expect(workbench()).toMatchObject({ wizardDirty: false, wizardSavedQueryId: 'new0' })
})

test('a query opened in the wizard during a save is not taken for the saved one', async () => {
  const reply = createLateReply<SavedQuery>()
  const { workbench } = await startQueries({ saved: [visual], savedQueries: { save: () => reply.reply } })
  await workbench().openTableInWizard(tableOf('Items'))
  const save = workbench().saveWizardQuery()
  // Gives the save a turn of the event loop to get as far as its held reply before another query
  // is opened.
  await new Promise((resolve) => setTimeout(resolve))
  const opening = workbench().openSavedQuery(visual)
  // The wizard still holds unsaved work, so opening another query asks first. The answer must be
  // given before `opening` is awaited, or the test would hang.
  useQuestions.getState()[0]?.answer(true)
  await opening
  reply.arrive(savedQueryOf('items'))
  await save
  // The reply belongs to the `Items` query that has left the wizard. Taking its id would make the
  // next save of `Query v` overwrite the wrong record.
  expect(workbench()).toMatchObject({ wizardSavedQueryId: 'v', wizardTitle: 'Query v' })
})

test('a role without the wizard opens every query in the editor', async () => {
  const { workbench } = await startQueries({ saved: [visual] })
  useRoleStore.getState().setCapabilityOverride('showBrackwell', false)
  // The wizard is asked for by name, and the missing capability still outweighs the request.
  await workbench().openSavedQuery(visual, false, 'wizard')
  expect(workbench().activeView).toBe('sql')
  // The role store is shared by the tests here, so the override is taken back.
  useRoleStore.getState().resetOverrides()
})

test('"Run" of a menu that outlived its connection runs nothing', async () => {
  const { workbench, executed } = await startQueries()
  await workbench().openSavedQuery(savedQueryOf('q'), true)
  await workbench().connectToProfile('b')
  // The query belongs to `a` and the active connection is `b`. Only the first call, made while `a`
  // was active, may reach the database.
  await workbench().openSavedQuery(savedQueryOf('q'), true)
  expect(executed).toEqual(["a: SELECT 'q'"])
})

test('renaming and deleting reach the tabs of a saved query', async () => {
  const { workbench } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual, false, 'sql')
  // The spaces around the name are trimmed before it is stored and shown.
  await workbench().renameSavedQuery('v', ' Orders ')
  expect(shownTabs()).toEqual(['overview Overview', 'sql Orders'])
  await workbench().deleteSavedQueries(['v'])
  // The tab outlives its record: title and text stay, the link goes, and the text counts as
  // unsaved.
  expect(activeSqlTab()).toMatchObject({
    title: 'Orders',
    sql: 'Orders',
    dirty: true,
    savedQueryId: undefined,
  })
  expect(workbench().savedQueries).toEqual([])
})

test('a visual query whose edits are taken back after a new name has nothing to save', async () => {
  const { workbench } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual)
  const { wizardIr } = workbench()
  await workbench().setWizardIr(blankWizardIr('sqlite'))
  // Falls between the edit and its undoing. The state that the wizard compares itself with has to
  // learn the new title, or the restored graph would still look changed.
  await workbench().renameSavedQuery('v', 'Sales')
  await workbench().setWizardIr(wizardIr)
  expect(workbench()).toMatchObject({ wizardTitle: 'Sales', wizardDirty: false })
})

test('the copies of a deleted query that are still open count as unsaved work, and only those', async () => {
  const { workbench } = await startQueries({ saved: [visual, savedQueryOf('q')] })
  await workbench().openSavedQuery(savedQueryOf('q'))
  // Disconnecting takes the text of `q` off the tab strip, so when `q` is deleted later, no open
  // tab shows it and it must not be reported as unsaved. The wizard still shows `v`, so that copy
  // does count.
  await workbench().disconnectActive()
  await workbench().connectToProfile('a')
  await workbench().openSavedQuery(visual)
  await workbench().deleteSavedQueries(['q'])
  await workbench().deleteSavedQueries(['v'])
  expect(workbench().sqlTabs.some(holdsUnsavedText)).toBe(false)
  expect(workbench().workspaceTabs.at(-1)).toMatchObject({ kind: 'wizard', dirty: true })
})

test('a stored graph that is not whole gives way to its SQL', async () => {
  // Parsed from a string because a table without any fields would not pass the type check.
  const damaged = { ...visual, queryGraphIr: JSON.parse('{"tables":[{}]}') }
  const { workbench } = await startQueries({ saved: [damaged], designer: { parseSqlToIr: () => ir } })
  await workbench().openSavedQuery(damaged, false, 'sql')
  // The editor drops the damaged graph instead of carrying it along, and the wizard then rebuilds
  // one by parsing the SQL.
  expect(activeSqlTab()?.originWizardIr).toBeUndefined()
  await workbench().openSavedQuery(damaged)
  expect(workbench().wizardIr.tables).toMatchObject([{ name: 'Orders' }])
})

test('an emptied canvas is not saved over its query', async () => {
  const { workbench, kept } = await startQueries({ saved: [visual] })
  await workbench().openSavedQuery(visual)
  await workbench().setWizardIr(blankWizardIr('sqlite'))
  // An empty graph has no SQL, so the save ends with null and a message, and the record keeps its
  // graph.
  expect(await workbench().saveWizardQuery()).toBeNull()
  expect(kept.get('v')).toEqual(visual)
  expect(toastTexts()).toEqual(['Nothing to save yet: the visual query has no SQL'])
})

test('lists that fail to load say so, whatever message follows', async () => {
  const list = () => Promise.reject(new Error('The disk is gone.'))
  const { workbench } = await startQueries({ savedQueries: { list }, insights: { list } })
  await workbench().connectToProfile('b')
  showToast('Something else')
  // Sorted because the two lists fail independently of each other, so the order of their messages
  // is not fixed.
  await expect
    .poll(() => toastTexts().toSorted())
    .toEqual(['Failed to load insights', 'Failed to load saved queries', 'Something else'])
})
