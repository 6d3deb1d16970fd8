import { type ChildProcess, spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'

/** The built program, even in tests. It's three folders up, both from the source and from the build. */
const PROGRAM = fileURLToPath(new URL('../../../dist/backend/sqliteProcess.js', import.meta.url))

const running = new Set<ChildProcess>()

const killAll = (): void => {
  for (const child of running) child.kill('SIGKILL')
}

const start = (): ChildProcess => {
  const child = spawn(process.execPath, [PROGRAM], {
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    // Otherwise 64-bit integers and bytes don't arrive.
    serialization: 'advanced',
    windowsHide: true,
  })
  child.unref()
  child.channel?.unref()
  if (running.size === 0) process.once('exit', killAll)
  running.add(child)
  const forget = () => {
    running.delete(child)
    if (running.size === 0) process.removeListener('exit', killAll)
  }
  child.once('exit', forget)
  child.on('error', forget)
  return child
}

let prepared: ChildProcess | undefined

/** Starts the next process early, while the caller has something else to do. */
export const prepareEngineProgram = (): void => {
  if (!prepared?.connected) prepared = start()
}

/** A process of the engine in which no database is open yet. */
export const takeEngineProgram = (): ChildProcess => {
  const child = prepared?.connected ? prepared : start()
  prepared = undefined
  return child
}
