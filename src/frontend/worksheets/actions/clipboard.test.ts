import { beforeEach, expect, test, vi } from 'vitest'
import { toastTexts } from '@/frontend/state/testing/testWorkbench'
import { openBlank, openOrders, rangeAt, startWorksheets } from '@/frontend/worksheets/testing/testWorksheet'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { copySelection, pasteClipboard } from './clipboard'
import { fillRange } from './filling'
import { applyFormatToSelection, clearSelection } from './formatting'
import { addSheet, selectSheet } from './sheets'
import { toggleSourceLock } from './sourceLock'
import { deleteRow } from './structure'

/** The system's clipboard; without a text it refuses. */
const system = vi.hoisted(() => ({ text: '' as string | undefined }))

// The write turns line ends into `\r\n`, so the text read back differs from the text written. A
// paste must still recognize it as our own.
vi.mock('@/frontend/shell/clipboard', () => ({
  readClipboardText: async () => system.text,
  writeClipboard: async ({ text }: { text: string }) => {
    if (system.text === undefined) throw new Error('Refused.')
    system.text = text.replaceAll('\n', '\r\n')
  },
}))

// The clipboard outlives a test, so a text or a refusal left by one would reach the next.
beforeEach(() => {
  startWorksheets()
  system.text = ''
})

type Sheet = ReturnType<typeof openBlank>

const copy = (sheet: Sheet, address: string, isCut = false) => {
  sheet.select(address)
  return copySelection(sheet.id, isCut)
}

const paste = (sheet: Sheet, address: string, options: Parameters<typeof pasteClipboard>[1] = {}) => {
  sheet.select(address)
  return pasteClipboard(sheet.id, options)
}

// Two rows fit twice into B1:B4, so the pair is repeated and B4 reads B3. Three rows are no
// multiple of two: C1:C3 gets the pair once, and the selection shrinks to C1:C2.
test('a copy is repeated over whole multiples, with its references moved along', async () => {
  const sheet = openBlank({ A1: '1', A2: '=A1+1' })
  await copy(sheet, 'A1:A2')
  await paste(sheet, 'B1:B4')
  await paste(sheet, 'C1:C3')
  expect([sheet.typed('B1:B4'), sheet.typed('C1:C3'), sheet.selected()]).toEqual([
    ['1', '=B1+1', '1', '=B3+1'],
    ['1', '=C1+1', ''],
    'C1:C2',
  ])
  await paste(sheet, 'D1', { valuesOnly: true })
  expect(sheet.typed('D1:D2')).toEqual(['1', '2'])
})

// A blank sheet has 100 rows, so A1:A100 is a whole column and is cut down to its two filled rows.
// They would fit 50 times into B1:C100, but B3 and C3 stay empty.
test('a whole column is pasted once down each column', async () => {
  const sheet = openBlank({ A1: 'a', A2: 'b' })
  await copy(sheet, 'A1:A100')
  await paste(sheet, 'B1:C100')
  expect(sheet.shown('B1:C3')).toEqual(['a', 'a', 'b', 'b', '', ''])
})

// The first paste finds a text that differs from the one written, so the outside text wins. The
// second copy is refused and leaves no written text to compare, so the record wins even over
// "older".
test('what is copied elsewhere later wins; our copy does while the system has no word on it', async () => {
  const sheet = openBlank({ A1: '=1+1' })
  await copy(sheet, 'A1')
  system.text = 'from outside'
  await paste(sheet, 'B1')
  system.text = undefined
  await copy(sheet, 'A1')
  await paste(sheet, 'C1', { text: 'older' })
  expect(sheet.typed('B1:C1')).toEqual(['from outside', '=1+1'])
})

test('a copy that other programs get only in part says so', async () => {
  const sheet = openBlank()
  await paste(sheet, 'A1', { text: 'x\n'.repeat(5001) })
  await copy(sheet, 'A1:A5000')
  expect(toastTexts()).toEqual([])
  await copy(sheet, 'A1:A5001')
  expect(toastTexts()).toEqual([expect.stringContaining('only the first 5,000 rows')])
  // The clipboard holds just the shortened text, yet it matches the record, and the paste takes
  // all 5,001 rows from there.
  await paste(sheet, 'B1')
  expect(sheet.shown('B5001')).toEqual(['x'])
})

// A2:A5 has room for the two cells twice, but a cut is placed once. `=B9` moves down a row and
// still reads B9, where a copy would read B10. Target and source overlap in A2, which must end up
// with the moved 1.
test('a cut moves its cells unchanged, once', async () => {
  const sheet = openBlank({ A1: '1', A2: '=B9' })
  await copy(sheet, 'A1:A2', true)
  await paste(sheet, 'A2:A5')
  expect([sheet.typed('A1:A4'), sheet.scene().session.marquee]).toEqual([['', '1', '=B9', ''], null])
})

