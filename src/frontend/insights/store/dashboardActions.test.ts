/*
 * Runs the dashboard actions on the real store against a fake database and a map of stored
 * insights, both made by `start`. A test opens insights as sessions, acts on them and reads the
 * outcome from the store, which shows the session in front; `activateSession` brings another one
 * back. Queries can be held up in between, to test what happens when rows arrive late, out of
 * order or after a change of tab. The checks on `dirty` tell edits, which have to be saved, from
 * changes that leave nothing to save.
 */
import { expect, test, vi } from 'vitest'
import { findScorecardError } from '@/frontend/insights/findScorecardError'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { salesOf, startInsights } from '@/frontend/insights/testing/testInsights'
import { tileToDraft } from '@/frontend/insights/tileDraft'
import { useToasts } from '@/frontend/ui/overlay/toast'
import { normalizeCalendarConfig } from '@/shared/insights/configs/normalizeCalendarConfig'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import { metricOf, tableOf } from '@/shared/insights/testing/testMetrics'
import { recordOf, tileOf } from '@/shared/insights/testing/testTiles'

/**
 * Called again for each look at the store, because a state object that was taken earlier does not
 * show later changes.
 */
const get = useInsightsStore.getState
const sql = (sql: string) => ({ kind: 'sql', sql }) as const
/**
 * Counts by position in the list, which can differ from the order in the layout.
 */
const tileAt = (index: number) => get().draft?.tiles?.[index]

/** A database that can be held up, and that can fail. */
const start = async (...saved: InsightRecord[]) => {
  // The gate starts out open, so queries pass at once until a test calls `hold`.
  const database = { asked: [] as string[], error: '', gate: Promise.resolve() }
  const { stored } = await startInsights({
    query: {
      read: async (request) => {
        // Both are taken before the wait, so a query keeps the gate and the error that were set
        // when it was asked, even if the test changes them meanwhile.
        const { error, gate } = database
        // `push` returns the new length, so the first query gets one row, the second two, and so
        // on. The number of rows tells which query they came from.
        const rowCount = database.asked.push(request.sql)
        await gate
        return { ...salesOf(request, rowCount), ...(error && { error }) }
      },
    },
  })
  for (const record of saved) stored.set(record.id, record)
  await get().loadSavedInsights('a')
  // Closes the gate for queries asked from now on and returns the function that lets them through.
  // The promise runs its callback at once, so `release` is already the real one when it is
  // returned.
  const hold = () => {
    let release = () => {}
    database.gate = new Promise((resolve) => {
      release = resolve
    })
    return release
  }
  return { database, hold, stored }
}

// Tiles a and b have the same source and get the very same dataset, c needs a second query, and d
// has only a blank as its SQL and asks nothing: two queries for four tiles.
test('tiles on one source share a query, and one without a source fails alone', async () => {
  const { database } = await start()
  const tiles = [
    tileOf('a'),
    tileOf('b'),
    tileOf('c', { source: sql('SELECT 2') }),
    tileOf('d', { source: sql(' ') }),
  ]
  await get().openSavedInsight(recordOf('board', { tiles }))
  const { a, b, d } = get().tileDatasets
  expect(database.asked).toHaveLength(2)
  expect(a?.dataset?.rows).toHaveLength(1)
  expect(b?.dataset).toBe(a?.dataset)
  expect([d?.error, d?.loading, get().dirty]).toEqual([
    'No data source configured for this tile.',
    false,
    false,
  ])
})

// Both dashboards have a tile with the id a, so rows that were handed out by tile id alone would
// end up in the copy.
test('rows reach a dashboard that was left meanwhile, and no other with the same tiles', async () => {
  const { hold } = await start()
  const release = hold()
  const opened = get().openSavedInsight(recordOf('board', { tiles: [tileOf('a')] }))
  // This can be awaited while the gate is closed, because a tile with empty SQL sends no query.
  await get().openSavedInsight(recordOf('copy', { tiles: [tileOf('a', { source: sql('') })] }))
  release()
  await opened
  expect(get().tileDatasets.a?.dataset).toBeNull()
  get().activateSession('board')
  expect(get().tileDatasets.a).toMatchObject({ loading: false, dataset: { rows: [{ region: 'R0' }] } })
})

