/*
 * Drives the insights store through its own actions, against a back end that the tests control,
 * and checks what the front tab, the background tabs and the stored records hold afterwards. The
 * front tab is read from the top level of the state, and the others from `sessions`. Replies that
 * arrive on command let a test choose the order in which loads, saves and lists end, which is
 * where most of the rules are at stake. All tests use the one store of the module, so each begins
 * by starting its insights.
 */
import { expect, test } from 'vitest'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { createLateReply, tableOf } from '@/frontend/state/testing/testWorkbench'
import { useToasts } from '@/frontend/ui/overlay/toast'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { QueryResult } from '@/shared/data/queryResult'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import type { MapConfig } from '@/shared/insights/mapConfig'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { metricOf, queryOf } from '@/shared/insights/testing/testMetrics'
import { recordOf } from '@/shared/insights/testing/testTiles'
import { useInsightsStore } from './insightsStore'
import { salesOf, savedFrom, startInsights } from './testing/testInsights'

const { getState: get } = useInsightsStore

/**
 * Without a session key, the store itself decides which tab the table opens in.
 */
const openTable = (name: string, sessionKey?: string) =>
  get().openFromTable('a', tableOf(name), 'sqlite', sessionKey)

const rows = (rowCount = 2) => salesOf({ connectionId: 'a', sql: '' }, rowCount)

/** A back end that answers its statements when the test says so, the first one first. */
const startSlowly = async (answers: Parameters<typeof startInsights>[0] = {}) => {
  // The iterator is shared by all reads, so the nth statement waits for the nth reply. From the
  // fifth on, statements are answered at once with two rows.
  const replies = Array.from({ length: 4 }, () => createLateReply<QueryResult>())
  const waiting = replies.values()
  const read = () => waiting.next().value?.reply ?? rows()
  // Given answers come last, so a `query` among them would replace the slow one.
  const backEnd = await startInsights({ query: { read }, ...answers })
  return { ...backEnd, arrive: replies.map(({ arrive }) => arrive) }
}

/**
 * Finds background tabs only, since the front tab is not kept in `sessions`.
 */
const titleOf = (sessionKey: string) => get().sessions[sessionKey]?.draft.name

test('a table opens on the chart that fits it', async () => {
  const { executed } = await startInsights()
  const opened = openTable('Orders')
  // Checked before the rows are awaited: the name and the loading state must not wait for the back
  // end.
  expect(get()).toMatchObject({ draft: { name: 'Orders Insight' }, dirty: true, datasetLoading: true })
  await opened
  expect(executed).toEqual(['SELECT * FROM "Orders" LIMIT 5000'])
  expect(get()).toMatchObject({
    datasetLoading: false,
    datasetError: null,
    dataset: { rows: [{ region: 'R0', sales: 0 }, {}] },
    draft: { visualType: 'bar', encoding: { x: { field: 'region' }, y: [{ field: 'sales' }] } },
  })
})

test('rows that come late reach the tab that asked for them, and no other', async () => {
  const { arrive } = await startSlowly()
  const orders = openTable('Orders', 'orders')
  const items = openTable('Items', 'items')
  arrive[0]?.(rows(7))
  await orders
  // Items is in front by now and still waiting, so the seven rows of Orders may only show up in
  // its background entry.
  expect(get()).toMatchObject({ draft: { name: 'Items Insight' }, dataset: null, datasetLoading: true })
  expect(get().sessions.orders).toMatchObject({ dataset: { rows: { length: 7 } }, datasetLoading: false })

  // The tabs swap places before the second answer, so now Items is filled in the background.
  get().activateSession('orders')
  arrive[1]?.(rows(3))
  await items
  expect(get().dataset?.rows).toHaveLength(7)
  get().activateSession('items')
  expect(get().dataset?.rows).toHaveLength(3)
})

test('of two loads of one insight the later one counts, whichever ends last', async () => {
  const { arrive } = await startSlowly()
  const first = openTable('Orders')
  const second = get().setSourceMaxRows(10_000)
  // The second load ends first with nine rows. The two rows of the first come afterwards and must
  // be dropped.
  arrive[1]?.(rows(9))
  await second
  arrive[0]?.(rows(2))
  await first
  expect(get()).toMatchObject({ dataset: { rows: { length: 9 } }, datasetLoading: false })
  expect(get().draft?.encoding.x?.field).toBe('region')
})

