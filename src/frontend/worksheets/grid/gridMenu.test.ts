/*
 * Checks the grid menu from outside, through the labels and disabled entries that would be shown:
 * which range it acts on after a click, and what a locked source rules out.
 */
import { beforeEach, expect, test } from 'vitest'
import { shownEntries } from '@/frontend/ui/overlay/menuEntry'
import { toggleSourceLock } from '@/frontend/worksheets/actions/sourceLock'
import { openOrders, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import type { GridSpot } from './gridLayout'
import { openGridMenu } from './gridMenu'

beforeEach(() => startWorksheets())

const menuAt = (id: string, spot: GridSpot) => {
  const entries = shownEntries(openGridMenu(id, spot, () => {})?.entries ?? [])
  return {
    labels: entries.flatMap((entry) => ('label' in entry ? entry.label : [])),
    disabled: entries.flatMap((entry) => ('disabled' in entry && entry.disabled ? entry.label : [])),
  }
}

// B1:D100 covers whole columns, so a click on letter C keeps all three. B1:D9 does not, so a click
// on B selects that column alone.
test.each<[string, GridSpot, string]>([
  ['B1:D100', { kind: 'column', col: 2 }, 'Columns B–D (3)'],
  ['B1:D9', { kind: 'column', col: 1 }, 'Column B · items'],
  ['A2:Z3', { kind: 'row', row: 2 }, 'Rows 2–3 (2)'],
  ['A2:Z3', { kind: 'row', row: 3 }, 'Row 4'],
  ['B2:D9', { kind: 'cell', row: 3, col: 3 }, 'Range B2:D9'],
  ['B2:D9', { kind: 'cell', row: 0, col: 0 }, 'Cell A1'],
])('with %s selected, the menu at %o is that of %s', (selection, spot, heading) => {
  const sheet = openOrders(3)
  sheet.select(selection)
  expect(menuAt(sheet.id, spot).labels[0]).toBe(heading)
})

// The source fills A1:B4. Inserting below row 1 or above row 4 would split it, while its outer
// edges stay open. Row 5 lies outside and loses nothing; column F loses only the sorting, which
// concerns the whole sheet.
test.each<[GridSpot, string[]]>([
  [{ kind: 'row', row: 0 }, ['Cut', 'Paste', 'Insert 1 Row Below', 'Delete Row', 'Clear Row Contents']],
  [{ kind: 'row', row: 3 }, ['Cut', 'Paste', 'Insert 1 Row Above', 'Delete Row', 'Clear Row Contents']],
  [{ kind: 'row', row: 4 }, []],
  [{ kind: 'column', col: 5 }, ['Sort Sheet A → Z', 'Sort Sheet Z → A']],
  [{ kind: 'cell', row: 9, col: 1 }, ['Insert Column Left', 'Delete Column']],
])('at %o the lock disables %o, and says so', (spot, expected) => {
  const { id } = openOrders(3)
  toggleSourceLock(id)
  const { labels, disabled } = menuAt(id, spot)
  // The notice must appear exactly when the lock disables something.
  expect([disabled, labels.includes('Unlock snapshot to edit source')]).toEqual([
    expected,
    expected.length > 0,
  ])
})
