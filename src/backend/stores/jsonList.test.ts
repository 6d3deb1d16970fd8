/*
 * Tests `JsonList` through its file: the order of records, what counts as a removal, which entries
 * are dropped and what the text looks like. A list remembers the text of its records between
 * changes, so some tests write the file from elsewhere to show that this memory is given up when
 * the file differs.
 */
import { readFileSync, statSync, writeFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { entriesWith, JsonList } from './jsonList'

isolateStorage()

test('a record keeps its place when it is put again, and a new one comes last', () => {
  const list = new JsonList('things.json', entriesWith<{ id: string; count: number }>('id'))
  const count = (id: string) => list.put(id, (stored) => ({ id, count: (stored?.count ?? 0) + 1 }))
  for (const id of ['a', 'b', 'a', 'c']) count(id)
  expect(list.read().map(({ id, count }) => id + count)).toEqual(['a2', 'b1', 'c1'])
  expect(list.get('b')).toEqual({ id: 'b', count: 1 })
  expect(list.get('d')).toBeNull()
})

test('removing tells how many went, and writes only when some did', () => {
  const list = new JsonList('things.json', entriesWith<{ id: string }>('id'))
  list.write([{ id: 'a' }, { id: 'b' }])
  // A write moves a new file into place, which has another inode, so an equal `ino` shows that
  // nothing was written.
  const written = statSync(list.getFilePath()).ino
  expect(list.remove(['c'])).toBe(0)
  expect(statSync(list.getFilePath()).ino).toBe(written)
  expect(list.remove(['a', 'b', 'c'])).toBe(2)
  expect(list.read()).toEqual([])
})

test('bad entries hide nobody else', () => {
  const list = new JsonList('things.json', entriesWith<{ id: string; name: string }>('id', 'name'))
  const sound = { id: 'a', name: 'A' }
  // Only `sound` has text in both fields: `{ id: 'b' }` lacks a name, and the last entry has a
  // number as its id.
  writeFileSync(list.getFilePath(), JSON.stringify([null, sound, 5, [], { id: 'b' }, { id: 1, name: 'C' }]))
  expect(list.read()).toEqual([sound])
})

test('a change keeps what others have written, and the form of the file', () => {
  const things = entriesWith<{ id: string; name?: string }>('id')
  const [list, other] = [new JsonList('things.json', things), new JsonList('things.json', things)]
  const named = { id: 'a', name: 'Zoë' }
  list.put('a', () => named)
  other.put('b', () => ({ id: 'b' }))
  // `list` still remembers the file with `a` alone. It must notice the other version and read
  // again, or `b` would be lost.
  list.put('c', () => ({ id: 'c' }))
  const expected = [named, { id: 'b' }, { id: 'c' }]
  expect(readFileSync(list.getFilePath(), 'utf8')).toBe(JSON.stringify(expected, null, 2))
  writeFileSync(list.getFilePath(), JSON.stringify([{ id: 'b', name: 'B' }]))
  expect(list.get('b')).toEqual({ id: 'b', name: 'B' })
  list.remove(['b'])
  // With no records only `\n]` is left, and `[` is written over the line break, which gives `[]`.
  expect(readFileSync(list.getFilePath(), 'utf8')).toBe('[]')
})