test('an insight saved while it loads is stored with the visual that its first rows give it', async () => {
  const { arrive, stored } = await startSlowly()
  const opened = openTable('Orders')
  // The save ends while the rows are still out, and the tab moves on to the key "saved-1". The
  // rows then have to find it under that key.
  await get().saveDraft()
  expect(get()).toMatchObject({ activeSessionKey: 'saved-1', datasetLoading: true, dirty: false })
  arrive[0]?.(rows())
  await opened
  expect(get()).toMatchObject({ datasetLoading: false, dirty: false, draft: { name: 'Orders Insight' } })
  // The first save had no fields to store, so the store must have saved once more by itself when
  // the rows came.
  expect(stored.get('saved-1')?.encoding.x?.field).toBe('region')
})

test('so is one whose first rows come during the save', async () => {
  const replies = [createLateReply<InsightRecord>(), createLateReply<InsightRecord>()]
  const inputs: InsightRecordInput[] = []
  // `push` returns the new length, so the first save gets reply 0 and the second reply 1.
  const save = (input: InsightRecordInput) => replies[inputs.push(input) - 1]?.reply ?? savedFrom(input, 'x')
  const { arrive } = await startSlowly({ insights: { save } })
  const opened = openTable('Orders')
  const saved = get().saveDraft()
  // The rows arrive while the first save is still pending, which sets this case apart from the one
  // above.
  arrive[0]?.(rows())
  await expect.poll(() => get().datasetLoading).toBe(false)
  // Each round waits until the store has sent its next save and only then answers it, so the
  // second save can't start before the first has ended.
  for (const [index, { arrive }] of replies.entries()) {
    await expect.poll(() => inputs.length).toBe(index + 1)
    // Closing the tab asks nothing between the two saves: the user has changed nothing.
    expect(get().untouched).toBeNull()
    const [input] = inputs.slice(index)
    if (input) arrive(savedFrom(input, 'new'))
  }
  await Promise.all([saved, opened])
  // The second save carries the id that the first one returned. Without it, the same insight would
  // be stored twice.
  expect(inputs.map(({ id, encoding }) => [id, encoding.x?.field])).toEqual([
    [undefined, undefined],
    ['new', 'region'],
  ])
  expect(get().dirty).toBe(false)
})

test('a choice made during the save, before the first rows, is left for the user to save', async () => {
  const { reply, arrive: finish } = createLateReply<void>()
  const inputs: InsightRecordInput[] = []
  const save = async (input: InsightRecordInput) => {
    inputs.push(input)
    await reply
    return savedFrom(input, 'new')
  }
  const { arrive } = await startSlowly({ insights: { save } })
  const opened = openTable('Orders')
  const saved = get().saveDraft()
  // Falls between the start of the save and its end, so it isn't part of what was sent.
  get().setVisualType('pivot_grid')
  arrive[0]?.(rows())
  await expect.poll(() => get().datasetLoading).toBe(false)
  finish()
  await Promise.all([saved, opened])
  // Had the user chosen nothing, a second save would follow by itself. Here it must not, as it
  // would store a choice that the user never saved.
  expect(inputs).toHaveLength(1)
  expect(get()).toMatchObject({ dirty: true, draft: { visualType: 'pivot_grid' } })
})

test('what the user decides while the rows are on their way stays', async () => {
  const { arrive } = await startSlowly()
  const opened = openTable('Orders')
  get().updateDraft({ name: 'Revenue' })
  get().setVisualType('pivot_grid')
  arrive[0]?.(rows())
  await opened
  // The rows still fill in the fields, but on the shelves of the chosen pivot, and the typed name
  // is not replaced by a generated one.
  expect(get().draft).toMatchObject({
    name: 'Revenue',
    visualType: 'pivot_grid',
    encoding: { pivotRows: [{ field: 'region' }] },
  })
})

test('a failed refresh keeps the rows; a table that opens at the second try gets its chart', async () => {
  // Read anew for each request, so assigning it switches the back end between failing and working.
  let error: string | undefined = 'Too slow'
  await startInsights({ query: { read: (request) => ({ ...salesOf(request), error }) } })
  await openTable('Orders')
  // The error counts although the reply also has rows: none of them are shown.
  expect(get()).toMatchObject({ datasetError: 'Too slow', dataset: null, draft: { name: 'Orders Insight' } })
  error = undefined
  await get().refreshActiveDataset()
  expect(get()).toMatchObject({ datasetError: null, draft: { encoding: { x: { field: 'region' } } } })
  error = 'Gone'
  await get().refreshActiveDataset()
  expect(get()).toMatchObject({ datasetError: 'Gone', dataset: { rows: { length: 2 } } })
})

