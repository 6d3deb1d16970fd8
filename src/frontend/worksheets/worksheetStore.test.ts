/*
 * Drives the worksheet store and its actions against a stubbed back end, and checks what is shown,
 * what is marked unsaved and what is written. The first tests cover binding rows to a sheet, the
 * middle ones the interplay of autosave, save, rename, close and load, and the last ones the
 * refresh of source rows. Many of them hold a reply back, act while it is pending, and then let it
 * arrive, so the order of calls inside a test is what is being tested. Timers are faked, so time
 * passes when a test advances it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readWritten } from '@/frontend/shell/testing/testBackEnd'
import { createLateReply, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { useToasts } from '@/frontend/ui/overlay/toast'
import type { RowValues } from '@/shared/data/cellValue'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { splitWorkbook } from '@/shared/worksheets/workbookPieces'
import { formulaCell } from '@/shared/worksheets/worksheetCell'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'
import type { Written } from '@/shared/writtenJson'
import { copySelection, pasteClipboard } from './actions/clipboard'
import { setCellInput, updateDraft } from './actions/editing'
import { fillRange } from './actions/filling'
import { clearSelection } from './actions/formatting'
import { addCalculatedColumn, addTotalsRow } from './actions/modeling'
import { commitEdit, undo } from './actions/mutateWorkbook'
import { refreshSourceData } from './actions/refreshSourceData'
import { findScene } from './actions/scene'
import { addSheet, deleteSheet, selectSheet } from './actions/sheets'
import { sortActiveColumn } from './actions/sorting'
import { deleteRow, insertRow } from './actions/structure'
import { createBlankWorkbook } from './newWorkbook'
import { getEditableCellText } from './session'
import {
  coordAt,
  driveWorkbook,
  ORDER_COLUMNS,
  openBlank,
  openOrders,
  orders,
  rangeAt,
  startWorksheets,
} from './testing/testWorksheet'
import { useWorksheetStore } from './worksheetStore'

/**
 * The function and not its result: each call reads the current state, while a state kept from
 * before an action would be out of date.
 */
const store = useWorksheetStore.getState

const summary: WorksheetSummary = {
  id: '',
  connectionId: 'shop',
  name: '',
  isDraft: false,
  sheetCount: 1,
  totalPopulatedCells: 0,
  formulaCount: 0,
  createdAt: '',
  updatedAt: '',
}

/**
 * Throws at once, as a back end handler that fails. The failed save below matches this message to
 * show that the error reaches the caller.
 */
const refuse = () => {
  throw new Error('The disk is full.')
}

/** What A1 holds in each workbook that is written. */
const recordWrites = (answers: Parameters<typeof startWorksheets>[0] = {}) => {
  // Entries read like 'draft 2' or 'saved 3'. The array is returned before anything is written and
  // grows as the writes come in.
  const writes: string[] = []
  const note = (kind: string, document: Written<WorkbookDocument>) =>
    writes.push(`${kind} ${getEditableCellText(readWritten(document).sheets[0]?.cells['0:0'])}`)
  // The test's own answers are spread last and win. A test that passes its own save therefore gets
  // no 'saved' entries, just the drafts.
  startWorksheets({
    saveDraft: (document) => {
      note('draft', document)
      return { ok: true, updatedAt: '' }
    },
    save: (document) => {
      note('saved', document)
      return summary
    },
    ...answers,
  })
  return writes
}

/**
 * Keeps whole documents where recordWrites keeps the text of A1, for tests that look at names or
 * compare everything.
 */
