/*
 * Checks which entries the command palette offers, how typed text narrows them down, and what
 * choosing an entry does to the stores. The helpers build commands from the workbench state of
 * that very moment, so a test first brings the store into some state, then asks for the commands,
 * and then compares ids or runs onSelect. Tests that touch the store begin with startWorkbench,
 * whose getter is used for later reads.
 */
import { expect, test, vi } from 'vitest'
import { buildItemLists } from '@/frontend/state/items/itemLists'
import { sourcesWith } from '@/frontend/state/testing/testItems'
import { resultOf } from '@/frontend/state/testing/testQueries'
import { profileOf, startWorkbench, tabTitles } from '@/frontend/state/testing/testWorkbench'
import { INITIAL_SQL_TAB } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { useWallboardStore } from '@/frontend/wallboard/wallboardStore'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { listCommandItems } from './commandItems'
import { connectionItem, listObjectItems } from './objectItems'
import { type CommandPaletteItem, matchItems } from './paletteItem'

/**
 * Role and capabilities come from the same preset, so a test can't mix them by accident. The state
 * is read anew at each call, and a list fetched before a store change doesn't follow it.
 */
const commandsOf = (role: WorkspaceRole = 'developer') =>
  listCommandItems({
    state: useWorkbenchStore.getState(),
    role,
    capabilities: ROLE_PRESETS[role].defaultCapabilities,
    kioskActive: false,
  })

/**
 * Gives undefined when the command isn't offered, which tests use to prove absence. Look it up
 * again after each change of state.
 */
const command = (id: string) => commandsOf().find((item) => item.id === `cmd-${id}`)

const idsOf = (items: CommandPaletteItem[]) => items.map(({ id }) => id)

// Blank text and real text follow different rules: two spaces trim to nothing, so the limit is 14
// and Sample Library entries are skipped, while "COMMANDS" is lowered, hits the category and stops
// at 16. "merge sources" is found but "sources merge" isn't, because the words must stand together
// in that order within one field.
test.each<[string, number, string | undefined]>([
  ['  ', 14, 'cmd-role-dba'],
  ['COMMANDS', 16, 'cmd-role-dba'],
  [' meridian ', 1, 'pack'],
  ['merge sources', 1, 'cmd-federation-sandbox'],
  ['appearance immediately', 1, 'cmd-dark'],
  ['sources merge', 0, undefined],
])('"%s" finds %i entries', (typed, count, first) => {
  startWorkbench()
  const pack: CommandPaletteItem = {
    ...connectionItem(profileOf('a')),
    id: 'pack',
    label: 'Meridian',
    category: 'Sample Library',
  }
  // The pack stands first in the list, so a blank query that didn't skip it would return "pack" as
  // its first id instead of "cmd-role-dba".
  const found = matchItems([pack, ...commandsOf()], typed)
  expect([found.length, found[0]?.id]).toEqual([count, first])
})

// The same sources are listed for each role, so the differences come from the preset alone: the
// dba gets no insight, the analyst neither the grid entry nor the function. The comparison covers
// the order of the ids too.
test.each<[WorkspaceRole, string[]]>([
  [
    'developer',
    ['table-sales.Orders', 'grid-sales.Orders', 'view-sales.Totals', 'func-dbo.Rate', 'saved-q', 'insight-i'],
  ],
  ['dba', ['table-sales.Orders', 'grid-sales.Orders', 'view-sales.Totals', 'func-dbo.Rate', 'saved-q']],
  ['analyst', ['table-sales.Orders', 'view-sales.Totals', 'saved-q', 'insight-i']],
])('a %s finds what the role shows', (role, ids) => {
  const { defaultCapabilities: capabilities, defaultTableClickAction } = ROLE_PRESETS[role]
  const habits = { isDataFirst: defaultTableClickAction === 'data', showsSql: true }
  expect(idsOf(listObjectItems(buildItemLists(sourcesWith({ capabilities })), habits))).toEqual(ids)
})