// The first query is held and would bring one row. The second passes and brings two, and these
// must stay when the first one ends after it.
test('of two refreshes the later counts, whichever ends last', async () => {
  const { database, hold } = await start()
  const release = hold()
  const first = get().openSavedInsight(recordOf('board', { tiles: [tileOf('a')] }))
  // The first query must have taken the closed gate before the next line opens a new one, or it
  // would not be held up at all.
  await vi.waitFor(() => expect(database.asked).toHaveLength(1))
  database.gate = Promise.resolve()
  await get().refreshDashboardTiles()
  release()
  await first
  expect(get().tileDatasets.a?.dataset?.rows).toHaveLength(2)
})

test.each([true, false])('a failed refresh keeps the rows if it is asked to: %s', async (preserveOnError) => {
  const { database } = await start()
  await get().openSavedInsight(recordOf('board', { tiles: [tileOf('a')] }))
  database.error = 'Gone'
  await get().refreshDashboardTiles('sqlite', { preserveOnError })
  const entry = get().tileDatasets.a
  expect([entry?.error, entry?.dataset !== null]).toEqual(['Gone', preserveOnError])
})

// The figures belong to the sources of the metrics, not to the tile, whose own source is empty
// here.
test('a scorecard keeps its figures through a failed refresh, and says so until one succeeds', async () => {
  const { database } = await start()
  const scorecardConfig = normalizeScorecardConfig({
    mode: 'multi_metric',
    metrics: [metricOf('m', tableOf('Sales'))],
  })
  const tile = tileOf('a', { visualType: 'scorecard', source: sql(''), scorecardConfig })
  await get().openSavedInsight(recordOf('board', { tiles: [tile] }))
  const refresh = async (error: string) => {
    database.error = error
    await get().refreshDashboardTiles('sqlite', { preserveOnError: true })
    const { scorecardSources } = get()
    return [Object.values(scorecardSources).map(({ ok }) => ok), findScorecardError(tile, scorecardSources)]
  }
  // The source still counts as ok, because its earlier figures are kept, while the error of the
  // failed refresh is reported beside them.
  expect(await refresh('Gone')).toEqual([[true], 'Gone'])
  expect(await refresh('')).toEqual([[true], undefined])
})

// The year goes from 2020 in the saved tile to 2024 from the insight on opening, then to 2022 by
// looking around. Neither the refresh nor the change of tab may bring 2024 back.
test('a newer insight sets the view of its tile once; looking around stays, and is no change', async () => {
  const calendarConfig = normalizeCalendarConfig({ selectedYear: 2024 })
  await start(recordOf('days', { calendarConfig, updatedAt: '2025' }))
  const tile = tileOf('a', {
    sourceInsightId: 'days',
    calendarConfig: { ...calendarConfig, selectedYear: 2020 },
  })
  await get().openSavedInsight(recordOf('board', { tiles: [tile] }))
  expect(tileAt(0)?.calendarConfig?.selectedYear).toBe(2024)

  get().updateTileVisual('a', { calendarConfig: { selectedYear: 2022 } }, { markDirty: false })
  await get().refreshDashboardTiles()
  get().createNewBlankInsight('a')
  get().activateSession('board')
  expect([tileAt(0)?.calendarConfig?.selectedYear, get().dirty]).toEqual([2022, false])
})

