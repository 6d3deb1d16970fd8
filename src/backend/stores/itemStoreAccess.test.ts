/*
 * Runs a `SavedQueryStore` through `openItemStore`, with lists on both sides of the size above
 * which a thread does the work. Changes go through `access` or `store`, and the result is read
 * back through `store`, which therefore has to see what the thread wrote.
 */
import { mkdirSync, readFileSync, rmdirSync, writeFileSync } from 'node:fs'
import { beforeEach, expect, test, vi } from 'vitest'
import { SavedQueryStore } from '@/backend/queries/savedQueryStore'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { readWritten } from '@/backend/worksheets/readWritten'
import { WorksheetThreads } from '@/backend/worksheets/worksheetThreads'
import { type ItemStoreAccess, openItemStore } from './itemStoreAccess'

vi.mock(import('node:fs'), async (importOriginal) => {
  const fs = await importOriginal()
  return { ...fs, writeFileSync: vi.fn(fs.writeFileSync) }
})

isolateStorage()

const queryOf = (id: string, sql = 'old') => ({ id, connectionId: 'c', name: id, kind: 'sql' as const, sql })
/**
 * 2 MiB of text is twice `SMALL_BYTES`, so a file that holds it is left to the thread.
 */
const LARGE = queryOf('large', 'x'.repeat(2 * 1024 * 1024))

let store: SavedQueryStore
let access: ItemStoreAccess<SavedQueryStore>

/** By their names. */
const readQueries = () => Object.fromEntries(store.listAll().map(({ name, sql }) => [name, sql.slice(0, 3)]))

beforeEach(() => {
  store = new SavedQueryStore()
  access = openItemStore('savedQueries', store, new WorksheetThreads().store)
})

test('changes at the same time are made in their order, while a list grows large and small again', async () => {
  // `a` and `large` are saved at once, as the file is still small before each. `b` meets a large
  // file and goes to the thread, and the calls after it follow because `waiting` is above 0.
  await Promise.all([
    access.save(queryOf('a')),
    access.save(LARGE),
    access.save(queryOf('b')),
    access.rename('a', 'A'),
    access.rename('b', 'B'),
    access.delete('large'),
    access.save(queryOf('c')),
    access.rename('c', 'C'),
  ])
  // Nothing is waiting and the file is small again, so this runs here, on top of what the thread
  // has written.
  await access.rename('a', 'last')
  expect(readQueries()).toEqual({ last: 'old', B: 'old', C: 'old' })
})

test('an import is taken back whole, but for what was changed since', async () => {
  for (const query of [LARGE, queryOf('first'), queryOf('second')]) store.save(query)
  const before = readFileSync(store.getFilePath(), 'utf8')
  const times = { createdAt: '2026-01-01', updatedAt: '2026-01-01' }
  const imported = ['first', 'second', 'third', 'fourth'].map((id) => ({
    ...queryOf(id, 'new'),
    ...times,
    preferredMode: 'sql' as const,
  }))
  await access.takeBack(await access.importAll(imported))
  expect(readFileSync(store.getFilePath(), 'utf8')).toBe(before)

  const replaced = await access.importAll(imported)
  // A rename sets a new `updatedAt`, which no longer equals the imported one, so `takeBack` leaves
  // both. `first` gets its old record back, and `fourth`, which had none, is removed.
  await Promise.all([access.rename('second', 'mine'), access.rename('third', 'also mine')])
  await access.takeBack(replaced)
  expect(readQueries()).toEqual({ large: 'xxx', first: 'old', mine: 'new', 'also mine': 'new' })
})

test('an import that has filled the disk can be taken back', async () => {
  const kept = store.save(queryOf('kept'))
  const replaced = readWritten(
    store.importAll([
      { ...kept, sql: 'new' },
      { ...kept, ...LARGE },
    ]),
  )
  const { writeFileSync: write } = await vi.importActual<typeof import('node:fs')>('node:fs')
  // The first write throws if it still holds the 2 MiB query, so `takeBack` must drop that in the
  // same write that restores `kept`.
  vi.mocked(writeFileSync).mockImplementationOnce((path, data, options) => {
    if (String(data).length > LARGE.sql.length) throw new Error('disk full')
    write(path, data, options)
  })
  store.takeBack(replaced)
  expect(readQueries()).toEqual({ kept: 'old' })
})

test('a change that fails leaves a large list as it was, and the next one is made', async () => {
  store.save(LARGE)
  // A folder at the temporary path makes the write fail, since `rmSync` without `recursive`
  // refuses it.
  mkdirSync(`${store.getFilePath()}.tmp`)
  await expect(access.save(queryOf('lost'))).rejects.toThrow('EISDIR')
  expect(readQueries()).toEqual({ large: 'xxx' })
  rmdirSync(`${store.getFilePath()}.tmp`)
  await access.save(queryOf('kept'))
  expect(readQueries()).toEqual({ large: 'xxx', kept: 'old' })
})
