/*
 * Tests the removal of unfinished files, with a fresh temporary folder for each test. One test
 * imitates a kill by a write that never settles, the other by files named after a process that has
 * ended.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import { removeLeftovers } from './leftovers'
import { replaceFile } from './replaceFile'

isolateStorage()

let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tessarel-test-'))
  // Node's tmpdir() reads this variable on each call, so the search for temporary names stays in
  // this folder.
  vi.stubEnv('TMPDIR', folder)
})

afterEach(() => rmSync(folder, { recursive: true }))

test('what a kill leaves beside the target goes at the next start, and the target stays', async () => {
  const target = join(folder, 'work.omproj')
  writeFileSync(target, 'old')
  // Never ends, as for a program that is killed meanwhile.
  void replaceFile(target, (file) => file.writeFile('half').then(() => new Promise(() => {})))
  // Until the half file is on disk, there is nothing to remove. While none exists, the folder
  // itself is read, which throws, and waitFor tries again.
  await vi.waitFor(() => {
    const [half = ''] = readdirSync(folder).filter((name) => name.endsWith('.tmp'))
    expect(readFileSync(join(folder, half), 'utf8')).toBe('half')
  })
  removeLeftovers()
  expect([readdirSync(folder), readFileSync(target, 'utf8')]).toEqual([['work.omproj'], 'old'])
  await replaceFile(target, (file) => file.writeFile('new'))
  removeLeftovers()
  expect(readFileSync(target, 'utf8')).toBe('new')
})

test('of the temporary folder, only what an ended process has left goes', () => {
  // spawnSync returns once the process has ended, so this is the id of an ended one.
  const { pid } = spawnSync(process.execPath, ['--version'])
  const names = [
    `tessarel-export-${pid}-1-x.html`,
    `tessarel-export-${process.pid}-1-x.html`,
    `other-${pid}-x`,
  ]
  for (const name of names) writeFileSync(join(folder, name), '')
  mkdirSync(join(folder, `tessarel-data-${pid}-x/overflow`), { recursive: true })
  removeLeftovers()
  expect(names.map((name) => existsSync(join(folder, name)))).toEqual([false, true, true])
  expect(existsSync(join(folder, `tessarel-data-${pid}-x`))).toBe(false)
})
