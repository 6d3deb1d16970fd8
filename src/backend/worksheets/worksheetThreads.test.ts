/*
 * Checks that WorksheetThreads works on several workbooks at once, yet keeps the tasks of one
 * workbook in order and the shared lists complete. Named pipes hold a read open for as long as a
 * test needs, so the order doesn't hang on timing; this takes a system with `mkfifo`. Other tests
 * remove or damage the list between requests and expect the next one to bring it back.
 */
import { execFileSync } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { readWritten } from './readWritten'
import { getWorkbookPath, getWorksheetsDir } from './workbookFiles'
import { WorksheetThreads } from './worksheetThreads'

isolateStorage()

const doc = toWorkbookDocument(workbookOf(sheetOf({ A1: 'Zoë' })))
const write = (value: unknown) => [new TextEncoder().encode(JSON.stringify(value))]

test('a workbook goes in and comes out as written, and a failure fails its own task', async () => {
  const { store } = new WorksheetThreads()
  const failing = store.save(write({ ...doc, connectionId: ' ' }), doc.id)
  const saving = store.save(write(doc), doc.id)
  await expect(failing).rejects.toThrow('Workbook connectionId is required.')
  expect(await saving).toMatchObject({ name: 'Plan', totalPopulatedCells: 1 })
  const pieces = (await store.open(doc.id)).flatMap((piece) => readWritten([piece]))
  expect(pieces).toMatchObject([{ workbook: { name: 'Plan' } }, { cells: doc.sheets[0]?.cells }])
})

test('only tasks of the same workbook wait for each other', async () => {
  const { store } = new WorksheetThreads()
  await store.save(write(doc), doc.id)
  const busy = getWorkbookPath('busy', false)
  // Whoever reads this file waits until somebody writes into it.
  execFileSync('mkfifo', [busy])
  // Records the order in which the tasks end. The deletion is asked for while the read still
  // hangs, and must not overtake it.
  const ended: string[] = []
  const tasks = [
    store.get('busy').then(() => ended.push('read')),
    store.delete('busy').then(() => ended.push('deleted')),
  ]
  expect(await store.list()).toHaveLength(1)
  // One piece for the workbook and one for the cells of its only sheet.
  expect(await store.open(doc.id)).toHaveLength(2)
  expect(ended).toEqual([])
  // Ends the read, and with it the wait of the deletion.
  writeFileSync(busy, '{}')
  await Promise.all(tasks)
  expect(ended).toEqual(['read', 'deleted'])
})

test('workbooks that are saved at the same time are all listed, and so are drafts', async () => {
  const { store } = new WorksheetThreads()
  const ids = Array.from({ length: 12 }, (_, at) => `w${at}`)
  // 24 changes go to two lists at nearly the same time. If threads read and rewrote a list on
  // their own, one would drop the entry of another.
  await Promise.all(ids.flatMap((id) => [store.save(doc, id), store.saveDraft(doc, `${id}-draft`)]))
  const [saved, drafts] = [await store.list(), await store.listDrafts(doc.connectionId)]
  // Both sides are sorted as text, where `w10` comes before `w2`; the order of the list itself
  // depends on the times of the saves.
  expect(saved.map(({ id }) => id).sort()).toEqual(ids.toSorted())
  expect(drafts).toHaveLength(ids.length)
})

// The three ways to lose a list: no file, JSON that is no array, and broken JSON.
test.each([undefined, '{}', '['])(
  'a list that is lost is rebuilt by the next request: %s',
  async (content) => {
    const { store } = new WorksheetThreads()
    await store.save(doc, 'first')
    const listed = await store.list()
    const path = join(getWorksheetsDir(), 'index.json')
    rmSync(path)
    if (content) writeFileSync(path, content)
    expect(await store.list()).toEqual(listed)
    rmSync(path)
    // This time a save comes first. A lost list begins anew with that change alone, so the older
    // workbook has to be found again from its file.
    await store.save(doc, 'second')
    expect((await store.list()).map(({ id }) => id)).toEqual(['second', 'first'])
  },
)

test('requests at the same time rebuild a lost list once, and never beside a save', async () => {
  const { store } = new WorksheetThreads()
  await store.save(doc, doc.id)
  const busy = getWorkbookPath('busy', false)
  execFileSync('mkfifo', [busy])
  const reading = store.get('busy')
  // This needs a second thread, so that two are free in the end.
  await store.open(doc.id)
  writeFileSync(busy, '{}')
  await reading
  // A rebuild reads the saved workbooks, and would hang on a pipe that nobody writes into.
  rmSync(busy)
  const lose = () => rmSync(join(getWorksheetsDir(), 'index.json'))
  lose()
  await Promise.all([store.listDrafts(doc.connectionId), store.list(), store.list()])
  expect(await store.list()).toHaveLength(1)

  // Reading this takes longer than the save.
  const cells = Object.fromEntries(Array.from({ length: 50_000 }, (_, row) => [`${row}:0`, {}]))
  await store.save({ ...doc, sheets: doc.sheets.map((sheet) => ({ ...sheet, cells })) }, 'large')
  lose()
  // A rebuild that ran beside the save could write a list from before it, or lose what it had
  // added. Both workbooks must be there in the end.
  await Promise.all([store.save(doc, doc.id), store.list()])
  expect(await store.list()).toHaveLength(2)
})

test('a save fails if it can not be listed', async () => {
  const { store } = new WorksheetThreads()
  // Makes the store write its empty list; without that file, `rmSync` would throw.
  await store.list()
  const path = join(getWorksheetsDir(), 'index.json')
  rmSync(path)
  // A directory can't be read or replaced like a file, and the save has to pass that error on
  // instead of reporting success.
  mkdirSync(path)
  await expect(store.save(doc, doc.id)).rejects.toThrow('EISDIR')
})

test('the end of the program waits for what is being written', async () => {
  const thread = new WorksheetThreads()
  await thread.finish()
  const saved = vi.fn()
  thread.store.save(write(doc), doc.id).then(saved)
  await thread.finish()
  expect(saved).toHaveBeenCalled()
})

test('the end also waits for what follows from a request', async () => {
  const thread = new WorksheetThreads()
  await thread.store.saveDraft(doc, doc.id)
  const deleted = vi.fn()
  // The deletion is asked for only once the first reply is here, so it isn't yet among the open
  // requests when `finish` is called.
  thread.store
    .getConnectionId(doc.id)
    .then(() => thread.store.delete(doc.id))
    .then(deleted)
  await thread.finish()
  expect(deleted).toHaveBeenCalled()
})

test('a workbook that can not be read is told of here', async () => {
  const tell = vi.fn()
  watchUnreadableFiles(tell)
  const path = getWorkbookPath('broken', false)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, '{')
  // There is no list yet, so it is built from the files. The broken one is reported and left out,
  // and the request itself still succeeds.
  expect(await new WorksheetThreads().store.list()).toEqual([])
  expect(tell).toHaveBeenCalledWith(path)
})
