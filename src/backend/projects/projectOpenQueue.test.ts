/*
 * Checks which launch arguments count as a project file, and when a path is sent to a window or
 * kept for later. It uses real files in a temporary folder, because the code under test looks at
 * the disk. The waiting path and the recorded desktop calls are shared by all tests, so both are
 * cleared before each one.
 */
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { createTestDesktop, type TestWindow } from '@/desktop/testing/testDesktop'
import {
  consumePendingOpenProjectFile,
  dispatchOrQueueOpenProjectFile,
  extractValidProjectPathFromArgv,
  flushPendingOpenProjectFile,
} from './projectOpenQueue'

const folder = mkdtempSync(join(tmpdir(), 'projects-'))
const report = join(folder, 'report.omproj')
const sales = join(folder, 'SALES.OMPROJ')
// The ".bak" file exists too, so only its extension can be the reason for passing it over.
for (const file of [report, sales, `${report}.bak`]) writeFileSync(file, '{}')
// A folder with the right extension must not pass for a project.
mkdirSync(join(folder, 'folder.omproj'))

const desktop = createTestDesktop()
let window: TestWindow

beforeEach(async () => {
  // The waiting path lives in the module and would otherwise leak from one test into the next.
  consumePendingOpenProjectFile()
  desktop.calls.length = 0
  window = await desktop.openWindow()
})

test.each([
  [['--inspect', 'report.omproj'], report],
  [['SALES.OMPROJ', 'report.omproj'], sales],
  [['missing.omproj', 'folder.omproj', 'report.omproj.bak', '-report.omproj', 'a\0.omproj'], null],
  [[], null],
])('arguments %j open %s, seen from the folder of the launch', (args, path) => {
  // The first argument stands for the program's own path and is skipped. Of several projects, the
  // first one that exists wins.
  expect(extractValidProjectPathFromArgv(['node', ...args], folder)).toBe(path)
})

test('a window that is ready gets the project at once and comes to the front', () => {
  expect(dispatchOrQueueOpenProjectFile(report, window, true)).toBe(true)
  expect(desktop.calls).toEqual([['focus'], ['send', 'project:openFileRequest', report]])
  // A path that was delivered directly must not wait as well, or it would be opened twice.
  expect(consumePendingOpenProjectFile()).toBeNull()
})

test('before that the latest project waits, and is delivered once', () => {
  dispatchOrQueueOpenProjectFile(report, null, false)
  dispatchOrQueueOpenProjectFile(sales, window, false)
  // A refused path leaves the waiting one alone: the sales project is still delivered below.
  expect(dispatchOrQueueOpenProjectFile('nothing', window, false)).toBe(false)
  // Without a window nothing is taken from the queue, so the next flush still finds the path.
  flushPendingOpenProjectFile(null)
  flushPendingOpenProjectFile(window)
  flushPendingOpenProjectFile(window)
  expect(desktop.calls).toEqual([['send', 'project:openFileRequest', sales]])
})
