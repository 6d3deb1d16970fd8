/*
 * Exercises `JsonFile` on a real folder, with a list of texts as its content. The tests change the
 * file through `update` or `write`, then look at the raw text, the mode and the neighbouring
 * files, since a leftover temporary file or a lost damaged one wouldn't show in `read`.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { JsonFile } from './jsonFile'

isolateStorage()

const createFile = (name: string) =>
  new JsonFile<string[]>(name, { empty: () => [], parse: (json) => (Array.isArray(json) ? json : null) })

let file: JsonFile<string[]>
const filesBeside = () => readdirSync(dirname(file.getFilePath())).sort()

beforeEach(() => {
  file = createFile('things.json')
})

test('a change is written whole, for the owner only', () => {
  expect(file.read()).toEqual([])
  file.update((things) => [...things, 'a'])
  file.update((things) => [...things, 'b'])
  expect(readFileSync(file.getFilePath(), 'utf8')).toBe('[\n  "a",\n  "b"\n]')
  expect(statSync(file.getFilePath()).mode & 0o777).toBe(0o600)
  expect(filesBeside()).toEqual(['things.json'])
})

test('a change that changes nothing writes nothing', () => {
  // `revise` compares by identity: the array from `empty()` comes back as the same object, so no
  // file is created.
  file.update((things) => things)
  expect(existsSync(file.getFilePath())).toBe(false)
})

test.each(['[{"id": 1', '{}', 'null', ''])('an unreadable file is kept: %j', (damaged) => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The second round damages the file again, so the name ending in `unreadable-1` is taken and the
  // count goes on to 2. Each update starts from the empty list, which is why only `second`
  // remains.
  for (const thing of ['first', 'second']) {
    writeFileSync(file.getFilePath(), damaged)
    expect(file.read()).toEqual([])
    file.update((things) => [...things, thing])
  }
  expect(file.read()).toEqual(['second'])
  expect(filesBeside()).toEqual(['things.json', 'things.unreadable-1.json', 'things.unreadable-2.json'])
  expect(readFileSync(file.getFilePath().replace('.json', '.unreadable-1.json'), 'utf8')).toBe(damaged)
  expect(warn).toHaveBeenCalledTimes(2)
  warn.mockRestore()
})

test('a write that fails fails the call and leaves the file alone', () => {
  file.write(['kept'])
  // The folder blocks the temporary file, so the write fails before the target is touched.
  mkdirSync(`${file.getFilePath()}.tmp`)
  expect(() => file.write(['lost'])).toThrow()
  expect(file.read()).toEqual(['kept'])
})

test('a file may lie in a folder of its own', () => {
  createFile('worksheets/index.json').write(['w1'])
  expect(createFile('worksheets/index.json').read()).toEqual(['w1'])
})
