/*
 * Pins down the rules of the tab strip and of the usage order with small strips built by hand. The
 * helpers make tabs whose id also serves as title and key, put them behind the overview, and turn
 * a resulting strip back into a short string of ids. Where a change must be refused, the tests ask
 * for the same array and not just an equal one, since callers detect a change by reference.
 */
import { expect, test } from 'vitest'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import {
  closeWorkspaceTab,
  openOrFocusWorkspaceTab,
  reorderWorkspaceTabs,
  replaceWorkspaceTabInPlace,
  togglePinWorkspaceTab,
} from './tabList'
import { pickNextVisibleActiveTabId, pushMru } from './tabMru'
import {
  createInitialWorkspaceTabs,
  type RoutineTab,
  type SqlWorkspaceTab,
  type TableTab,
  type WizardTab,
  type WorkspaceTab,
} from './workspaceTab'

/**
 * The id doubles as `tableFullName`, so two tables match when their ids do, unless `more` sets
 * another name.
 */
const table = (id: string, more: Partial<TableTab> = {}): TableTab => ({
  id,
  kind: 'table',
  title: id,
  tableFullName: id,
  tableSubView: 'schema',
  ...more,
})

const routine = (id: string, more: Partial<RoutineTab> = {}): RoutineTab => ({
  id,
  kind: 'routine',
  title: id,
  routineKey: id,
  routineKind: 'procedure',
  ...more,
})

const sql = (id: string, more: Partial<SqlWorkspaceTab> = {}): SqlWorkspaceTab => ({
  id,
  kind: 'sql',
  title: id,
  sqlTabId: id,
  ...more,
})

const wizard = (id: string): WizardTab => ({ id, kind: 'wizard', title: id })

const strip = (...tabs: WorkspaceTab[]) => [...createInitialWorkspaceTabs(), ...tabs]
/**
 * Leaves out the overview at index 0; the first tab passed to `strip` is therefore at index 1 in
 * the checks below.
 */
const ids = (tabs: WorkspaceTab[]) =>
  tabs
    .slice(1)
    .map(({ id }) => id)
    .join(' ')

test('a preview gives its place to the next of its kind, and its data grid makes it stay', () => {
  const preview = { isPreview: true }
  const start = strip(table('a', preview), routine('r', preview), table('b'))
  // Preview c replaces a, the table preview, and not r, which is a routine. The id a also leaves
  // the usage order.
  const next = openOrFocusWorkspaceTab(start, ['a', 'r'], table('c', preview))
  expect(ids(next.workspaceTabs)).toBe('c r b')
  expect(next.tabMru).toEqual(['c', 'r'])

  // Matches tab c by table name. The empty title falls back to c's own, and the missing preview
  // flag ends the preview.
  const data = table('new', { tableFullName: 'c', tableSubView: 'data', title: '' })
  const opened = openOrFocusWorkspaceTab(next.workspaceTabs, next.tabMru, data)
  expect(opened).toMatchObject({ activeTabId: 'c' })
  expect(opened.workspaceTabs[1]).toMatchObject({ id: 'c', title: 'c', tableSubView: 'data' })
  // Neither c, now permanent, nor the routine preview r can give way to d, so d goes to the end.
  expect(ids(openOrFocusWorkspaceTab(opened.workspaceTabs, [], table('d', preview)).workspaceTabs)).toBe(
    'c r b d',
  )
})

test('focusing a tab keeps its pin, its place and its unsaved mark', () => {
  const start = strip(table('a', { isPinned: true, dirty: true }), table('b'))
  // The id differs from the open tab's, but the table name is still a, so this focuses and doesn't
  // add.
  const { workspaceTabs } = openOrFocusWorkspaceTab(start, [], {
    ...table('a', { isPreview: true }),
    id: 'new',
  })
  expect(workspaceTabs[1]).toMatchObject({ id: 'a', isPinned: true, dirty: true })
  // A preview request doesn't turn a permanent tab back into a preview.
  expect(workspaceTabs[1]?.isPreview).toBeFalsy()
})

test('a procedure and a function of one name have a tab each', () => {
  const { workspaceTabs } = openOrFocusWorkspaceTab(
    strip(routine('total')),
    [],
    routine('f', { routineKey: 'total', routineKind: 'function' }),
  )
  expect(ids(workspaceTabs)).toBe('total f')
})