// Both tiles start with the same source, but only a follows the insight, so only a may be queried
// again.
test('a tile whose insight is saved with another source is loaded again, and no other', async () => {
  const insight = recordOf('sales')
  const { database } = await start(insight)
  await get().openSavedInsight(
    recordOf('board', { tiles: [tileOf('a', { sourceInsightId: 'sales' }), tileOf('b')] }),
  )
  await get().openSavedInsight(insight)
  get().updateDraft({ source: sql('SELECT 2') })
  await get().saveDraft()
  get().activateSession('board')
  // Forgets the queries made so far, so that the check below sees only those of
  // `loadOutdatedTiles`.
  database.asked = []

  // Not awaited yet: the next line checks that the old rows, which belong to the former source,
  // are gone as soon as loading begins.
  const loaded = get().loadOutdatedTiles()
  expect(get().tileDatasets.a?.dataset).toBeNull()
  // The second call comes while the first is still loading and must not send the same query again.
  await Promise.all([loaded, get().loadOutdatedTiles()])
  expect([database.asked, get().dirty]).toEqual([['SELECT 2'], false])
})

// The first save gives the draft the id saved-1 and ties tile a to it. The second save changes
// that same record, and the tile turns from donut to line with it. Tile b, which was not opened,
// stays a bar chart, and the board now has a change of its own to save.
test('a tile that was opened as an insight follows it from its first save on', async () => {
  const { stored } = await start()
  const board = recordOf('board', { tiles: [tileOf('a'), tileOf('b')] })
  await get().openSavedInsight(board)
  const draft = tileToDraft(tileOf('a'), board)
  await get().openSavedInsight(draft)
  get().setVisualType('donut')
  await get().saveDraft()
  get().setVisualType('line')
  await get().saveDraft()
  expect([...stored.values()]).toMatchObject([{ id: 'saved-1', visualType: 'line' }])
  get().activateSession('board')
  expect(get()).toMatchObject({
    dirty: true,
    draft: { tiles: [{ id: 'a', visualType: 'line', sourceInsightId: 'saved-1' }, { visualType: 'bar' }] },
  })
})

// The record is stored under the id that `tileToDraft` gives, while the tile does not name it yet.
// Saving keeps that id, makes no second record, and ties the tile to it.
test('what an earlier version saved of a tile is the insight that the tile follows', async () => {
  const board = recordOf('board', { tiles: [tileOf('a')] })
  const saved = { ...tileToDraft(tileOf('a'), board), visualType: 'donut' } as const
  const { stored } = await start(saved)
  await get().openSavedInsight(board)
  await get().openSavedInsight(saved)
  get().updateDraft({ name: 'Shares' })
  await get().saveDraft()
  get().activateSession('board')
  expect([...stored.values()]).toMatchObject([{ id: saved.id, name: 'Shares' }])
  expect(tileAt(0)).toMatchObject({ sourceInsightId: saved.id, visualType: 'donut' })
})

test('a tile on a source gets its visual from its rows, and a drag begun before loses nothing of it', async () => {
  await start()
  await get().createNewDashboard('a')
  expect(get().dirty).toBe(false)
  const added = get().addTileFromSource(sql('SELECT 1'), 'Rows')
  // The tile is in the list before its rows arrive, so this copy still has empty shelves, as a
  // drag begun now would. Handing it back later may change only the layout, and must not drop the
  // tile that was added after it.
  const pressed = get().draft?.tiles ?? []
  await added
  await get().addTileFromSavedInsight(recordOf('late'))
  get().updateTilesLayout(pressed.map((tile) => ({ ...tile, layout: { ...tile.layout, col: 6, row: 0 } })))
  expect(tileAt(0)).toMatchObject({ layout: { col: 6 }, encoding: { y: [{ field: 'sales' }] } })
  expect([tileAt(1)?.title, get().dirty]).toEqual(['late', true])
})

// The save begins while the query is still under way. The stored tile must nevertheless have the
// shelves that were filled from the rows, with nothing left to save.
test('a tile on a source has its visual as soon as it has rows, also in a dashboard saved before', async () => {
  const { stored } = await start()
  await get().createNewDashboard('a')
  const added = get().addTileFromSource(sql('SELECT 1'), 'Rows')
  await get().saveDraft()
  await added
  expect([...stored.values()].at(-1)?.tiles).toMatchObject([{ encoding: { y: [{ field: 'sales' }] } }])
  expect(get().dirty).toBe(false)
})

