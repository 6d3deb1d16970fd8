/*
 * Tests editing cells from the first key to the commit, along with pointing at references,
 * switching sheets, undo and the source lock. The tests drive the same actions as the interface,
 * on a blank sheet or on a sheet of orders, then read the cells, the selection or the open draft.
 * Several rely on a blank sheet ending at row 100.
 */
import { beforeEach, expect, test } from 'vitest'
import { toastTexts } from '@/frontend/state/testing/testWorkbench'
import { selectionAt } from '@/frontend/worksheets/session'
import { coordAt, openBlank, openOrders, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import type { CellFormat, NumberFormat } from '@/shared/worksheets/cellFormat'
import { setCellInput, startFormulaBarEdit, updateDraft, wrapActiveCellWithIferror } from './editing'
import { applyFormatToSelection } from './formatting'
import { commitEdit, redo, undo } from './mutateWorkbook'
import {
  cycleRefAbsolute,
  setFormulaPointRange,
  stepFormulaPoint,
  toggleManualFormulaCaretMode,
} from './pointing'
import { findScene } from './scene'
import { jumpToAddress } from './selecting'
import { addSheet, deleteSheet, renameSheet, selectSheet } from './sheets'
import { sortActiveColumn } from './sorting'
import { toggleSourceLock } from './sourceLock'
import { deleteRow } from './structure'

beforeEach(() => startWorksheets())

/**
 * Undefined while no edit is open, which is how a refused edit is recognized.
 */
const draftOf = (id: string) => findScene(id)?.session.editing?.draftText

// Each row gives a label, the input, the cell's earlier format, the stored text and the number
// format afterwards. Typing 12% stores 0.12 and sets the percent format, but not over a format
// that is already there.
test.each<[string, string, CellFormat | undefined, string, NumberFormat | undefined]>([
  ['a share', '12%', undefined, '0.12', 'percent'],
  ['a share in a cell with a format', '12%', { numberFormat: 'currency' }, '0.12', 'currency'],
  ['a formula left open', ' =SUM(1,2 ', undefined, '=SUM(1,2)', undefined],
  ['a formula as text', "'=A1", undefined, "'=A1", 'text'],
  ['blanks', '   ', undefined, '   ', undefined],
])('%s is committed', (_, input, format, stored, numberFormat) => {
  const sheet = openBlank()
  if (format) applyFormatToSelection(sheet.id, format)
  sheet.type('A1', input)
  commitEdit(sheet.id)
  expect([sheet.typed('A1'), sheet.cell('A1')?.format?.numberFormat, sheet.selected()]).toEqual([
    [stored],
    numberFormat,
    'A2',
  ])
})

test.each(['02134', '=A1', "'s-Hertogenbosch"])('the text %s stays text, looked at or edited', (name) => {
  const sheet = openOrders(0, { rows: [{ name }] })
  const before = sheet.cell('A2')
  startFormulaBarEdit(sheet.id)
  commitEdit(sheet.id, 'right')
  // The very same object, not just an equal one: a commit without a change must not replace the
  // cell or add a step to undo.
  expect(sheet.cell('A2')).toBe(before)
  expect([sheet.selected(), sheet.scene().session.undoStack]).toEqual(['B2', []])

  sheet.type('A2')
  // Now the text does change, and it still must not turn into a number or a formula: 02134 becomes
  // the text 021341.
  updateDraft(sheet.id, `${draftOf(sheet.id)}1`, 0, 0)
  commitEdit(sheet.id)
  expect(sheet.shown('A2')).toEqual([`${name}1`])
})

test('an empty text has nothing to edit', () => {
  expect(openOrders(0, { rows: [{ name: '' }] }).typed('A2')).toEqual([''])
})

// The 100 goes to order 1 before the sort, which puts that order last. Row 3 is then order 3,
// which gets the 7 before the deletion of row 2 takes order 2 away.
test('an open edit reaches its own record before a sort or a deletion moves it', () => {
  const sheet = openOrders(3)
  sheet.type('B2', '100')
  sortActiveColumn(sheet.id, 'asc')
  sheet.type('B3', '7')
  deleteRow(sheet.id, 1)
  commitEdit(sheet.id)
  expect(sheet.shown('A2:B3')).toEqual(['order 3', '7', 'order 1', '100'])
})

test('arrows point, Shift stretches, F4 pins and F2 gives the arrows to the caret', () => {
  const { id, type } = openBlank()
  type('B2', '=')
  // Steps are rows, then columns. Pointing starts from the edited cell B2. A step without `extend`
  // drops the range, and a jump goes to the last row and drops the pins. Once the caret has the
  // arrows, a step leaves the draft alone, until an opening bracket makes room for a reference
  // again: up from B2 is B1.
  const drafts = [
    () => stepFormulaPoint(id, [1, 0]),
    () => stepFormulaPoint(id, [1, 0], { extend: true }),
    () => stepFormulaPoint(id, [0, 1]),
    () => cycleRefAbsolute(id, 3),
    () => stepFormulaPoint(id, [1, 0], { jump: true }),
    () => updateDraft(id, '=C1+', 4, 4),
    () => toggleManualFormulaCaretMode(id),
    () => stepFormulaPoint(id, [1, 0]),
    () => updateDraft(id, '=C1+(', 5, 5),
    () => stepFormulaPoint(id, [-1, 0]),
  ].map((key) => {
    key()
    return draftOf(id)
  })
  expect(drafts).toEqual([
    '=B3',
    '=B3:B4',
    '=C3',
    '=$C$3',
    '=C100',
    '=C1+',
    '=C1+',
    '=C1+',
    '=C1+(',
    '=C1+(B1',
  ])
})

test('a formula points into another sheet and comes home; plain text is committed by the switch', () => {
  const sheet = openBlank()
  const home = sheet.scene().sheet.id
  addSheet(sheet.id)
  const plan = sheet.scene().sheet.id
  renameSheet(sheet.id, plan, 'Q3 Plan')
  sheet.type('B3', '5')
  // The 5 in B3 is still an open edit here. The switch has to commit it, or the sum below would
  // not be 6.
  selectSheet(sheet.id, home)
  sheet.type('A1', '=1+')
  selectSheet(sheet.id, plan)
  setFormulaPointRange(sheet.id, selectionAt(coordAt('B3')))
  sheet.type('B3')
  commitEdit(sheet.id)
  expect([sheet.scene().sheet.id, sheet.typed('A1'), sheet.shown('A1')]).toEqual([
    home,
    ["=1+'Q3 Plan'!B3"],
    ['6'],
  ])
  // Names are compared without regard to case, so "sheet1" collides with Sheet1 and gets a number.
  // The formula follows the new name.
  renameSheet(sheet.id, plan, 'sheet1')
  expect(sheet.typed('A1')).toEqual(["=1+'sheet1 (2)'!B3"])
  deleteSheet(sheet.id, plan)
  expect(sheet.shown('A1')).toEqual(['#REF!'])
})

test('the selection stays inside whichever sheet is shown', () => {
  const sheet = openOrders(5000)
  const long = sheet.scene().sheet.id
  addSheet(sheet.id)
  const short = sheet.scene().sheet.id
  // The sheet of orders has more than 5,000 rows and the blank one 100, so row 5000 must come back
  // to row 100, whether the long sheet is left or deleted.
  for (const leave of [() => selectSheet(sheet.id, short), () => deleteSheet(sheet.id, long)]) {
    jumpToAddress(sheet.id, { sheetName: 'ORDERS', start: coordAt('B5000') })
    expect(sheet.selected()).toBe('B5000')
    leave()
    expect(sheet.selected()).toBe('B100')
  }
})

test('the lock refuses an edit of the source and says why', () => {
  const sheet = openOrders(2)
  toggleSourceLock(sheet.id)
  sheet.type('B3', '9')
  expect([draftOf(sheet.id), toastTexts()]).toEqual([
    undefined,
    ['Source cells are locked — click 🔒 to unlock local edits'],
  ])
  // Two orders take up rows 2 and 3, so row 4 lies below the source and can be edited.
  sheet.type('B4', '9')
  expect(draftOf(sheet.id)).toBe('9')
})

test('input is filled down with its references, and wrapped', () => {
  const sheet = openBlank()
  // Three rows from B99 would end at B101, but the fill stops at the sheet's last row and the
  // selection covers just the two filled cells. A99 moves along to A100, while `$A$1` stays.
  setCellInput(sheet.id, coordAt('B99'), '=$A$1/A99', { fillDownRowCount: 3 })
  expect([sheet.typed('B99:B101'), sheet.selected()]).toEqual([['=$A$1/A99', '=$A$1/A100', ''], 'B99:B100'])
  // Wraps the active cell alone, so B100 still shows the error of dividing by the empty A100.
  wrapActiveCellWithIferror(sheet.id)
  expect([sheet.typed('B99'), sheet.shown('B99:B100')]).toEqual([['=IFERROR($A$1/A99, 0)'], ['0', '#DIV/0!']])
})

test('sixty steps can be undone, results included; a new change ends the way forward', () => {
  const sheet = openBlank({ B1: '=A1*2' })
  // Of 61 steps the oldest is dropped. Undoing 70 times therefore ends at the state after the
  // first step, with 1 and 2, and the surplus calls do nothing.
  for (let step = 1; step <= 61; step++) sheet.enter({ A1: String(step) })
  for (let step = 0; step < 70; step++) undo(sheet.id)
  expect(sheet.shown('A1:B1')).toEqual(['1', '2'])
  redo(sheet.id)
  expect(sheet.shown('A1:B1')).toEqual(['2', '4'])
  sheet.enter({ A1: '0' })
  expect(sheet.scene().session.redoStack).toEqual([])
})

// Z100 is the last cell of a blank sheet. Going down from it adds row 101, and going right from
// Z101 adds column AA, then AB.
test('a list and a row go on past the edges of a new sheet', () => {
  const sheet = openBlank()
  for (const text of ['a', 'b', 'c']) {
    sheet.type(text === 'a' ? 'Z100' : sheet.selected(), text)
    commitEdit(sheet.id, text === 'a' ? 'down' : 'right')
  }
  expect([sheet.shown('Z100:AA101'), sheet.selected()]).toEqual([['a', '', 'b', 'c'], 'AB101'])
})