const recordDrafts = (drafts: WorkbookDocument[]) => (document: Written<WorkbookDocument>) => {
  drafts.push(readWritten(document))
  return { ok: true, updatedAt: '' } as const
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('rows of a grid become a bound sheet under a frozen header', () => {
  startWorksheets()
  const columns = [{ name: 'id' }, { name: 'constructor', dataType: 'text' }]
  // The second row has no constructor of its own, but a plain lookup would find the one inherited
  // from Object. Its cell must be blank, as must the one for null.
  const rows: RowValues[] = [{ id: 1, constructor: 'x'.repeat(40) }, { id: null }]
  const sheet = openOrders(0, { name: '  ', columns, rows })
  expect(sheet.shown('A1:B3')).toEqual(['id', 'constructor', '1', 'x'.repeat(40), '', ''])
  expect(sheet.selected()).toBe('A2')
  expect(sheet.scene()).toMatchObject({
    workbook: { name: 'Orders — Draft', isDraft: true },
    sheet: { name: 'Orders', rowCount: 100, colCount: 26, frozenRows: 1, colWidths: { 0: 82, 1: 240 } },
  })
  // Positions count from zero with the header in row 0, so two data rows end at row 2 and two
  // columns at column 1.
  expect(sheet.scene().sheet.sourceBinding).toMatchObject({
    endRow: 2,
    endCol: 1,
    rowCount: 2,
    truncated: false,
  })
})

// The cases meet different limits. 9,999 rows and a header of 50 columns make 500,000 cells;
// 49,998 rows and a header of 2 columns make just 99,998, so there it is the rows that run out.
// The third has too many columns.
test.each([
  [60_000, 2, 49_998, 'A worksheet has room for only the first 49,998 of 60,000 rows'],
  [10_000, 50, 9999, 'A worksheet has room for only the first 9,999 of 10,000 rows'],
  [1, 201, 1, 'A worksheet has room for only the first 200 of 201 columns'],
])(
  'a snapshot of %i rows and %i columns keeps what can be saved, and says so',
  (rows, cols, rowCount, told) => {
    startWorksheets()
    const columns = Array.from({ length: cols }, (_, at) => ({ name: `c${at}` }))
    const { sourceBinding } = openOrders(rows, { columns }).scene().sheet
    // The truncated flag speaks of rows: in the third case a column is dropped, yet the one row is
    // kept and the flag is false.
    expect(sourceBinding).toMatchObject({ rowCount, truncated: rowCount < rows })
    expect(toastTexts()).toEqual([told])
  },
)

test('the draft of a saved workbook has the name that was given while it waited', async () => {
  const drafts: WorkbookDocument[] = []
  const saveDraft = recordDrafts(drafts)
  startWorksheets({ saveDraft, save: () => summary, rename: () => summary })
  const sheet = openBlank({ A1: '1' })
  await store().saveWorkbook(sheet.id)
  sheet.enter({ A1: '2' })
  // The change above has started the wait for a draft, and the rename falls into it. The draft
  // must take the name at the time of writing, not at the time of the change.
  await store().renameWorkbook(sheet.id, 'Margins')
  await vi.advanceTimersByTimeAsync(1600)
  expect(drafts).toMatchObject([{ name: 'Margins' }])
})

test('of a burst of changes the last is drafted; a save or a close calls the draft off', async () => {
  const writes = recordWrites()
  const sheet = openBlank({ A1: '1' })
  await vi.advanceTimersByTimeAsync(1000)
  sheet.enter({ A1: '2' })
  // This is 2,499 ms after the first change but 1,499 after the second. Nothing is written yet, so
  // the second change has started the wait again; 100 ms more bring 'draft 2'.
  await vi.advanceTimersByTimeAsync(1499)
  expect(writes).toEqual([])
  await vi.advanceTimersByTimeAsync(100)
  sheet.enter({ A1: '3' })
  await store().saveWorkbook(sheet.id)
  await vi.advanceTimersByTimeAsync(2000)
  // The close comes before the wait is over, so 4 is neither drafted nor saved.
  sheet.enter({ A1: '4' })
  await store().closeWorkbook(sheet.id)
  await vi.advanceTimersByTimeAsync(2000)
  expect(writes).toEqual(['draft 2', 'saved 3'])
})

test('a draft that is being written when its workbook is closed goes, too', async () => {
  const { reply, arrive } = createLateReply<{ ok: true; updatedAt: string }>()
  let hasDraft = false
  const remove = () => {
    hasDraft = false
    return { ok: true }
  }
  startWorksheets({ saveDraft: () => reply, delete: remove })
  const { id } = openBlank({ A1: '1' })
  // Long enough for the draft to be sent; its reply is still held back.
  await vi.advanceTimersByTimeAsync(2000)
  const closing = store().closeWorkbook(id)
  // Gives a close that doesn't wait for the pending draft the time to delete too early. The draft
  // then comes into being on the next line, and such a close would leave it behind.
  await vi.advanceTimersByTimeAsync(100)
  hasDraft = true
  arrive({ ok: true, updatedAt: '' })
  await closing
  expect(hasDraft).toBe(false)
})

test('a draft is the document that a save would send', async () => {
  const drafts: WorkbookDocument[] = []
  startWorksheets({ saveDraft: recordDrafts(drafts) })
  const sheet = openOrders(2)
  // The formula holds quotes and a backslash, which have to survive being written as JSON and read
  // back.
  sheet.enter({ D7: '="a\\"&B2' })
  addSheet(sheet.id)
  await vi.advanceTimersByTimeAsync(2000)
  expect(drafts).toEqual([toWorkbookDocument(sheet.scene().workbook)])
})

test('a draft that fails is told of once, and written later by itself', async () => {
  const drafts: WorkbookDocument[] = []
  let isFull = true
  const record = recordDrafts(drafts)
  startWorksheets({ saveDraft: (document) => (isFull ? refuse() : record(document)) })
  const sheet = openBlank({ A1: '1' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(toastTexts()).toEqual(['Could not autosave "Untitled Worksheet"'])
  // Empties the list of toasts, so that the next check sees whether the second failure adds one.
  useToasts.setState([], true)
  sheet.enter({ A1: '2' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(toastTexts()).toEqual([])
  isFull = false
  // Nothing is changed after the disk has room again, so the one draft that is recorded comes from
  // a retry and not from a new edit.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(drafts).toHaveLength(1)
})

test('text that is still being typed is unsaved work, and a save takes it along', async () => {
  const writes = recordWrites()
  const sheet = openOrders(1)
  expect((await store().saveWorkbook(sheet.id))?.name).toBe('Orders')
  // Leaves the edit running, unlike enter. The save has to take the draft text itself: the first
  // write had the header "name" in A1, the second has 100.
  sheet.type('A1', '100')
  expect(store().isWorkbookDirty(sheet.id)).toBe(true)
  await store().saveWorkbook(sheet.id)
  expect([writes, store().isWorkbookDirty(sheet.id)]).toEqual([['saved name', 'saved 100'], false])
})

test('what is changed during a save stays, and stays unsaved', async () => {
  const { reply, arrive } = createLateReply<WorksheetSummary>()
  startWorksheets({ save: () => reply })
  const sheet = openBlank({ A1: '1' })
  const saving = store().saveWorkbook(sheet.id)
  sheet.enter({ A1: '2' })
  arrive(summary)
  await saving
  // The reply makes the workbook a saved one, but it answers for the document with 1. The 2 was
  // entered later, so the mark for unsaved work must not be cleared.
  expect([sheet.shown('A1'), store().dirtyIds[sheet.id], sheet.scene().workbook.isDraft]).toEqual([
    ['2'],
    true,
    false,
  ])
})

test('what is changed during a save is drafted after it, since a save discards the drafts before it', async () => {
  const { reply, arrive } = createLateReply<WorksheetSummary>()
  const writes = recordWrites({ save: () => reply })
  const sheet = openBlank({ A1: '1' })
  const saving = store().saveWorkbook(sheet.id)
  sheet.enter({ A1: '2' })
  // Longer than the usual wait for a draft, yet none is written while the save is pending.
  await vi.advanceTimersByTimeAsync(2000)
  expect(writes).toEqual([])
  arrive(summary)
  await saving
  // 100 ms are enough here, so the wait isn't started afresh when the save ends.
  await vi.advanceTimersByTimeAsync(100)
  expect(writes).toEqual(['draft 2'])
})

test('a worksheet that is opened or renamed while it is being saved is the saved one', async () => {
  const { reply, arrive } = createLateReply<void>()
  const stored = toWorkbookDocument(createBlankWorkbook('shop'))
  startWorksheets({
    save: async (document) => {
      await reply
      // Replaces the stored fields, the name among them. A rename that overtook the save would be
      // lost here, and a load that overtook it would read the blank workbook.
      Object.assign(stored, readWritten(document))
      return summary
    },
    rename: (_, name) => {
      stored.name = name
      return summary
    },
    open: () => [...splitWorkbook(stored)],
  })
  const { id } = openBlank({ A1: 'new' })
  // None of the four calls is awaited before the next, so all are under way when the save is let
  // through. The store has to put them in order.
  const saving = store().saveWorkbook(id)
  const renaming = store().renameWorkbook(id, 'Plan')
  const closing = store().closeWorkbook(id)
  const opening = store().loadWorkbookById(id)
  arrive()
  await Promise.all([saving, renaming, closing, opening])
  expect([driveWorkbook(id).shown('A1'), stored.name]).toEqual([['new'], 'Plan'])
})

test('a name given during a save is no unsaved work', async () => {
  const { reply, arrive } = createLateReply<WorksheetSummary>()
  const writes = recordWrites({ save: () => reply, rename: () => summary })
  const { id } = openBlank({ A1: '1' })
  const saving = store().saveWorkbook(id)
  const renaming = store().renameWorkbook(id, 'Plan')
  await vi.advanceTimersByTimeAsync(2000)
  arrive(summary)
  await Promise.all([saving, renaming])
  await vi.advanceTimersByTimeAsync(2000)
  // The rename writes the name itself, so it leaves nothing to draft and no mark for unsaved work,
  // even after the save has ended.
  expect([writes, store().dirtyIds[id], store().workbooks[id]?.name]).toEqual([[], false, 'Plan'])
})

test('after a failed save the work is still unsaved, and drafted', async () => {
  const writes = recordWrites({ save: refuse })
  const { id } = openBlank({ A1: '1' })
  // The failure is passed on to the caller and not swallowed, and the draft that was waiting still
  // gets written afterwards.
  await expect(store().saveWorkbook(id)).rejects.toThrow('The disk is full.')
  await vi.advanceTimersByTimeAsync(2000)
  expect([writes, store().isWorkbookDirty(id)]).toEqual([['draft 1'], true])
})

test('nothing is saved into a sandbox that is gone, and the worksheet stays unsaved', async () => {
  const writes = recordWrites()
  // The test opens no sandbox for this connection, so the save is turned down before anything
  // reaches the back end.
  const { id } = store().createAndOpenBlank('federation:left')
  await expect(store().saveWorkbook(id)).rejects.toThrow('Not saved: its sandbox is closed')
  expect([writes, store().workbooks[id]?.isDraft]).toEqual([[], true])
})

test('a name that could not be written is taken back', async () => {
  recordWrites({ rename: refuse })
  const sheet = openOrders(1)
  await store().saveWorkbook(sheet.id)
  await expect(store().renameWorkbook(sheet.id, 'Plan')).rejects.toThrow()
  // The store is back at the name from before the call, so it doesn't show one that the back end
  // never took.
  expect(sheet.scene().workbook.name).toBe('Orders')
})

/**
 * A stored workbook under the fixed id 'stored', in the pieces that an open replies with. A1 is
 * given as a formula without a result, so a shown 42 proves that loading has calculated it.
 */
const storedWorkbook = (formula = '=6*7') => {
  const document = toWorkbookDocument({ ...createBlankWorkbook('shop'), id: 'stored', isDraft: false })
  document.sheets[0]!.cells['0:0'] = formulaCell(formula)
  return [...splitWorkbook(document)]
}

test('two loads of one workbook share a request; it opens clean and calculated', async () => {
  const open = vi.fn(() => storedWorkbook())
  startWorksheets({ open })
  // The second load starts while the first is pending, and differs in its second argument. Both
  // must still be served by one request.
  await Promise.all([store().loadWorkbookById('stored', false), store().loadWorkbookById('stored')])
  expect(open).toHaveBeenCalledTimes(1)
  expect([driveWorkbook('stored').shown('A1'), store().dirtyIds, store().loadingIds]).toEqual([
    ['42'],
    { stored: false },
    {},
  ])
})

test('an open workbook turns to what has been stored anew, but keeps unsaved changes', async () => {
  let formula = '=6*7'
  startWorksheets({ open: () => storedWorkbook(formula) })
  await store().loadWorkbookById('stored')
  const sheet = driveWorkbook('stored')
  // The stub reads this variable whenever it is asked, so the change acts as a newer version in
  // storage.
  formula = '=6*8'
  await store().showStored()
  expect(sheet.shown('A1')).toEqual(['48'])
  sheet.enter({ A1: '1' })
  await store().showStored()
  expect(sheet.shown('A1')).toEqual(['1'])
})

test.each<[string, (id: string) => unknown]>([
  ['a close', (id) => store().closeWorkbook(id)],
  ['another connection', () => store().resetForDisconnect()],
])('replies that come after %s land nowhere', async (_, leave) => {
  const { reply, arrive } = createLateReply<void>()
  startWorksheets({
    open: () => reply.then(() => storedWorkbook()),
    save: () => reply.then(() => summary),
    fetchSource: () =>
      reply.then(() => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(2), truncated: false })),
  })
  const { id } = openOrders(1)
  const waiting = Promise.all([
    store().loadWorkbookById('stored'),
    refreshSourceData(id),
    store().saveWorkbook(id),
  ])
  leave(id)
  // This workbook is still loading and not open yet. Leaving must call off the load as well, or
  // the late reply would open it.
  leave('stored')
  arrive()
  // The result of the save is left out of the comparison; what counts for it is that the store
  // stays empty below.
  expect((await waiting).slice(0, 2)).toEqual([null, { kind: 'gone' }])
  const { workbooks, sessions, dirtyIds, loadingIds } = store()
  expect([workbooks, sessions, dirtyIds, loadingIds]).toEqual([{}, {}, {}, {}])
})

test('a refresh asks for at least as many rows as it has, extends the model and can be undone', async () => {
  const limits: unknown[] = []
  startWorksheets({
    fetchSource: (_, maxRows) => {
      limits.push(maxRows)
      return { ok: true, columns: ORDER_COLUMNS, rows: orders(3), truncated: false }
    },
  })
  await refreshSourceData(openOrders(12_000).id)
  const sheet = openOrders(2)
  addCalculatedColumn(sheet.id, { headerName: 'Twice', formula: 'B2*2', numberFormat: 'general' })
  addTotalsRow(sheet.id)
  // The table grows from two rows to three: the calculated column is filled down to C4, and the
  // totals move from C4 to C5, where 2 + 4 + 6 gives 12.
  expect(await refreshSourceData(sheet.id)).toMatchObject({
    kind: 'refreshed',
    rowCount: 3,
    truncated: false,
  })
  // The sheet with 12,000 rows asks for as many, and the one with two rows asks for 10,000.
  expect([limits, sheet.shown('C2:C5')]).toEqual([
    [12_000, 10_000],
    ['2', '4', '6', '12'],
  ])
  undo(sheet.id)
  // The 6 in C4 is now the total of 2 and 4 again and no longer the third row's value, and C5 is
  // empty.
  expect([sheet.shown('C2:C5'), sheet.scene().session.refreshing]).toEqual([['2', '4', '6', ''], null])
})

test('totals under an empty table count its first rows when they come', async () => {
  startWorksheets({
    fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(3), truncated: false }),
  })
  const sheet = openOrders(0)
  addTotalsRow(sheet.id)
  // An empty table keeps one blank row under its header, so the totals stand in row 3.
  expect(sheet.shown('A2:B3')).toEqual(['', '', 'Totals', '0'])
  await refreshSourceData(sheet.id)
  // B2 to B4 hold 1, 2 and 3, so the 3 in the totals is their count; a sum would be 6.
  expect(sheet.shown('A4:B5')).toEqual(['order 3', '3', 'Totals', '3'])
})

test('a row put into an empty table leaves no blank one behind when its rows come', async () => {
  const replies = [orders(0), orders(2)]
  startWorksheets({
    fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows: replies.shift() ?? [], truncated: false }),
  })
  const sheet = openOrders(1)
  await refreshSourceData(sheet.id)
  // The first refresh has emptied the table down to its blank row, and this adds a second one. The
  // two orders must fill both, so that the text in A4 neither moves nor is overwritten.
  insertRow(sheet.id, 1)
  sheet.enter({ A4: 'below' })
  await refreshSourceData(sheet.id)
  expect(sheet.shown('A2:A4')).toEqual(['order 1', 'order 2', 'below'])
})