test('a selection has a large table summed up again for its metrics, and reads nothing else anew', async () => {
  const { database } = await start()
  const metric = metricOf('Sales', { ...tableOf('Sales'), valueField: 'sales', maxRows: 1 })
  const scorecardConfig = normalizeScorecardConfig({ mode: 'multi_metric', metrics: [metric] })
  const tiles = [tileOf('bars'), tileOf('card', { visualType: 'scorecard', scorecardConfig })]
  await get().openSavedInsight(recordOf('board', { tiles }), 'sqlite')
  const before = database.asked.length
  // The field is in capitals on purpose: the statement below has to find the column regardless of
  // case and use its own spelling, "region".
  get().toggleCrossFilter({ sourceTileId: 'bars', field: 'REGION', values: ['R0'] })
  await get().loadOutdatedTiles('sqlite')
  // One new statement in all: the sum for the card. The bars are not read again.
  expect(database.asked.slice(before)).toEqual([expect.stringMatching(/SUM.*WHERE "region" = 'R0'/s)])
  get().clearCrossFilters()
  await get().loadOutdatedTiles('sqlite')
  // Clearing the selection adds no statement, since the figures without a selection are still
  // there.
  expect(database.asked).toHaveLength(before + 1)
})

test('a new dashboard takes no dashboard as a tile; a removed tile takes its rows and selection along', async () => {
  await start()
  const insights = [recordOf('board', { tiles: [] }), recordOf('one', { visualType: 'kpi' }), recordOf('two')]
  await get().createNewDashboard('a', insights)
  // Only two of the three insights become tiles: the KPI takes 4 columns and the other chart 6.
  expect(get().draft?.tiles?.map(({ layout }) => layout.colSpan)).toEqual([4, 6])
  const sourceTileId = tileAt(0)?.id ?? ''
  get().toggleCrossFilter({ sourceTileId, field: 'region', values: ['R0'] })
  get().removeTile(sourceTileId)
  // What is left belongs to the remaining tile, which has moved up to the first place.
  expect([Object.keys(get().tileDatasets), get().crossFilters]).toEqual([[tileAt(0)?.id], []])
  expect(tileAt(0)).toMatchObject({ title: 'two', layout: { order: 0 } })
})

/**
 * Runs the action of the newest toast.
 */
const undo = () => useToasts.getState().at(-1)?.action?.run()

test('a removed tile comes back to its dashboard as it was, also from behind another tab', async () => {
  // The orders are 2, 1 and 0 for a, b and c, the reverse of the list, so a mix-up of list
  // position and layout order shows.
  const tiles = ['a', 'b', 'c'].map((id, at) => tileOf(id, { layout: { order: 2 - at } }))
  const board = recordOf('board', { visualType: 'dashboard', tiles })
  await start(board)
  await get().openSavedInsight(board)
  get().removeTile('b')
  expect(get().draft?.tiles?.map(({ layout }) => layout.order)).toEqual([1, 0])
  // An edit between removal and undo has to survive, so undo cannot simply put the former draft
  // back.
  get().updateTile('c', { title: 'Later' })
  await get().openSavedInsight(recordOf('other'))
  undo()
  expect(get().draft?.id).toBe('other')
  get().activateSession('board')
  // The page leaves the others as they are, and scrolls to the last one.
  expect(get().draft?.tiles).toEqual([tiles[0], { ...tiles[2], title: 'Later' }, tiles[1]])
  expect(Object.keys(get().tileDatasets)).toContain('b')

  // With the title back, nothing is left to save, although the list is now a, c, b: the position
  // in the list does not count as a change.
  get().updateTile('c', { title: tiles[2]?.title ?? '' })
  expect(get().dirty).toBe(false)
})

/**
 * Puts each id first in turn, followed by every order of the rest. The empty list has exactly one
 * order, which ends the recursion; four ids give 24.
 */
const ordersOf = (ids: string[]): string[][] =>
  ids.length
    ? ids.flatMap((id) => ordersOf(ids.filter((one) => one !== id)).map((rest) => [id, ...rest]))
    : [[]]