test('commands that need a connection or a hidden tool are left out', async () => {
  const get = startWorkbench()
  const needy = ['cmd-lib-insights', 'cmd-new-dashboard', 'cmd-new-worksheet', 'cmd-wallboard-kiosk']
  // Filtering keeps the order of the command list, so the later comparison with needy also demands
  // that these four come in this order.
  const offered = (role: WorkspaceRole) => idsOf(commandsOf(role)).filter((id) => needy.includes(id))
  expect(offered('developer')).toEqual([])
  await get().connectToProfile('a')
  // The same role is asked before and after connecting, which shows that the connection makes the
  // difference; the dba then gets none of the four even with a connection.
  expect(offered('developer')).toEqual(needy)
  expect(offered('dba')).toEqual([])
})

test('the active connection is shown with its tabs, not connected anew', async () => {
  const get = startWorkbench()
  await get().connectToProfile('a')
  get().createSqlTab('Mine')
  get().setActiveView('home')
  // The spy is set only after the first connect, so a call that it records can come only from
  // onSelect.
  const connectToProfile = vi.spyOn(get(), 'connectToProfile')
  connectionItem(profileOf('a')).onSelect()
  expect(connectToProfile).not.toHaveBeenCalled()
  connectToProfile.mockRestore()
  expect([get().activeView, tabTitles()]).toEqual(['explorer', ['Mine']])
})

test('a result goes to a worksheet with its own source and the SQL that gave its rows', () => {
  startWorkbench()
  const openGridInWorksheet = vi.fn()
  // An empty column list is enough here: one row is what the grid has to offer.
  const resultSets = [{ columns: [], rows: [{ id: 1 }], rowCount: 1 }]
  // The editor text "SELECT 2" differs from the executed "SELECT 1", and the tab's source differs
  // from the active connection "a". A command that took the wrong one of either pair would fail
  // the last assertion.
  const tab = {
    ...INITIAL_SQL_TAB,
    title: 'Report.SQL',
    sql: 'SELECT 2',
    lastExecutedSql: 'SELECT 1',
    connectionId: 'federation:x' as const,
  }
  useWorkbenchStore.setState({
    activeConnectionId: 'a',
    activeView: 'sql',
    sqlTabs: [tab],
    openGridInWorksheet,
  })
  // With no result added to the tab yet, there are no rows to hand over and the command is
  // missing.
  expect(command('active-grid-worksheet')).toBeUndefined()

  useWorkbenchStore.setState({
    sqlTabs: [
      { ...tab, result: { ...resultOf({ connectionId: 'federation:x', sql: 'SELECT 1' }), resultSets } },
    ],
  })
  // The ending is cut from the title whatever its case: "Report.SQL" becomes "Report".
  expect(command('active-grid-worksheet')?.label).toBe('Open Active Grid in Worksheet (Report)')
  command('active-grid-worksheet')?.onSelect()
  // Arrays must agree in length here, so this also proves that there was exactly one call with one
  // argument.
  expect(openGridInWorksheet.mock.calls).toMatchObject([[{ connectionId: 'federation:x', sql: 'SELECT 1' }]])
})

test('the theme picker opens on its palettes, wherever it was last', () => {
  const get = startWorkbench()
  // Opening on another tab and closing again leaves a earlier choice behind, which the command has
  // to override.
  get().openThemePopover({ tab: 'background' })
  get().setThemePopoverOpen(false)
  command('palette')?.onSelect()
  expect(get()).toMatchObject({ themePopoverOpen: true, themePopoverInitialTab: 'palette' })
})

test.each(['role-settings', 'palette', 'quickstart-guide'])(
  'what "%s" opens has no place on a wallboard, so the wallboard ends',
  async (id) => {
    const get = startWorkbench()
    await get().connectToProfile('a')
    // The two flags live in different stores, and the command must clear both.
    get().setPresentMode(true)
    useWallboardStore.setState({ kioskActive: true })
    // Were the command not offered, the optional call would do nothing, both flags would stay true
    // and the assertion would fail.
    command(id)?.onSelect()
    expect([useWallboardStore.getState().kioskActive, get().presentMode]).toEqual([false, false])
  },
)
