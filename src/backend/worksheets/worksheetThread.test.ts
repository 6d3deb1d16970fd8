/*
 * Sends tasks through WorksheetThread to a real worker and checks the replies, the wait at the end
 * and the reports of unreadable files. The worker is the built program, so a change to its source
 * shows here only after a build.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { expect, test, vi } from 'vitest'
import { watchUnreadableFiles } from '@/backend/stores/jsonFile'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { toWorkbookDocument } from '@/shared/worksheets/openWorkbook'
import { sheetOf, workbookOf } from '@/shared/worksheets/testing/workbooks'
import { readWritten } from './readWritten'
import { getWorkbookPath } from './workbookFiles'
import { WorksheetThread } from './worksheetThread'

isolateStorage()

const doc = toWorkbookDocument(workbookOf(sheetOf({ A1: 'Zoë' })))
/**
 * Encodes anew for each call, because `ask` transfers the buffers to the worker and they can't be
 * used here afterwards.
 */
const write = (value: unknown) => [new TextEncoder().encode(JSON.stringify(value))]

test('a workbook goes in and comes out as written, and a failure fails its own task', async () => {
  const { store } = new WorksheetThread()
  const failing = store.save(write({ ...doc, connectionId: ' ' }))
  const saving = store.save(write(doc))
  await expect(failing).rejects.toThrow('Workbook connectionId is required.')
  expect(await saving).toMatchObject({ name: 'Plan', totalPopulatedCells: 1 })
  const pieces = (await store.open(doc.id)).flatMap((piece) => readWritten([piece]))
  expect(pieces).toMatchObject([{ workbook: { name: 'Plan' } }, { cells: doc.sheets[0]?.cells }])
})

test('the end of the program waits for what is being written', async () => {
  const thread = new WorksheetThread()
  // With no open calls this resolves at once, without starting a worker.
  await thread.finish()
  const saved = vi.fn()
  thread.store.save(write(doc)).then(saved)
  // `finish` asks for the list, which is answered only after the save before it.
  await thread.finish()
  expect(saved).toHaveBeenCalled()
})

test('a workbook that can not be read is told of here', async () => {
  const tell = vi.fn()
  watchUnreadableFiles(tell)
  const path = getWorkbookPath('broken', false)
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(path, '{')
  expect(await new WorksheetThread().store.list()).toEqual([])
  // The path arrives as a message without an id, and `receive` passes it to the watcher on this
  // side.
  expect(tell).toHaveBeenCalledWith(path)
})