test('signing in fills the tabs that could not load, also in the background, and leaves the others alone', async () => {
  let isSignedIn = true
  const asked: string[] = []
  const read = (request: QueryRequest) => {
    if (!isSignedIn) throw new Error('Sign in')
    // Reached only when signed in, so the list holds the statements that were answered, not those
    // that failed.
    asked.push(request.sql)
    return salesOf(request)
  }
  await startInsights({ query: { read } })
  await openTable('Items', 'items')
  isSignedIn = false
  await openTable('Orders', 'orders')
  get().activateSession('items')
  expect(get().sessions.orders?.datasetError).toContain('Sign in')

  isSignedIn = true
  await get().retryFailedLoads('a', 'sqlite')
  // Items appears once, from its first load: a tab that has its rows is not read again.
  expect(asked).toEqual(['SELECT * FROM "Items" LIMIT 5000', 'SELECT * FROM "Orders" LIMIT 5000'])
  expect(get().sessions.orders).toMatchObject({
    datasetError: null,
    draft: { encoding: { x: { field: 'region' } } },
  })
})

test('open insights turn to what has been stored anew, but keep unsaved changes', async () => {
  const { stored, executed } = await startInsights()
  for (const name of ['Orders', 'Items']) {
    await openTable(name, name)
    await get().saveDraft()
  }
  get().updateDraft({ name: 'Mine' })
  // Changes the records behind the store's back, as if they had been delivered from elsewhere.
  for (const insight of stored.values()) stored.set(insight.id, { ...insight, name: 'As delivered' })
  await get().loadSavedInsights('a')
  // Emptied so that the last check counts only what `showStored` runs: two statements, with two
  // tabs open.
  executed.length = 0
  await get().showStored('a', 'sqlite')
  expect(get().draft?.name).toBe('Mine')
  expect(Object.values(get().sessions).map(({ draft }) => draft.name)).toEqual(['As delivered'])
  expect(executed).toHaveLength(2)
})

test("a sandbox's tables are read in its own dialect, and its insights stay out of the list", async () => {
  const { executed } = await startInsights()
  // Matches the "1" in "federation:1" below, which marks the sandbox as the current one.
  useFederationStore.setState({ sessionId: '1' })
  await openTable('Orders')
  await get().saveDraft()
  await get().openFromTable('federation:1', tableOf('Items'), 'tsql')
  // T-SQL has no LIMIT, so this shows that the dialect passed in gave way to the sandbox's own.
  expect(executed.at(-1)).toBe('SELECT * FROM "Items" LIMIT 5000')
  await get().saveDraft()
  expect(get().savedInsights.map(({ connectionId }) => connectionId)).toEqual(['a'])
})

test('an empty tab shows nothing of the others', async () => {
  await startInsights()
  await openTable('Orders', 'orders')
  // No tab has this key yet, so activating it opens an empty one and sends Orders to the
  // background.
  get().activateSession('empty')
  expect(get()).toMatchObject({ draft: null, dataset: null, dirty: false })
  get().activateSession('orders')
  expect(get().dataset?.rows).toHaveLength(2)
  // Leaving the empty tab keeps no entry for it.
  expect(Object.keys(get().sessions)).toEqual([])
})

test('from the studio, another table takes the place of an insight that nobody has worked on', async () => {
  await startInsights()
  await openTable('Orders')
  const ordersKey = get().activeSessionKey
  await openTable('Items')
  // No session is left over, and `lastMove` tells that the tab of Orders became that of Items.
  expect(get()).toMatchObject({ sessions: {}, lastMove: { from: ordersKey, to: get().activeSessionKey } })

  // Choosing a visual counts as work, so the next table must open beside this insight instead of
  // replacing it.
  get().setVisualType('pivot_grid')
  const itemsKey = get().activeSessionKey ?? ''
  await openTable('Customers')
  expect(titleOf(itemsKey)).toBe('sales by region')
  expect(get().draft).toMatchObject({ name: 'Customers Pivot', visualType: 'pivot_grid' })
})

