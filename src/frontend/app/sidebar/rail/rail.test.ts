/*
 * Tests the rail without rendering it: which items a role sees, which one is marked at a given
 * place, what a flyout lists and how it is filtered, and when a bubble opens and closes.
 * contextWith builds a full context from test sources, and a test overrides just the parts it is
 * about. The hover test runs one continuous story on fake time, so its steps depend on those
 * before them.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { buildItemLists, type ItemSources } from '@/frontend/state/items/itemLists'
import { insightOf, routineOf, sourcesWith } from '@/frontend/state/testing/testItems'
import { tableOf } from '@/frontend/state/testing/testWorkbench'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { getVisibleSidebarSections } from '@/shared/roles/roleVisibility'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { buildFlyout, type FlyoutContext, filterRows } from './flyoutContents'
import { createRailHover } from './railHover'
import { listCategoryItems } from './railItems'

/**
 * The place is spread last and so wins over the defaults. The connection 'a' matters to recent
 * use, since the entries are kept per connection.
 */
const contextWith = (more: Partial<ItemSources> = {}, place: Partial<FlyoutContext> = {}): FlyoutContext => {
  const sources = sourcesWith(more)
  return {
    activeView: 'explorer',
    activeConnectionId: 'a',
    activeInsightId: null,
    activeWorksheetId: null,
    selectedTable: null,
    selectedRoutine: null,
    libraryCategory: 'tables',
    connections: [],
    favorites: [],
    mruByConnection: {},
    lists: buildItemLists(sources),
    capabilities: sources.capabilities,
    onJumpToSection: () => {},
    onJumpToConnections: () => {},
    ...place,
  }
}

/**
 * The same preset capabilities choose the sections and build the lists, so both sides see one
 * role.
 */
const itemsOf = (role: WorkspaceRole, place?: Partial<FlyoutContext>) => {
  const capabilities = ROLE_PRESETS[role].defaultCapabilities
  return listCategoryItems(
    getVisibleSidebarSections(role, capabilities),
    contextWith({ capabilities }, place),
  )
}

test.each<[WorkspaceRole, string]>([
  ['developer', 'favorites insights worksheets savedQueries tables views routines localFiles'],
  ['dba', 'favorites tables views routines savedQueries localFiles'],
  ['analyst', 'favorites insights worksheets savedQueries tables views localFiles'],
])('the rail of a %s', (role, ids) => {
  expect(itemsOf(role).map(({ id }) => id)).toEqual(ids.split(' '))
})

const view = { ...tableOf('v'), kind: 'view' as const }

// In the grid a selected view still marks tables, because isPlaceOf looks at the selection just in
// the explorer.
test.each<[Partial<FlyoutContext>, string[]]>([
  [{}, []],
  [{ selectedTable: view }, ['views']],
  [{ selectedTable: view, activeView: 'grid' }, ['tables']],
  [{ activeView: 'wizard' }, ['savedQueries']],
  [{ activeView: 'insights' }, ['insights']],
  [{ activeView: 'library', libraryCategory: 'triggers' }, ['routines']],
])('at %j the rail marks %j', (place, ids) => {
  // Inactive items vanish as empty arrays, so the check fails on an extra mark as well as on a
  // missing one.
  expect(itemsOf('developer', place).flatMap(({ id, active }) => (active ? id : []))).toEqual(ids)
})

test.each([
  [9, 'Open Vuzuveru Library'],
  [150, 'All 150 Vuzuveru'],
])('of %i insights a flyout lists nine', (length, footer) => {
  const savedInsights = Array.from({ length }, (_, at) => insightOf(String(at)))
  const { rows, libraryFooter } = buildFlyout('insights', 'Vuzuveru', contextWith({ savedInsights }))
  expect([rows.length, libraryFooter?.label]).toEqual([9, footer])
})

test('routines of all kinds stand together, the last used first, and are found by their badge too', () => {
  const catalog = catalogWith({
    procedures: [routineOf('procedure', 'B')],
    functions: [routineOf('function', 'A')],
    triggers: [routineOf('trigger', 'C')],
  })
  // The trigger dbo.C is the one routine with a recent entry, which puts it ahead of the other
  // two.
  const mruByConnection = { a: { triggers: [{ itemKey: 'dbo.C', lastAccessedAt: 1, accessCount: 1 }] } }
  const { rows } = buildFlyout('routines', 'Routines', contextWith({ catalog }, { mruByConnection }))
  expect(rows.map(({ label }) => label)).toEqual(['dbo.C', 'dbo.A', 'dbo.B'])
  expect(filterRows(rows, ' PROC ').map(({ label }) => label)).toEqual(['dbo.B'])
})

test('a bubble waits for a rest, then follows at once until the pointer has been away for a while', () => {
  // Fake time drives Date.now as well as the timers; the hover code uses both.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  let shown: string | undefined
  const hover = createRailHover<string>((target) => {
    shown = target
  })
  const leave = (isPinned = false) => hover.leave(() => isPinned)
  // A step runs its act, lets the wait pass in milliseconds and notes what is shown. Opening from
  // cold takes 140, so 139 shows nothing. Leaving closes after 160, and 280 later c still opens at
  // once, as the limit is inclusive; 281 after a dismissal, d has to wait again.
  const story: [act: () => void, wait: number, shown: string | undefined][] = [
    [() => hover.enter('a'), 139, undefined],
    [leave, 500, undefined],
    [() => hover.enter('a'), 140, 'a'],
    [leave, 159, 'a'],
    [() => hover.enter('b'), 0, 'b'],
    [leave, 100, 'b'],
    [hover.stay, 500, 'b'],
    [() => leave(true), 500, 'b'],
    [leave, 160 + 280, undefined],
    [() => hover.enter('c'), 0, 'c'],
    [hover.dismiss, 281, undefined],
    [() => hover.enter('d'), 0, undefined],
  ]
  const seen = story.map(([act, wait]) => {
    act()
    vi.advanceTimersByTime(wait)
    return shown
  })
  expect(seen).toEqual(story.map((step) => step[2]))
})