test('rows that arrive while a cell is being typed wait for the end of the edit', async () => {
  startWorksheets({
    fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(3), truncated: false }),
  })
  const sheet = openOrders(2)
  const refreshed = refreshSourceData(sheet.id)
  // D2 lies outside the source columns A and B, so typing is allowed here although a refresh is
  // running.
  sheet.type('D2', '12')
  await vi.advanceTimersByTimeAsync(20)
  // The reply has had 20 ms to arrive, and the edit must still be there to go on with. The commit
  // then lets the rows in.
  updateDraft(sheet.id, '123', 3, 3)
  commitEdit(sheet.id)
  expect(await refreshed).toMatchObject({ kind: 'refreshed' })
  expect([sheet.shown('A4'), sheet.shown('D2')]).toEqual([['order 3'], ['123']])
})

test('what the new rows would replace is not typed over while they are on their way', async () => {
  startWorksheets({
    fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(3), truncated: false }),
  })
  const sheet = openOrders(2)
  const refreshed = refreshSourceData(sheet.id)
  sheet.type('B2', '9')
  // B2 is a source cell, so no edit starts at all. The same keys work once the refresh is done.
  expect(sheet.scene().session.editing).toBeNull()
  await refreshed
  sheet.type('B2', '9')
  expect(sheet.scene().session.editing).toMatchObject({ draftText: '9' })
})