test('a saved chart has nothing to save once a change is taken back, also one made during a save', async () => {
  await startInsights()
  await openTable('Orders')
  await get().saveDraft()
  get().setVisualType('geo_region')
  // Moving the map alone asks for no save, and must not keep the insight dirty once it is a bar
  // chart again.
  get().updateMapConfig({ viewport: { zoom: 3 } }, { markDirty: false })
  expect(get().dirty).toBe(true)
  get().setVisualType('bar')
  expect(get().dirty).toBe(false)

  get().updateDraft({ name: 'Sales' })
  // This save sends "Sales", and the name changes again before it ends. From then on "Sales" is
  // the clean state, and the older "sales by region" counts as a change.
  const saving = get().saveDraft()
  get().updateDraft({ name: 'Sales 2' })
  await saving
  get().updateDraft({ name: 'sales by region' })
  expect(get().dirty).toBe(true)
  get().updateDraft({ name: 'Sales' })
  expect(get().dirty).toBe(false)
})

// Each case pairs an edit with the step that undoes it. The last one is undone through the action
// of the newest toast, as a user would do it.
test.each<[string, edit: () => void, takeBack: () => void]>([
  ['its name', () => get().updateDraft({ name: 'Map' }), () => get().updateDraft({ name: 'map' })],
  [
    'its mode',
    () => get().updateMapConfig({ mode: 'bubbles' }),
    () => get().updateMapConfig({ mode: 'choropleth' }),
  ],
  [
    'its scope',
    () => get().updateMapConfig({ scope: 'europe', viewport: undefined }),
    () => get().updateMapConfig({ scope: 'auto', viewport: undefined }),
  ],
  ['its kind', () => get().setVisualType('geo_points'), () => get().setVisualType('geo_region')],
  ['what its shelves held', () => get().clearShelves(), () => useToasts.getState().at(-1)?.action?.run()],
])('a saved map that is moved has nothing to save once %s is back', async (_, edit, takeBack) => {
  // Moves the map as the view itself does, without marking the insight as changed.
  const move = (zoom: number) => get().updateMapConfig({ viewport: { zoom } }, { markDirty: false })
  await startInsights()
  const mapConfig: MapConfig = {
    scope: 'auto',
    mode: 'choropleth',
    locationField: 'region',
    viewport: { zoom: 1 },
  }
  await get().openSavedInsight(recordOf('map', { visualType: 'geo_region', mapConfig }))
  move(2)
  edit()
  // Moved once before the edit and once after it, so neither the viewport at the time of the edit
  // nor the latest one may decide whether there is something to save.
  move(3)
  get().setStreetBasemapEnabled(true)
  expect(get().dirty).toBe(true)
  takeBack()
  // Clean although the zoom is 3 and was saved as 1, and although the street tiles were switched
  // on in between.
  expect(get()).toMatchObject({ dirty: false, draft: { mapConfig: { locationField: 'region' } } })
})

/** A back end whose saves end when the test says so. */
const startSlowSaves = async () => {
  // One reply serves all saves: after it has arrived, later saves end without waiting.
  const { reply, arrive } = createLateReply<void>()
  const save = async (input: InsightRecordInput) => {
    await reply
    return savedFrom(input, 'saved')
  }
  await startInsights({ insights: { save } })
  return arrive
}

test('a save that ends after a change of tabs leaves the other tab alone', async () => {
  const finishSaves = await startSlowSaves()
  await openTable('Orders', 'orders')
  const saving = get().saveDraft()
  // Brings Items to the front while the save of Orders is still out.
  await openTable('Items', 'items')
  get().updateDraft({ name: 'My items' })
  finishSaves()
  await saving
  // The front tab keeps its own name, its unsaved state and its missing id. Only `lastMove` tells
  // that the other tab changed its key.
  expect(get()).toMatchObject({
    activeSessionKey: 'items',
    activeInsightId: null,
    draft: { name: 'My items' },
    dirty: true,
    lastMove: { from: 'orders', to: 'saved' },
  })
  expect(get().sessions).toMatchObject({ saved: { activeInsightId: 'saved', dirty: false } })
  // The entry has moved to the new key; one left under "orders" would be a second tab for the same
  // insight.
  expect(Object.keys(get().sessions)).toEqual(['saved'])
})

test('edits made during a save stay unsaved, and the next save stores them in the same insight', async () => {
  const finishSaves = await startSlowSaves()
  await openTable('Orders')
  const first = get().saveDraft()
  get().updateDraft({ name: 'Later' })
  // Asked for before the first save has returned an id. It has to wait for that id, or it would
  // create a second insight.
  const second = get().saveDraft()
  finishSaves()
  await first
  // The id of the first save is taken over, but the later name is neither overwritten nor taken
  // for saved.
  expect(get()).toMatchObject({ draft: { id: 'saved', name: 'Later' }, dirty: true })
  expect(await second).toMatchObject({ id: 'saved', name: 'Later' })
  expect(get()).toMatchObject({ activeInsightId: 'saved', dirty: false })
})

