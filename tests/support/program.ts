import { type ChildProcess, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { onTestFinished } from 'vitest'

const MAIN = fileURLToPath(new URL('../../dist/backend/main.js', import.meta.url))

export interface RunningProgram {
  /** Everything that it has printed. */
  printed(): string
  /** Waits for a printed text and returns its first group. */
  waitFor(pattern: RegExp): Promise<string>
  /** As Ctrl+C does. */
  interrupt(): void
  /** As a crash does. */
  kill(): void
  /** Its exit code. */
  readonly ended: Promise<number | null>
}

interface Launch {
  /** One folder is one separate program. */
  configFolder: string
  window?: 'none' | 'headless'
  args?: string[]
  workingDirectory?: string
}

/** Registers a function that ends something. It's called after the test, unless told otherwise. */
type AtEnd = (end: () => void | Promise<void>) => void

/** For what several tests share: `endAll` is called when the last of them is done. */
export const collectEnds = () => {
  const ends: Parameters<AtEnd>[0][] = []
  const atEnd: AtEnd = (end) => ends.unshift(end)
  const endAll = async () => {
    for (const end of ends) await end()
  }
  return { atEnd, endAll }
}

export const makeFolder = (atEnd: AtEnd = onTestFinished): string => {
  const folder = mkdtempSync(join(tmpdir(), 'tessarel-test-'))
  atEnd(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
  return folder
}

/** Starts the built program as a person would, in a data directory of its own. */
export const startProgram = (
  { configFolder, window = 'none', args = [], workingDirectory }: Launch,
  atEnd: AtEnd = onTestFinished,
): RunningProgram => {
  const program = spawn(process.execPath, [MAIN, ...args], {
    cwd: workingDirectory,
    env: { ...process.env, XDG_CONFIG_HOME: configFolder, TESSAREL_WINDOW: window },
  })
  let output = ''
  program.stdout.on('data', (data) => {
    output += data
  })
  program.stderr.on('data', (data) => {
    output += data
  })
  const ended = new Promise<number | null>((resolve) => program.on('close', resolve))
  atEnd(async () => {
    program.kill('SIGTERM')
    await ended
  })
  return {
    printed: () => output,
    waitFor: (pattern) => waitForText(program, () => output, pattern),
    interrupt: () => program.kill('SIGINT'),
    kill: () => program.kill('SIGKILL'),
    ended,
  }
}

const waitForText = (program: ChildProcess, printed: () => string, pattern: RegExp): Promise<string> =>
  new Promise((resolve, reject) => {
    const look = () => {
      const match = pattern.exec(printed())
      if (match) resolve(match[1] ?? match[0])
    }
    program.stdout?.on('data', look)
    program.stderr?.on('data', look)
    program.on('close', () => reject(new Error(`The program ended. It printed: ${printed()}`)))
    look()
  })

export const READY = /ready at (http:\S+)/
