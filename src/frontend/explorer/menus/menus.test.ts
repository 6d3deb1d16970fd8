/*
 * Tests the menus of items and section heads against the real stores: which entries a role or a
 * read-only source leaves, and what choosing an entry does to favourites and toasts. The tests go
 * through the same path as a click: build the menu, find the row by its label, call its handler.
 * The menu is built again for each look, because a built one keeps its old state.
 */
import { beforeEach, expect, test } from 'vitest'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { groupOf } from '@/frontend/library/testing/testGroup'
import { useRoleStore } from '@/frontend/roles/roleStore'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { insightOf, queryOf, routineOf } from '@/frontend/state/testing/testItems'
import { profileOf, startWorkbench, tableOf, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type MenuEntries, type MenuRow, shownEntries } from '@/frontend/ui/overlay/menuEntry'
import { itemMenu } from './itemMenu'
import { sectionMenu } from './sectionMenu'

/**
 * What remains has a label. A new kind of entry without one must be excluded here too.
 */
const rowsOf = (entries: MenuEntries): MenuRow[] =>
  shownEntries(entries).filter(
    (entry) =>
      entry.kind !== 'separator' &&
      entry.kind !== 'notice' &&
      entry.kind !== 'pills' &&
      entry.kind !== 'heading',
  )

const labels = (entries: MenuEntries) => rowsOf(entries).map(({ label }) => label)

const choose = async (entries: MenuEntries, label: string) => {
  const row = rowsOf(entries).find((entry) => entry.label === label)
  // A submenu has no handler of its own, so its inner entries must be passed in instead. A missing
  // label stops the test by name.
  if (!row || row.kind === 'menu') throw new Error(`No entry "${label}"`)
  await row.onSelect()
  // The entries don't wait for what they start.
  await new Promise((resolve) => setTimeout(resolve))
}

const orders: ExplorerItem = { kind: 'table', table: tableOf('Orders') }

// The stores outlive a test. A star left behind would turn 'Add to Favorites' into 'Remove from
// Favorites' in the next one.
beforeEach(() => {
  useRoleStore.getState().setRole('developer')
  useLibraryStore.setState({ favoritesMap: {} })
})

test('a role without the SQL editor scripts nothing, and is told why it creates nothing', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  expect(labels(itemMenu(orders))).toEqual(expect.arrayContaining(['Count Rows (SQL)', 'Script DROP TABLE…']))

  useRoleStore.getState().setCapabilityOverride('showSqlEditor', false)
  // 'New Table…' does not match this pattern: it stays in the menu, disabled, as the next check
  // shows.
  expect(labels(itemMenu(orders)).filter((label) => /SQL|Script|Query/.test(label))).toEqual([])
  expect(rowsOf(itemMenu(orders)).find(({ label }) => label === 'New Table…')?.disabled).toBe(
    'SQL Editor is disabled in the current workspace role',
  )
})

test('what can only be read has its reason at every entry that creates', async () => {
  const connections = [{ ...profileOf('a'), readOnly: true }]
  const workbench = startWorkbench({ connections: { list: () => connections } })
  await workbench().connectToProfile('a')
  useWorkbenchStore.setState({ connections })
  // The table's menu gives the first two entries and the section head the third. 'New Query' is
  // kept out by the pattern, as it creates no object.
  const creating = [...rowsOf(itemMenu(orders)), ...rowsOf(sectionMenu('views', 0))].filter(({ label }) =>
    /^New (Table|Trigger|View)/.test(label),
  )
  // Label and reason are joined, so an entry wrongly enabled would show up as 'New View… false'.
  expect(creating.map(({ label, disabled }) => `${label} ${disabled}`)).toEqual([
    'New Table… This data source is read-only',
    'New Trigger on Orders… This data source is read-only',
    'New View… This data source is read-only',
  ])
})

test('a star comes and goes from the menu, and tells so', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  await choose(itemMenu(orders), 'Add to Favorites')
  expect(toastTexts()).toContain('Added "Orders" to Favorites')
  await choose(itemMenu(orders), 'Remove from Favorites')
  // The connection's key must go with its last star; an empty list under 'a' would fail.
  expect(useLibraryStore.getState().favoritesMap).toEqual({})
})

test('only procedures are called', async () => {
  startWorkbench()
  // 'Script CALL…' is the wording for dialects other than 'tsql', so the test also depends on the
  // dialect in place after startWorkbench.
  const menuOf = (kind: 'procedure' | 'function') =>
    labels(itemMenu({ kind, routine: routineOf(kind, 'Run') }))
  expect(menuOf('procedure')).toContain('Script CALL…')
  expect(menuOf('function')).not.toContain('Script CALL…')
})

/**
 * Being async, it rejects instead of throwing at the caller, as a failed store action would.
 */
const failing = async () => {
  throw new Error('Disk full')
}

test('what could not be deleted stays a favourite', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  const insight: ExplorerItem = { kind: 'insight', insight: insightOf('i') }
  await choose(itemMenu(insight), 'Add to Favorites')

  // The star may go only once the deletion has succeeded: the first attempt fails and must leave
  // one star, the second succeeds and must leave none.
  useInsightsStore.setState({ deleteInsight: failing })
  await choose(itemMenu(insight), 'Delete')
  expect(toastTexts()).toContain('Disk full')
  expect(useLibraryStore.getState().favoritesMap.a).toHaveLength(1)

  useInsightsStore.setState({ deleteInsight: async () => {} })
  await choose(itemMenu(insight), 'Delete')
  expect(toastTexts()).toContain('Insight deleted')
  expect(useLibraryStore.getState().favoritesMap).toEqual({})
})

test('an item that could not be moved to its group says so', async () => {
  const workbench = startWorkbench()
  await workbench().connectToProfile('a')
  useLibraryStore.setState({
    groupsByConnection: { a: [groupOf('a', 'savedQueries', 'Finance')] },
    assignItems: failing,
  })
  const groups = rowsOf(itemMenu({ kind: 'savedQuery', query: queryOf('q') })).find(
    ({ kind }) => kind === 'menu',
  )
  // Also narrows the type, so that `entries` can be read below.
  if (groups?.kind !== 'menu') throw new Error('No groups')
  expect(labels(groups.entries)).toEqual(['Finance', 'Ungrouped', '+ New Group…'])
  await choose(groups.entries, 'Finance')
  expect(toastTexts()).toContain('Disk full')
})