test('an insight whose save succeeded counts as saved, also when the list fails', async () => {
  let fails = false
  await startInsights({
    insights: {
      list: () => {
        // Switched on only after the start, so that just the reload of the list around the save
        // fails.
        if (fails) throw new Error('Gone')
        return []
      },
    },
  })
  await openTable('Orders')
  fails = true
  get().updateDraft({ name: '  ' })
  await get().saveDraft()
  // The list holds the insight although it could not be read again, and the blank name was
  // replaced on saving.
  expect(get()).toMatchObject({
    activeInsightId: 'saved-1',
    dirty: false,
    savedInsights: [{ id: 'saved-1', name: 'Untitled Insight' }],
  })
})

test('a save that fails leaves everything unsaved', async () => {
  const save = () => {
    throw new Error('Disk full')
  }
  await startInsights({ insights: { save } })
  await openTable('Orders')
  // The error also reaches the caller, so that it can be shown.
  await expect(get().saveDraft()).rejects.toThrow('Disk full')
  expect(get()).toMatchObject({ activeInsightId: null, dirty: true })
})

test('a new name holds in the tab too, in front or not, and its next save keeps it', async () => {
  const { stored } = await startInsights()
  await openTable('Orders', 'orders')
  await get().saveDraft()
  await openTable('Items', 'items')
  // Orders is in the background here, and the spaces around the name are trimmed.
  await get().renameInsight('saved-1', ' Revenue ')
  get().activateSession('saved-1')
  expect(get()).toMatchObject({ draft: { name: 'Revenue' }, dirty: false })
  get().setVisualType('line')
  // Saves another change from the tab. A draft that still had the old name would undo the renaming
  // in the stored record.
  await get().saveDraft()
  expect(stored.get('saved-1')?.name).toBe('Revenue')
  // A blank name is refused, with null as the answer.
  expect(await get().renameInsight('saved-1', '  ')).toBeNull()
})

test('edits that are taken back after a new name leave only another name to save', async () => {
  await startInsights()
  await openTable('Orders')
  await get().saveDraft()
  get().setVisualType('line')
  // Stores the name while the change to a line chart is still unsaved, so the clean state moves in
  // its name only.
  await get().renameInsight('saved-1', 'Revenue')
  get().setVisualType('bar')
  expect(get().dirty).toBe(false)
  // The former name is now a change like any other.
  get().updateDraft({ name: 'Orders Insight' })
  expect(get().dirty).toBe(true)
})

test('a deleted insight is gone from its tab', async () => {
  await startInsights()
  await openTable('Orders', 'orders')
  await get().saveDraft()
  await openTable('Items', 'items')
  // Deletes a background tab first; the front tab gets its turn below. In both cases `to` is null,
  // since no tab takes over.
  await get().deleteInsight('saved-1')
  expect(get()).toMatchObject({ sessions: {}, savedInsights: [], lastMove: { from: 'saved-1', to: null } })
  await get().saveDraft()
  await get().deleteInsight('saved-2')
  expect(get()).toMatchObject({ draft: null, dataset: null, lastMove: { from: 'saved-2', to: null } })
})

test('a deleted insight stays out of a list that is on its way', async () => {
  const late = createLateReply<InsightRecord[]>()
  let isLate = false
  await startInsights({ insights: { list: () => (isLate ? late.reply : []) } })
  await openTable('Orders')
  const saved = await get().saveDraft()
  isLate = true
  // Both are started without waiting, so the deletion runs while the list asked for around the
  // save is still out.
  const changes = [get().saveDraft(), get().deleteInsight('saved-1')]
  // Delivers a list that still contains the insight, after both calls have begun. The deletion has
  // to outlast it.
  setTimeout(() => late.arrive(saved ? [saved] : []))
  await Promise.all(changes)
  expect(get().savedInsights).toEqual([])
})

test("the list is the active connection's, whichever answer comes last", async () => {
  const late = createLateReply<InsightRecord[]>()
  await startInsights({ insights: { list: (connectionId) => (connectionId === 'b' ? late.reply : []) } })
  await openTable('Orders')
  const first = get().loadSavedInsights('b')
  await get().loadSavedInsights('c')
  // The answer for "b" comes after that for "c" and holds an insight, so the list would not be
  // empty if late answers were accepted.
  late.arrive([await get().saveDraft()].filter((saved) => saved !== null))
  await first
  expect(get().savedInsights).toEqual([])
})