// Deleting a row after the cut turns the paste into a copy: "c" arrives in C1 and also stays in
// A2.
test('a cut removes nothing after another change, nor in another workbook, nor what did not arrive', async () => {
  const sheet = openBlank({ A1: 'a', A2: 'b', A3: 'c', A4: 'd', B3: 'x' })
  await copy(sheet, 'A3', true)
  deleteRow(sheet.id, 0)
  await paste(sheet, 'C1')
  expect([sheet.shown('A1:A3'), sheet.shown('C1')]).toEqual([['b', 'c', 'd'], ['c']])

  await copy(sheet, 'A1', true)
  await paste(openBlank(), 'A2')
  await paste(sheet, 'A9', { text: '\t'.repeat(200) })
  await copy(sheet, 'A2:B2', true)
  // GR is the 200th and last possible column. "c" lands there and leaves A2, while "x" would need
  // a 201st column and so stays in B2.
  await paste(sheet, 'GR2')
  expect([sheet.shown('A2:B2'), sheet.shown('GR2')]).toEqual([['', 'x'], ['c']])
})

// `SUM(D1:D2)` lies wholly within the cut and moves to F1:F2. `SUM(D1:D3)` is cut only in part and
// keeps its range.
test('formulas follow the cells that are cut', async () => {
  const sheet = openBlank({ D1: '5', D2: '=D1*2', D3: '7', E1: '=SUM(D1:D2)', E2: '=SUM(D1:D3)', E3: '=D2' })
  await copy(sheet, 'D1:D2', true)
  await paste(sheet, 'F1')
  expect([sheet.typed('E1:F3'), sheet.shown('E1')]).toEqual([
    ['=SUM(F1:F2)', '5', '=SUM(D1:D3)', '=F1*2', '=F2', ''],
    ['15'],
  ])
})

// A1 stays behind, so C1's reference to it gains the sheet's name. B1 comes along and becomes B3,
// giving 5 + 7 = 12 and then 24.
test('on another sheet, a formula that was cut reads what it read before, or what came along', async () => {
  const sheet = openBlank({ A1: '5', B1: '7', C1: '=A1+B1', D1: '=C1*2' })
  addSheet(sheet.id)
  const [first, second] = sheet.scene().workbook.sheets
  selectSheet(sheet.id, first!.id)
  await copy(sheet, 'B1:D1', true)
  selectSheet(sheet.id, second!.id)
  await paste(sheet, 'B3')
  expect([sheet.typed('B3:D3'), sheet.shown('B3:D3')]).toEqual([
    ['7', '=Sheet1!A1+B3', '=C3*2'],
    ['7', '12', '24'],
  ])
})

test('pasted text keeps the formats it meets, and what does not fit is told', async () => {
  const sheet = openBlank({ B2: 'stays', A3: 'goes' })
  sheet.select('B1')
  applyFormatToSelection(sheet.id, { numberFormat: 'integer' })
  await paste(sheet, 'A1', { text: '$1,200.50\t$3.25\n=SUM(A1:B1\n\tx' })
  // B1 shows 3 in its integer format but keeps 3.25, hence the sum of 1203.75. The second line has
  // one field, so B2 is left alone; the third begins with an empty field, which clears A3.
  expect(sheet.shown('A1:B3')).toEqual(['$1,200.50', '3', '1203.75', 'stays', '', 'x'])
  await paste(sheet, 'Z1', { text: 'a\tb\n'.repeat(300) })
  expect([toastTexts(), sheet.selected()]).toEqual([[], 'Z1:AA300'])
  // 202 tabs make 203 fields, 3 more than the 200 columns a sheet can have.
  await paste(sheet, 'A1', { text: 'a\t'.repeat(202) })
  expect(toastTexts()).toEqual(['3 columns did not fit into the sheet'])
})

test('the lock keeps a cut, a paste, a fill and a clear off the source', async () => {
  const sheet = openOrders(1)
  toggleSourceLock(sheet.id)
  await copy(sheet, 'B2:C2', true)
  expect(useWorksheetStore.getState().internalClipboard).toBeNull()
  // One text fills the whole selection, and D2, outside the source, is the cell that takes it.
  await paste(sheet, 'B2:D2', { text: 'x' })
  fillRange(sheet.id, rangeAt('C2'), rangeAt('A2:C2'))
  sheet.select('A2:C2')
  clearSelection(sheet.id)
  expect(sheet.shown('A2:D2')).toEqual(['order 1', '1', '', 'x'])
})
