/*
 * Runs the real start-up code against small shell scripts that stand in for the system's programs.
 * `PATH` holds nothing but the temporary folder, so a program that a test hasn't installed can't
 * be found. The scripts append their name and arguments to a log, which the tests read back.
 */
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { openExternal, openPath, showInFolder } from './openWithSystem'

describe.skipIf(process.platform !== 'linux')('with programs of the test in place of the system', () => {
  let folder = ''
  const log = () => readFileSync(join(folder, 'log'), 'utf8')

  // Each argument is followed by `|`, so the log shows where one ends and the next begins.
  // `ending` decides whether the program succeeds, fails or goes on running.
  const install = (program: string, ending: string) => {
    const path = join(folder, program)
    writeFileSync(path, `#!/bin/sh\nprintf '%s|' ${program} "$@" >> "${folder}/log"\n${ending}\n`)
    chmodSync(path, 0o755)
  }

  beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'tessarel-open-'))
    vi.stubEnv('PATH', folder)
  })
  afterEach(() => {
    vi.unstubAllEnvs()
    rmSync(folder, { recursive: true })
  })

  test('an address arrives unchanged, and a program that goes on running is not waited for', async () => {
    // Six seconds outlast the two after which a running program counts as a success. `sleep` needs
    // its whole path because `PATH` is replaced.
    install('xdg-open', 'exec /bin/sleep 6')
    const url = 'https://example.com/?a=$(id)&b=%22%20;`c`#d'
    await openExternal(url)
    expect(log()).toBe(`xdg-open|${url}|`)
  })

  test('a file whose name looks like an option arrives as a path', async () => {
    install('xdg-open', 'exit 0')
    const path = join(folder, '--version')
    writeFileSync(path, '')
    // Relative paths are resolved against the working folder, so `--version` becomes the file
    // written above.
    vi.spyOn(process, 'cwd').mockReturnValue(folder)
    await openPath('--version')
    vi.restoreAllMocks()
    expect(log()).toBe(`xdg-open|${path}|`)
  })

  test('without a file manager that shows files the folder opens', async () => {
    install('dbus-send', 'exit 1')
    install('xdg-open', 'exit 0')
    // The installed script doubles as the file to show.
    await showInFolder(join(folder, 'xdg-open'))
    expect(log()).toMatch(/^dbus-send\|.*\|$/)
    expect(log()).toContain(`|xdg-open|${folder}|`)
  })

  test('a failure says what is wrong', async () => {
    // Nothing is installed yet, so this has to come before the next line.
    await expect(openPath(folder)).rejects.toThrow("xdg-open can't be started: is it installed?")
    install('xdg-open', 'exit 3')
    await expect(openPath(folder)).rejects.toThrow("The system couldn't open this: xdg-open ended with 3.")
    const gone = join(folder, 'gone.csv')
    await expect(showInFolder(gone)).rejects.toThrow(`"${gone}" can't be found.`)
  })
})