test('a tab opened after another one stands behind the pinned ones', () => {
  const start = strip(table('a', { isPinned: true }), table('b', { isPinned: true }), table('c'))
  const after = (insertAfterTabId: string) =>
    ids(openOrFocusWorkspaceTab(start, [], table('new'), { insertAfterTabId }).workspaceTabs)
  // The search for a place starts behind the overview and passes the pinned a and b, which leaves
  // the spot before c.
  expect(after('tab-overview')).toBe('a b new c')
  expect(after('c')).toBe('a b c new')
  // An unknown anchor means the end of the strip.
  expect(after('gone')).toBe('a b c new')
})

test('the wizard takes the place of a text, pin included, and is there once', () => {
  const start = strip(sql('s', { isPinned: true }), table('a'), wizard('old'))
  // The older wizard goes away, since there may be one only, and both its id and that of s leave
  // the usage order.
  const { workspaceTabs, tabMru } = replaceWorkspaceTabInPlace(start, ['old', 's', 'a'], 's', wizard('new'))
  expect(ids(workspaceTabs)).toBe('new a')
  expect(workspaceTabs[1]?.isPinned).toBe(true)
  expect(tabMru).toEqual(['new', 'a'])
})

// Tab b is in front in each row; the second value is the tab that closes. The id gone has no open
// tab and must be passed over.
test.each([
  ['the tab used before', 'b', ['b', 'gone', 'a'], 'a'],
  ['the last tab, when nothing is known', 'b', ['b'], 'c'],
  ['the same tab, when another one closes', 'a', ['b', 'a'], 'b'],
])('%s comes to the front', (_, closed, mru, next) => {
  const start = strip(table('a'), table('b'), table('c'))
  expect(closeWorkspaceTab(start, 'b', mru, closed).activeTabId).toBe(next)
})

test('pinned tabs stand first, and the others do not mix with them', () => {
  const start = strip(table('a', { isPinned: true }), table('b'), table('c', { isPreview: true }))
  const pinned = togglePinWorkspaceTab(start, 'c')
  expect(ids(pinned)).toBe('a c b')
  expect(pinned[2]?.isPreview).toBe(false)
  // Unpinned, a drops behind c but stays ahead of b, because the sort keeps the order within a
  // group.
  expect(ids(togglePinWorkspaceTab(pinned, 'a'))).toBe('c a b')
  // Moved to the right, a lands behind its target; moved to the left in the next check, c lands
  // before it.
  expect(ids(reorderWorkspaceTabs(pinned, 'a', 'c'))).toBe('c a b')
  expect(ids(reorderWorkspaceTabs(pinned, 'c', 'a'))).toBe('c a b')
  expect(reorderWorkspaceTabs(pinned, 'b', 'a')).toBe(pinned)
})

test.each([
  ['closed', (tabs: WorkspaceTab[]) => closeWorkspaceTab(tabs, 'a', [], 'tab-overview').workspaceTabs],
  ['unpinned', (tabs: WorkspaceTab[]) => togglePinWorkspaceTab(tabs, 'tab-overview')],
  ['moved', (tabs: WorkspaceTab[]) => reorderWorkspaceTabs(tabs, 'tab-overview', 'a')],
])('the overview is never %s', (_, change) => {
  // Tab a is pinned like the overview, so the rule against mixing groups can't be what refuses the
  // move.
  const tabs = strip(table('a', { isPinned: true }))
  expect(change(tabs)).toBe(tabs)
})

test('the next tab is one that the role shows', () => {
  const capabilities = { ...ROLE_PRESETS.developer.defaultCapabilities, showSqlEditor: false }
  const tabs = strip(table('a'), table('b'), sql('s'))
  // The SQL tab s was used last but is hidden, so a is next. With s alone in the order, the last
  // visible tab b is taken, and with no other tab the overview.
  expect(pickNextVisibleActiveTabId(tabs, ['s', 'a'], capabilities)).toBe('a')
  expect(pickNextVisibleActiveTabId(tabs, ['s'], capabilities)).toBe('b')
  expect(pickNextVisibleActiveTabId(strip(sql('s')), ['s'], capabilities)).toBe('tab-overview')
})

test('the 40 tabs used last are remembered, each once', () => {
  const opened = Array.from({ length: 41 }, (_, number) => `t${number}`)
  // The 41 ids from t0 to t40 push t0 out. The second t40 is already in front and changes nothing.
  const mru = [...opened, 't40'].reduce(pushMru, [])
  expect(mru).toHaveLength(40)
  expect([mru[0], mru.at(-1)]).toEqual(['t40', 't1'])
})
