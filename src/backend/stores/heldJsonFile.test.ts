/*
 * Checks how `JsonFile` writes when the temporary file can't be moved onto the target. The mock
 * wraps the real `renameSync` and `writeFileSync`, so calls reach the disk until a test replaces
 * one. `beforeEach` stores `['old']` and then makes the next rename throw, which sends the write
 * under test to the fallback that writes in place.
 */
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { beforeEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { JsonFile } from './jsonFile'

vi.mock(import('node:fs'), async (importOriginal) => {
  const fs = await importOriginal()
  return { ...fs, renameSync: vi.fn(fs.renameSync), writeFileSync: vi.fn(fs.writeFileSync) }
})

isolateStorage()

let file: JsonFile<string[]>

beforeEach(() => {
  file = new JsonFile('things.json', {
    empty: () => [],
    parse: (json) => (Array.isArray(json) ? json : null),
  })
  file.write(['old'])
  // Set up after the first write, which would otherwise use up the single refusal.
  vi.mocked(renameSync).mockImplementationOnce(() => {
    throw new Error('in use')
  })
})

test('a file that refuses to be replaced is written in place', () => {
  file.write(['new'])
  expect(file.read()).toEqual(['new'])
  expect(existsSync(`${file.getFilePath()}.tmp`)).toBe(false)
})

test('when that fails half-way, the whole content can still be rescued', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { writeFileSync: write } = await vi.importActual<typeof import('node:fs')>('node:fs')
  vi.mocked(writeFileSync).mockImplementation((path, _, options) => {
    const isTarget = path === file.getFilePath()
    write(path, isTarget ? '["ne' : '["new"]', options)
    if (isTarget) throw new Error('disk full')
  })
  expect(() => file.write(['new'])).toThrow('disk full')
  vi.mocked(writeFileSync).mockReset()

  // `load` finds the target unreadable, so the leftover `things.json.tmp` is renamed before
  // `rmSync` would delete it.
  file.write(['newer'])
  expect(file.read()).toEqual(['newer'])
  const kept = file.getFilePath().replace('.json', '.json.unreadable-1.tmp')
  expect(JSON.parse(readFileSync(kept, 'utf8'))).toEqual(['new'])
  warn.mockRestore()
})
