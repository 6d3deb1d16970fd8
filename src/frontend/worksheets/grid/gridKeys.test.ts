/*
 * Plays key presses on a small sheet and compares the selection they leave.
 */
import { expect, test } from 'vitest'
import { pressOf } from '@/frontend/shell/testing/testKeyPress'
import { openOrders, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { handleGridKeyDown } from './gridKeys'

test.each([
  ['A1', 'ArrowUp ArrowLeft', 'A1'],
  ['A1', 'ctrl+ArrowDown', 'A4'],
  ['A4', 'ctrl+ArrowDown', 'A8'],
  ['A8', 'ctrl+ArrowDown ctrl+ArrowDown', 'A100'],
  ['A2', 'ctrl+shift+ArrowRight shift+ArrowDown', 'A2:B3'],
  ['B2:D9', 'ArrowRight', 'C2'],
  ['B2:D9', 'shift+Tab Enter', 'A3'],
  ['D2', 'End', 'B2'],
  ['D6', 'End', 'A6'],
  ['D2', 'shift+Home', 'A2:D2'],
  ['D2', 'ctrl+End', 'B8'],
  ['D20', 'ctrl+End', 'B20'],
  ['A1', 'shift+PageDown shift+PageDown', 'A1:A21'],
  ['D2', 'ctrl+a', 'A1:B8'],
  ['D2', 'ctrl+a ctrl+A', 'A1:Z100'],
  ['D2', 'ctrl+alt+a', 'D2'],
])('from %s, %s selects %s', (from, keys, selected) => {
  startWorksheets()
  const sheet = openOrders(3)
  // Leaves a gap between the orders, which end in row 4, and row 8. Ctrl+ArrowDown thus has three
  // stops to show: the end of a block, the next filled cell and the sheet's last row.
  sheet.enter({ A8: 'note' })
  sheet.select(from)
  // The table joins keys with a plus, but `pressOf` is given them parted by spaces.
  for (const key of keys.split(' ')) handleGridKeyDown(sheet.id, pressOf(key.replaceAll('+', ' ')))
  expect(sheet.selected()).toBe(selected)
})
