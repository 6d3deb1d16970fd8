/*
 * Runs WorksheetStore against real files and checks what it reads back. Tests write through the
 * store, or put damaged workbooks and outdated lists straight into the worksheets folder. The
 * store object holds no state of its own, so one instance serves every test, and all that lasts
 * lies in the files. Where a test needs a fresh start of the program, it calls `tidyUp`, which
 * prunes drafts and then mends both lists.
 */
import { existsSync, mkdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import type { WorkbookDocument } from '@/shared/worksheets/workbookDocument'
import { getWorkbookPath, getWorksheetsDir } from './workbookFiles'
import { WorksheetStore } from './worksheetStore'

isolateStorage()

const store = new WorksheetStore()
/**
 * A3 has a format but no content, so it is stored without counting as populated: two populated
 * cells, one of them a formula. The tests below rely on these counts.
 */
const doc = (members: Partial<WorkbookDocument> = {}): WorkbookDocument => ({
  ...toWorkbookDocument(workbookOf(sheetOf({ A1: 1, A2: '=A1', A3: { format: { bold: true } } }))),
  ...members,
})
const save = (workbook: WorkbookDocument) => store.save(workbook, workbook.id)
const saveDraft = (workbook: WorkbookDocument) => store.saveDraft(workbook, workbook.id)
const listPath = () => join(getWorksheetsDir(), 'index.json')

test('a draft stands beside the saved workbook until the next save', () => {
  saveDraft(doc({ name: 'First' }))
  // With no saved file beside it, the draft is what `get` falls back to, and it keeps its draft
  // mark.
  expect([store.list(), store.get('ws_1')?.isDraft]).toEqual([[], true])

  const summary = save(doc({ name: ' Plan ' }))
  expect(summary).toMatchObject({ name: 'Plan', isDraft: false, totalPopulatedCells: 2, formulaCount: 1 })
  expect(store.get('ws_1', true)).toBeNull()

  saveDraft(doc({ name: 'Edited' }))
  expect([store.get('ws_1')?.name, store.get('ws_1', true)?.name]).toEqual(['Plan', 'Edited'])
  // The creation time comes from the file on disk, so the 2030 date passed in is ignored.
  expect(save(doc({ createdAt: '2030-01-01' })).createdAt).toBe(summary.createdAt)
  expect(store.get('ws_1')?.sheets).toEqual(doc().sheets)
})

test('renaming and duplicating show in the list, which the next start rebuilds when it is broken', () => {
  save(doc())
  save(doc({ id: 'other', connectionId: 'elsewhere' }))
  expect(store.rename('ws_1', '  ')).toBeNull()
  store.rename('ws_1', 'Budget')
  const copy = store.duplicate('ws_1')
  const listed = store.list('connection-1')
  expect(listed.map(({ name }) => name)).toEqual(['Budget (Copy)', 'Budget'])
  // `duplicate` passes an empty creation time under a new id, so both times fall back to the same
  // moment.
  expect(copy?.createdAt).toBe(copy?.updatedAt)
  // This is valid JSON but no array, so it counts as lost and every summary is built from the
  // workbook files again.
  writeFileSync(listPath(), '{}')
  store.tidyUp()
  expect(store.list('connection-1')).toEqual(expect.arrayContaining(listed))
})

test.each([
  [true, true, false],
  [false, false, true],
  [undefined, false, false],
])('deleting with isDraft %s keeps the saved workbook: %s, the draft: %s', (isDraft, isSaved, hasDraft) => {
  save(doc())
  saveDraft(doc())
  expect(store.delete('ws_1', isDraft)).toBe(true)
  expect([store.get('ws_1', false), store.list()[0], store.get('ws_1', true)].map(Boolean)).toEqual([
    isSaved,
    isSaved,
    hasDraft,
  ])
  // Neither a file nor a list entry is left, so the second call has nothing to report.
  expect(store.delete('ws_1', isDraft)).toBe(false)
})

test('what cannot be stored is refused before a file is touched', () => {
  expect(() => save(doc({ id: '../escape' }))).toThrow('Invalid worksheet ID')
  expect(() => saveDraft(doc({ connectionId: ' ' }))).toThrow('Workbook connectionId is required.')
  // The id and the connection are checked before anything is written, so not even the folder is
  // made.
  expect(existsSync(getWorksheetsDir())).toBe(false)
})

test('a workbook may hold 500,000 populated cells, and formats without number', () => {
  // Each copy has two populated cells: 250,000 copies make exactly 500,000, which is allowed, and
  // one more makes 500,002. The formatted A3 would break the first case if it counted.
  const withCopies = (count: number) => doc({ sheets: Array(count).fill(doc().sheets[0]) })
  expect(saveDraft(withCopies(250_000)).ok).toBe(true)
  expect(() => saveDraft(withCopies(250_001))).toThrow('maximum supported limit')
})

test('a save that cannot write its temporary file leaves the saved workbook whole', () => {
  save(doc())
  // A directory at the temporary path makes the write fail before the saved file is replaced.
  mkdirSync(`${getWorkbookPath('ws_1', false)}.tmp`)
  expect(() => save(doc({ name: 'Lost' }))).toThrow()
  expect(store.get('ws_1')?.name).toBe('Plan')
})

test('a foreign file is read as far as it is sound', () => {
  save(doc())
  const good = { value: { kind: 'string', value: 'x' } }
  // Row 150 counts from zero, so the sheet must grow to 151 rows, while the absurd row 999999999
  // is dropped and must not stretch it. JSON has no infinity, so the overflowing `=1e999` has a
  // null number in its cache, which is read as empty.
  const cells = {
    '150:0': { ...good, format: { bold: true, align: '"><x', customNumFmt: 5 } },
    '0:1': { formula: { raw: '=1e999', cached: { kind: 'number', value: null } } },
    '0:2': { formula: { raw: 5 } },
    '0:3': { value: { kind: 'number', value: 'x' } },
    '0:4': null,
    '999999999:0': good,
    A1: good,
  }
  // The null sheet is left out but still counts as a position, which is why the last one is named
  // Sheet3.
  const sheets = [{}, null, { id: 's', cells, colCount: 1e9, frozenRows: -1, sourceBinding: { columns: 1 } }]
  const foreign = { id: 'ws_1', connectionId: 'c', schemaVersion: 2, extra: 'kept', sheets }
  writeFileSync(getWorkbookPath('ws_1', false), JSON.stringify(foreign))
  const read = store.get('ws_1')
  expect(read).toMatchObject({
    name: 'Untitled Worksheet',
    schemaVersion: 1,
    extra: 'kept',
    activeSheetId: 'sheet-1',
  })
  const defaults = { frozenRows: 0, frozenCols: 0, colWidths: {} }
  expect(read?.sheets).toEqual([
    { ...defaults, id: 'sheet-1', name: 'Sheet1', rowCount: 100, colCount: 26, cells: {} },
    {
      ...defaults,
      id: 's',
      name: 'Sheet3',
      rowCount: 151,
      colCount: 200,
      cells: {
        '150:0': { ...good, format: { bold: true } },
        '0:1': { formula: { raw: '=1e999', cached: { kind: 'empty' } } },
      },
    },
  ])
  expect(store.getConnectionId('ws_1')).toBe('c')
})

// Drafts last 14 days. On day 40 the draft is first found expired and its file time is set to that
// day; on day 53 only 13 days have passed since, on day 55 it is 15, and it goes. In the second
// row day 4000 merely marks the draft, days 1 and 13 are within its time, and the second day 4000
// is no later than the mark.
test.each([
  ['after a long rest it is kept, and goes a fortnight later', [40, 53, 55], [true, true, false]],
  ['a clock that was wrong for a while takes nothing', [4000, 1, 4000, 13], [true, true, true, true]],
])('a draft is not gone at once when its time is up: %s', (_, days, kept) => {
  const writtenMs = Date.parse(saveDraft(doc()).updatedAt)
  const broken = getWorkbookPath('broken', true)
  writeFileSync(broken, '{')
  // Without a readable time the broken draft counts as written in 1970. A file time of today would
  // look like an earlier find, so it is set back to one second after that.
  utimesSync(broken, 0, 1)
  const isKept = days.map((day) => {
    store.tidyUp(writtenMs + day * 86_400_000)
    return store.get('ws_1') !== null
  })
  expect([isKept, existsSync(broken)]).toEqual([kept, false])
})

test('drafts are listed until they are saved, and edits that were not saved are known', () => {
  saveDraft(doc({ name: 'New' }))
  const draft = { name: 'New', isDraft: true, totalPopulatedCells: 2 }
  expect([store.listDrafts('connection-1'), store.listDrafts('other')]).toMatchObject([[draft], []])
  expect(store.rename('ws_1', 'Newer')?.name).toBe('Newer')
  expect(store.listDrafts('connection-1')).toMatchObject([{ ...draft, name: 'Newer' }])

  save(doc())
  expect([store.listDrafts('connection-1'), store.findUnsavedEdits('ws_1')]).toEqual([[], null])
  const { updatedAt } = saveDraft(doc({ name: 'Edited' }))
  // The draft is at least a millisecond later than the saved workbook. It no longer carries the
  // draft mark, because a saved file exists.
  expect([store.findUnsavedEdits('ws_1'), store.get('ws_1', true)?.isDraft]).toEqual([updatedAt, false])
})

test('neither a new name nor a clock that was set back makes unsaved edits old', () => {
  vi.useFakeTimers({ now: Date.parse('2031-05-05') })
  save(doc())
  vi.setSystemTime(Date.parse('2030-01-01'))
  saveDraft(doc({ sheets: [] }))
  // The clock says 2030, but a draft is stamped one millisecond after the saved version if the
  // clock is behind it. Renaming keeps this order: the draft gets a time one millisecond after
  // that of the renamed workbook.
  expect(store.findUnsavedEdits('ws_1')).toContain('2031-05-05')
  store.rename('ws_1', 'Budget')
  vi.useRealTimers()
  expect(store.findUnsavedEdits('ws_1')).not.toBeNull()
  expect(store.get('ws_1', true)).toMatchObject({ name: 'Budget', sheets: [] })
})

test('a start finds what a kill has left out of the list', () => {
  save(doc({ id: 'deleted' }))
  save(doc({ id: 'renamed', name: 'Old' }))
  const list = readFileSync(listPath())
  store.rename('renamed', 'New')
  save(doc({ id: 'new' }))
  rmSync(getWorkbookPath('deleted', false))
  // The old list comes back, as if the program had died before writing it: it still has the
  // deleted workbook and the old name, and lacks the new one.
  writeFileSync(listPath(), list)
  saveDraft(doc({ id: 'draft' }))
  rmSync(join(getWorksheetsDir(), 'drafts.json'))
  store.tidyUp()
  expect(store.listDrafts('connection-1')).toMatchObject([{ id: 'draft', isDraft: true }])
  expect(store.list().map(({ id, name }) => [id, name])).toEqual([
    ['new', 'Plan'],
    ['renamed', 'New'],
  ])
})

test('a deleted connection takes its workbooks and drafts, listed or not', async () => {
  save(doc({ id: 'other', connectionId: 'elsewhere' }))
  save(doc())
  const list = readFileSync(listPath())
  save(doc({ id: 'unlisted' }))
  saveDraft(doc({ id: 'draft' }))
  // `deleteByConnection` goes by the list, so a workbook missing from it is the hard case.
  writeFileSync(listPath(), list)
  await createTestPage().workbench.connections.delete('connection-1')
  expect(store.list().map(({ id }) => id)).toEqual(['other'])
  // Without the list, `tidyUp` goes by the files, so a workbook left on disk would turn up again
  // here.
  rmSync(listPath())
  store.tidyUp()
  expect([store.list().length, store.get('draft')]).toEqual([1, null])
})