test('removed tiles return to their places in every order, also among tiles that were moved or added', async () => {
  const tiles = [...'abcdyz'].map((id, order) => tileOf(id, { layout: { order } }))
  await start()
  await get().openSavedInsight(recordOf('board', { tiles }))
  // Earlier rounds offered toasts with the same text, so the newest one with this title has to be
  // picked.
  const takeBack = (id: string) => {
    const offer = useToasts.getState().findLast(({ text }) => text.includes(`"${id}"`))
    offer?.action?.run()
  }
  // Sorted by the leading order digit, so the result does not depend on the position in the list.
  // This works as long as orders have one digit.
  const listTiles = () =>
    get()
      .draft?.tiles?.map(({ title, layout }) => `${layout.order}${title}`)
      .sort()
  // Exchanges the places of y and z, which are never removed in the rounds. Doing it twice
  // restores them.
  const swap = () => {
    const [y, z] = ['y', 'z'].map((id) => get().draft?.tiles?.find((tile) => tile.id === id))
    if (y && z)
      get().updateTilesLayout([
        { ...y, layout: z.layout },
        { ...z, layout: y.layout },
      ])
  }

  const orders = ordersOf([...'abcd'])
  for (const removals of orders) {
    const [first = '', ...others] = removals
    for (const returns of orders) {
      // For the removals a, b, c, d this removes a and b, takes a back, then removes c, d and a
      // again. All four are then gone, one of them for the second time, and y and z trade places
      // before the return. Each of the 24 × 24 rounds must end where it began, which is also where
      // the next one starts.
      for (const id of removals.slice(0, 2)) get().removeTile(id)
      takeBack(first)
      for (const id of [...others.slice(1), first]) get().removeTile(id)
      swap()
      for (const id of returns) takeBack(id)
      swap()
      expect(listTiles(), `${removals} ${returns}`).toEqual(['0a', '1b', '2c', '3d', '4y', '5z'])
      expect(get().dirty).toBe(false)
    }
  }

  // Here d has place 3 and z place 5. The new tile comes after y while both are gone, and has to
  // move to 6 once they are back in front of it.
  get().removeTile('d')
  get().removeTile('z')
  await get().addTileFromSavedInsight(recordOf('new'))
  takeBack('d')
  takeBack('z')
  expect(listTiles()).toEqual(['0a', '1b', '2c', '3d', '4y', '5z', '6new'])
})

// Undo restores the shelves alone, so the name given after clearing stays.
test('cleared shelves are filled again, and what was named meanwhile keeps its name', async () => {
  const chart = recordOf('chart', { encoding: { y: [{ field: 'sales' }] } })
  await start(chart)
  await get().openSavedInsight(chart)
  const { encoding } = get().draft ?? {}
  get().clearShelves()
  expect(get().draft?.encoding.y).toEqual([])
  get().updateDraft({ name: 'Named' })
  undo()
  expect(get().draft).toMatchObject({ name: 'Named', encoding })
})

// Two changes come without an edit of the board: the year that was looked at, and the donut from
// the saved insight. They must not count when the draft is compared with what was saved, so
// undoing the new name is enough to have nothing to save.
test('what changes in a dashboard without an edit leaves nothing to save once the edits are taken back', async () => {
  const days = recordOf('days', { calendarConfig: normalizeCalendarConfig({ selectedYear: 2024 }) })
  await start(days)
  const tile = tileOf('a', { sourceInsightId: 'days', calendarConfig: days.calendarConfig })
  await get().openSavedInsight(recordOf('board', { tiles: [tile] }))
  get().updateDraft({ name: 'Calendar' })
  get().updateTileVisual('a', { calendarConfig: { selectedYear: 2022 } }, { markDirty: false })
  await get().openSavedInsight(days)
  get().setVisualType('donut')
  await get().saveDraft()
  get().activateSession('board')
  expect([tileAt(0)?.visualType, get().dirty]).toEqual(['donut', true])
  get().updateDraft({ name: 'board' })
  expect(get().dirty).toBe(false)
})