// The changes touch source cells, some of them just in part: the paste from B2 would cover B2 to
// D2, and D2 isn't a source cell. It must still keep its 'mine', since nothing of a refused change
// may be applied.
test.each<[string, (id: string) => unknown]>([
  ['a paste', (id) => pasteClipboard(id, { text: 'x\ty\tz' })],
  ['a fill', (id) => fillRange(id, rangeAt('B2'), rangeAt('B2:B3'))],
  ['a clear', clearSelection],
  ['a formula put in', (id) => setCellInput(id, coordAt('B2'), '=1+1')],
  [
    'a calculated column',
    (id) => addCalculatedColumn(id, { headerName: '', formula: '', numberFormat: 'general' }, 1),
  ],
  ['a sort', (id) => sortActiveColumn(id, 'desc')],
  ['a deleted row', (id) => deleteRow(id, 1)],
  ['a deleted sheet', (id) => deleteSheet(id, findScene(id)!.sheet.id)],
  ['an undo', undo],
])('while new rows are on their way, %s is refused as a whole, and said so', async (_, change) => {
  const { reply, arrive } = createLateReply<void>()
  startWorksheets({
    fetchSource: () =>
      reply.then(() => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(3), truncated: false })),
  })
  const sheet = openOrders(2)
  // A second sheet leaves one over when the first is deleted, so being the last sheet can't be the
  // reason for the refusal.
  addSheet(sheet.id)
  selectSheet(sheet.id, sheet.scene().workbook.sheets[0]!.id)
  // Gives the undo a step to take back, which includes the source cell B3.
  sheet.enter({ D2: 'mine', B3: '7' })
  sheet.select('B2')
  const refreshed = refreshSourceData(sheet.id)
  const before = sheet.scene()
  expect(await change(sheet.id)).toBeFalsy()
  // Compares identity, not content: a refused change must not even replace the workbook by an
  // equal copy, nor add an undo step.
  expect(sheet.scene().workbook).toBe(before.workbook)
  expect(sheet.scene().session.undoStack).toBe(before.session.undoStack)
  expect(toastTexts()).toEqual(['Source cells are being refreshed — change them when the new rows are there'])
  // Cells beside the source stay editable, and this entry has to survive the arrival of the rows.
  sheet.enter({ E2: 'too' })
  arrive()
  expect(await refreshed).toMatchObject({ kind: 'refreshed' })
  expect(sheet.shown('A4:B4')).toEqual(['order 3', '3'])
  expect(sheet.shown('D2:E2')).toEqual(['mine', 'too'])
})

test('cut cells that were refused wait to be pasted elsewhere', async () => {
  startWorksheets({
    fetchSource: () => ({ ok: true, columns: ORDER_COLUMNS, rows: orders(2), truncated: false }),
  })
  const sheet = openOrders(2)
  sheet.enter({ D2: '=1+1' })
  await copySelection(sheet.id, true)
  const refreshed = refreshSourceData(sheet.id)
  sheet.select('B2')
  await pasteClipboard(sheet.id, { text: '2' })
  // The refused paste has neither written B2 nor emptied D2, from where the formula was cut.
  expect(sheet.typed('B2:D2')).toEqual(['1', '', '=1+1'])
  sheet.select('F2')
  await pasteClipboard(sheet.id, { text: '2' })
  // The clipboard text is 2, but the formula arrives in F2 and D2 is emptied. So the cut was still
  // remembered after the refusal, and the paste moved the cell and not its text.
  expect(sheet.typed('D2:F2')).toEqual(['', '', '=1+1'])
  await refreshed
})
