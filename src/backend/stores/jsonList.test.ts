import { statSync } from 'node:fs'
import { expect, test } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { JsonList } from './jsonList'

isolateStorage()

test('a record keeps its place when it is put again, and a new one comes last', () => {
  const list = new JsonList<{ id: string; count: number }>('things.json')
  const count = (id: string) => list.put(id, (stored) => ({ id, count: (stored?.count ?? 0) + 1 }))
  for (const id of ['a', 'b', 'a', 'c']) count(id)
  expect(list.read().map(({ id, count }) => id + count)).toEqual(['a2', 'b1', 'c1'])
  expect(list.get('b')).toEqual({ id: 'b', count: 1 })
  expect(list.get('d')).toBeNull()
})

test('removing tells how many went, and writes only when some did', () => {
  const list = new JsonList<{ id: string }>('things.json')
  list.write([{ id: 'a' }, { id: 'b' }])
  const written = statSync(list.getFilePath()).ino
  expect(list.remove(({ id }) => id === 'c')).toBe(0)
  expect(statSync(list.getFilePath()).ino).toBe(written)
  expect(list.remove(() => true)).toBe(2)
  expect(list.read()).toEqual([])
})