test('moving a map and its street tiles asks for no save; a corrected field does, and finds its place', async () => {
  const { stored } = await startInsights()
  await openTable('Orders')
  get().setVisualType('geo_points')
  await get().saveDraft()
  get().updateMapConfig({ viewport: { zoom: 3 } }, { markDirty: false })
  get().setStreetBasemapEnabled(true)
  expect(get()).toMatchObject({
    dirty: false,
    draft: { mapConfig: { viewport: { zoom: 3 }, basemap: 'online_street' } },
  })
  // Unlike moving the map, this changes how the locations are read, so it does ask for a save.
  await get().overrideFieldClassification('region', { geoRole: 'city' })
  expect(get()).toMatchObject({
    dirty: true,
    classifiedFields: [{ name: 'region', kind: 'geo', geoRole: 'city' }, {}],
    draft: { mapConfig: { locationField: 'region', locationRole: 'city' } },
  })
  // The map was saved before it was moved, and the move has not been stored since.
  expect(stored.get('saved-1')?.mapConfig).not.toHaveProperty('viewport')
})

// Metrics are taken over only if the rows come from the same connection and have the column that
// the metrics are bound to. The rows here have `region` but no `country`.
test.each([
  ['a', 'region', true],
  ['a', 'country', false],
  ['b', 'region', false],
])("rows from %s take over a scorecard's metrics by %s: %s", async (connectionId, metricField, isTaken) => {
  await startInsights()
  get().createNewBlankInsight('a', 'scorecard')
  get().updateScorecardConfig({
    mode: 'single_query',
    periodLabel: 'Q3',
    singleQueryBindings: { metricField, actualField: 'region' },
  })
  const [resultSet] = rows(3).resultSets
  if (resultSet) await get().openFromResultSet(connectionId, { kind: 'sql', sql: 'SELECT 1' }, resultSet)
  // The period label serves as a marker: it survives only if the old configuration was kept.
  expect(get().draft?.scorecardConfig?.periodLabel === 'Q3').toBe(isTaken)
})

test("a scorecard whose metrics read other rows keeps its tab, and gives a query's rows none of them", async () => {
  await startInsights()
  // The metric has a query of its own, which differs from the "SELECT 1" whose rows are opened
  // below.
  const metrics = [metricOf('Revenue', queryOf('Sales', 'SELECT 2'))]
  const scorecardConfig = normalizeScorecardConfig({ mode: 'multi_metric', metrics })
  const source = { kind: 'sql', sql: '' } as const
  await get().openSavedInsight(recordOf('board', { visualType: 'scorecard', source, scorecardConfig }))
  const [resultSet] = rows(3).resultSets
  if (resultSet) await get().openFromResultSet('a', { kind: 'sql', sql: 'SELECT 1' }, resultSet)
  expect(get().draft?.scorecardConfig?.metrics ?? []).toEqual([])
  // Nobody has worked on the scorecard, yet it isn't replaced: it moves to the background under
  // its own key.
  expect(Object.keys(get().sessions)).toEqual(['board'])
})

test('rows from elsewhere are shown as they are, in the kind of visual at hand', async () => {
  const { executed } = await startInsights()
  get().createNewBlankInsight('a', 'pivot_grid')
  expect(get()).toMatchObject({ draft: { name: 'Untitled Pivot View' }, dirty: false })
  // More than the 5000 rows that a table is limited to when it opens. They must neither be cut nor
  // be read again.
  const [resultSet] = rows(6_000).resultSets
  if (resultSet) await get().openFromResultSet('a', { kind: 'sql', sql: 'SELECT 1' }, resultSet, 9)
  expect(get()).toMatchObject({
    draft: { name: 'Pivot Breakdown', encoding: { pivotRows: [{ field: 'region' }] } },
    dataset: { truncated: false, executionTimeMs: 9, resolvedSql: 'SELECT 1' },
  })
  // They take the place of the empty insight.
  expect([executed, get().sessions]).toEqual([[], {}])
})

test('a saved card that counts its rows opens as it was saved', async () => {
  await startInsights()
  // No measure at all means that the card counts rows. Filling in a suggested field on opening
  // would change its figure and make it dirty.
  await get().openSavedInsight(
    recordOf('rows', { visualType: 'kpi', source: { kind: 'sql', sql: 'SELECT 1' }, encoding: { y: [] } }),
  )
  expect(get()).toMatchObject({
    dirty: false,
    dataset: expect.anything(),
    draft: { visualType: 'kpi', encoding: { y: [] } },
  })
})
